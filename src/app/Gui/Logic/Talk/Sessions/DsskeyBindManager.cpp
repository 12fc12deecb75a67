#include "DsskeyBindManager.h"
#include <algorithm>
#include "AccountManager.h"
#include "BeTransferredSession.h"
#include "DssKeyLine.h"
#include "DssKeyManager.h"
#include "LocalConfSession.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "trace.h"

CDsskeyBindManager* CDsskeyBindManager::GetInstance() { return &CTalklogicManager::GetInstance()->Keys(); }

static CDssKeyBindSession*& Slot(DsskeyBindData& keys, bool lineKey)
{
    return lineKey ? keys.pLineKey : keys.pFeatureKey;
}

template <class Binds>
static auto Find(Binds& binds, const CBaseSession* session)
{
    return std::find_if(binds.begin(), binds.end(), [=](const auto& bind) { return bind.first == session; });
}

template <class Binds>
static auto Find(Binds& binds, const CDssKeyBindSession* key)
{
    return std::find_if(binds.begin(), binds.end(), [=](const auto& bind) {
        return key && (bind.second.pLineKey == key || bind.second.pFeatureKey == key);
    });
}

// Bind

bool CDsskeyBindManager::AddBinder(CBaseSession* session, CDssKeyBindSession* key, bool lineKey)
{
    if (!session || !key)
        return false;
    auto bind = Find(m_binds, session);
    if (bind == m_binds.end())
        bind = m_binds.insert(bind, {session, {}});
    CDssKeyBindSession*& slot = Slot(bind->second, lineKey);
    if (slot) {
        app_log(MODULE_TALK, 6, "[TALK] session %d has its key already\n", session->GetSessionID());
        return false;
    }
    slot = key;
    return true;
}

bool CDsskeyBindManager::AddBinder(CBaseSession* session, CAccount* account)
{
    return session && account && AddBinder(session, GetDsskeyManagerInstance()->GetUnboundLineDsskey(account), true);
}

bool CDsskeyBindManager::DeleteBindBySession(CBaseSession* session)
{
    const auto bind = Find(m_binds, session);
    if (bind == m_binds.end())
        return false;
    const DsskeyBindData keys = bind->second;
    m_binds.erase(bind);
    for (CDssKeyBindSession* key : {keys.pLineKey, keys.pFeatureKey})
        if (key)
            key->ProcessUnbindDsskey();
    return true;
}

bool CDsskeyBindManager::DeleteBindByDsskey(CDssKeyBindSession* key)
{
    const auto bind = Find(m_binds, key);
    if (bind == m_binds.end())
        return false;
    DsskeyBindData& keys = bind->second;        // the call keeps its other key
    Slot(keys, keys.pLineKey == key) = nullptr;
    if (!keys.pLineKey && !keys.pFeatureKey)
        m_binds.erase(bind);
    if (auto* line = dynamic_cast<CDssKeyLine*>(key))
        line->ProcessUnbindDsskey();
    return true;
}

bool CDsskeyBindManager::ModifySession(CBaseSession* from, CBaseSession* to)
{
    if (!to || Find(m_binds, from) == m_binds.end())
        return false;
    DeleteBindBySession(to);
    const auto bind = Find(m_binds, from);
    bind->first = to;
    m_binds.splice(m_binds.end(), m_binds, bind);
    return true;
}

bool CDsskeyBindManager::ModifyDsskey(CDssKeyBindSession* from, CDssKeyBindSession* to, bool lineKey)
{
    const auto bind = Find(m_binds, from);
    if (!to || bind == m_binds.end())
        return false;
    Slot(bind->second, lineKey) = to;
    m_binds.splice(m_binds.end(), m_binds, bind);
    return true;
}

// Look up

CDssKeyBindSession* CDsskeyBindManager::GetDsskeyBySession(const CBaseSession* session, bool lineKey) const
{
    const auto bind = Find(m_binds, session);
    if (bind == m_binds.end())
        return nullptr;
    return lineKey ? bind->second.pLineKey : bind->second.pFeatureKey;
}

CBaseSession* CDsskeyBindManager::GetSessionByDsskey(const CDssKeyBindSession* key) const
{
    const auto bind = Find(m_binds, key);
    return bind == m_binds.end() ? nullptr : bind->first;
}

CDssKeyBindSession* CDsskeyBindManager::GetHostDsskeyBySession(const CBaseSession* session) const
{
    const CBaseSession* host = session ? session->GetTopestHostSession() : nullptr;
    const auto* conference = dynamic_cast<const CLocalConfSession*>(host);
    const bool taken = conference ? conference->GetBindDsskeySessionID() == session->GetSessionID()
                                  : dynamic_cast<const CBeTransferredSession*>(host) != nullptr;
    return taken ? GetDsskeyBySession(host, true) : nullptr;
}

// Show the session's state on its keys

struct KeyLook {
    KEY_LIGHT light;
    bool flash;                                 // also flashes the button of the key's page
    Dsskey_Status status;
};

static KeyLook LookOf(CBaseSession& session)
{
    if (session.IsTalkSession() && session.IsInHold())
        return {KEY_LIGHT_GREEN_FLASH2, false, KEY_CALL_HELD};
    if (session.IsTalkSession())
        return {KEY_LIGHT_GREEN, false, KEY_CALL_TALKING};
    if (session.IsRingingSession())
        return {KEY_LIGHT_GREEN_FLASH3, true, KEY_CALL_RINGING};
    const SESSION_STATE state = session.GetSessionState();
    if (state == SESSION_PREDIAL || state == SESSION_DIALING)
        return {KEY_LIGHT_GREEN, false, KEY_CALL_DIALLING};
    if (state >= SESSION_CONNECTING && state <= SESSION_RINGBACK_TRAN)
        return {KEY_LIGHT_GREEN, false, KEY_CALL_CONNECTING};
    return {KEY_LIGHT_GREEN, false, KEY_CALL_BOUND};
}

static void ShowOnLineKey(CDssKeyLine& key, bool hidden, const KeyLook& look)
{
    if (hidden) {
        key.LightCtrl(KEY_LIGHT_OFF, false);
        return;
    }
    key.SetTalkStatus(look.status);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(key.GetRealBindAccount());
    if (account && account->GetBLAType() != BLA_APPEARANCES)    // else the server tells the state of the line
        key.LightCtrl(look.light, look.flash);
    key.UpdateLineStatus(LINE_BOUND);
}

static void ShowOnFeatureKey(CDssKeyBindSession& key, bool hidden, const KeyLook& look)
{
    if (hidden)
        key.LightCtrl(KEY_LIGHT_OFF, false);
    else if (!key.IsStatusCtrlByRemote())
        key.LightCtrl(look.light, look.flash);
    key.SetTalkStatus(hidden ? KEY_CALL_HELD : KEY_CALL_BOUND);
}

void CDsskeyBindManager::ProcessAfterBind(CBaseSession* session)
{
    if (!session)
        return;
    m_pending.push_back(session->GetSessionID());
    m_show.Start(1);
}

void CDsskeyBindManager::ProcessAfterBind()
{
    m_show.Cancel();
    for (int id : std::exchange(m_pending, {})) {
        CBaseSession* session = m_core.Sessions().GetSession(id);
        if (!session)
            continue;
        const KeyLook look = LookOf(*session);
        if (auto* line = dynamic_cast<CDssKeyLine*>(GetDsskeyBySession(session, true)))
            ShowOnLineKey(*line, session->IsHide(), look);
        if (CDssKeyBindSession* feature = GetDsskeyBySession(session, false))
            ShowOnFeatureKey(*feature, session->IsHide(), look);
    }
}

bool CDsskeyBindManager::OnTimer(uintptr_t timerId)
{
    if (!m_show.Is(timerId))
        return false;
    ProcessAfterBind();
    return true;
}
