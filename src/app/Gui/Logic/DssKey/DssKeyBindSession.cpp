#include "DssKeyBindSession.h"
#include <iterator>
#include "DsskeyBindManager.h"
#include "SessionManager.h"
#include "callcore.h"

CDssKeyBindSession::~CDssKeyBindSession() { CDsskeyBindManager::GetInstance()->DeleteBindByDsskey(this); }

void CDssKeyBindSession::InitDssKeyImpl(const DssKeyLogicData& record)
{
    CDssKey::InitDssKeyImpl(record);
    m_iLineId = record.iLineIndex;
}

bool CDssKeyBindSession::IsBound() const { return CDsskeyBindManager::GetInstance()->GetSessionByDsskey(this); }

void CDssKeyBindSession::ProcessUnbindDsskey()
{
    if (!IsStatusCtrlByRemote())
        SetLight(KEY_LIGHT_OFF);
}

void CDssKeyBindSession::SetLineStatus(Dsskey_Status status, Dsskey_Status low, Dsskey_Status high)
{
    RemoveLineStatus(low, high);
    if (status != low)
        m_listLineStatus.push_back(status);
}

void CDssKeyBindSession::RemoveLineStatus(Dsskey_Status low, Dsskey_Status high)
{
    for (auto state = m_listLineStatus.begin(); state != m_listLineStatus.end();)
        state = *state >= low && *state <= high ? m_listLineStatus.erase(state) : std::next(state);
}

CBaseSession* CDssKeyBindSession::GetSessionInFront()
{
    CBaseSession* focused = CSessionManager::GetInstance()->GetFocusedSession();
    return focused && !focused->IsHide() ? focused : nullptr;
}

bool CDssKeyBindSession::CallOutByDsskey()
{
    CBaseSession* inFront = GetSessionInFront();
    if (inFront && !IsBound() && !CSessionManager::GetInstance()->IsAllowCreateNewCall())
        return false;
    const bool used = inFront ? HandToSession(inFront) : talkLogic_CallOut(this);
    if (used)
        ReturnToCalls();
    return used;
}

bool CDssKeyBindSession::HandToSession(CBaseSession* inFront)
{
    bool unread = true;
    const auto ownSession = [this] { return CDsskeyBindManager::GetInstance()->GetSessionByDsskey(this); };
    CBaseSession* own = ownSession();
    if (!own)
        return inFront->ProcessNoBindDsskey(this, unread);
    if (own == inFront)
        return own->ProcessFocusSessionInDsskey(this, unread);
    CSessionManager::GetInstance()->ProcessBeforeSwitchSession();
    own = ownSession();                         // it may have ended together with the one in front
    return own && own->ProcessUnFocusSessionInDsskey(this, unread);
}
