#include "FWDData.h"
#include "ActionUR.h"
#include "Common/AwayBridge.h"
#include "FWDMng.h"
#include "FindRow.h"
#include "SettingRules.h"
#include "phonekit.h"
#include "trace.h"

template <class T>
static bool Change(T& value, const T& given)
{
    if (value == given)
        return false;
    value = given;
    return true;
}

bool CFWDData::IsValidFWDType(int type)
{
    return FindRow(kForwardSettings, type) != nullptr;
}

bool CFWDData::SetForwardElem(ForwardType type, bool on, const char* target, const Code_Info_s* codes,
                              const int* ringCount, bool byServer)
{
    if (!IsValidFWDType(type))
        return false;
    FWDElem& element = *GetForwardElemW(type);
    const std::string next = target ? target : element.target;
    if (on && next.empty()) {
        app_log(MODULE_AWAY, 6, "Warning! Try to enable no target forward !\n");
        on = false;
    } else if (on && !byServer && !MayForwardTo(next)) {
        app_log(MODULE_AWAY, 6, "no allow fwd to:%s\n", next.c_str());
        on = false;
    }
    bool changed = false;
    if (Change(element.on, on)) {
        element.codes.SetSendFlag(on);
        changed = true;
    }
    if (Change(element.target, next)) {
        element.codes.SetSendFlag(true);
        changed = true;
    }
    if (codes) {
        changed = element.codes.SetOnCode(codes->onCode.c_str()) || changed;
        changed = element.codes.SetOffCode(codes->offCode.c_str()) || changed;
    }
    if (type == FORWARD_NO_ANSWER && ringCount)
        changed = Change(element.ringCount, *ringCount) || changed;
    if (changed) {
        m_changed |= type;
        AddSyncSendTypes(SYNC_SEND_ALL);
    }
    return changed;
}

FWDElem* CFWDData::GetForwardElemW(ForwardType type)
{
    switch (type) {
        case FORWARD_ALWAYS: return &m_always;
        case FORWARD_BUSY: return &m_busy;
        case FORWARD_NO_ANSWER: return &m_noAnswer;
        default:
            app_log(MODULE_AWAY, 4, "Error!! Invalid Forward Type [%d] !\n", type);
            return nullptr;
    }
}

const FWDElem* CFWDData::GetForwardElem(ForwardType type) const
{
    return const_cast<CFWDData*>(this)->GetForwardElemW(type);
}

int CFWDData::GetForwardType() const
{
    int kinds = 0;
    for (const ForwardSettings& kind : kForwardSettings)
        if (GetForwardElem(kind.id)->on)
            kinds |= kind.id;
    return kinds;
}

void CFWDData::RemainFwdType()
{
    m_previousTypes = GetForwardType();
    m_changed = 0;
}

void CFWDData::RemoveSyncSendTypes(int types)
{
    CSyncSend::RemoveSyncSendTypes(types);
    if (types & SYNC_SEND_URL)
        m_previousTypes = GetForwardType();     // changes up to now have been reported
}

void CFWDData::ForgetCodes()
{
    for (const ForwardSettings& kind : kForwardSettings)
        GetForwardElemW(kind.id)->codes.CleanSendFlag();
}

void CFWDData::SyncToServer(int account)
{
    for (const ForwardSettings& kind : kForwardSettings)
        if (m_changed & kind.id) {
            // The phone forwards calls itself until the server confirms the rule.
            CFWDMng::GetInstance()->SetSyncStatus(account, kind.id, false);
            NS_FD_EI::SyncToServer(FEATURE_SYNC_FORWARD, account, &kind.id);
        }
}

void CFWDData::SendFeatureCode(int account)
{
    for (const ForwardSettings& kind : kForwardSettings) {
        FWDElem& element = *GetForwardElemW(kind.id);
        if (element.on)
            CFeatureCode::GetInstance()->SendForwardOnCode(account, element.codes, element.target);
        else
            CFeatureCode::GetInstance()->SendOffCode(account, element.codes);
    }
}

void CFWDData::SendActionURL(int account)
{
    static constexpr struct { ForwardType kind; ACTION_URL_EVENT on, off; } kEvents[] = {
        {FORWARD_ALWAYS,    AU_OPEN_ALWAYS_FORWARD,    AU_CLOSE_ALWAYS_FORWARD},
        {FORWARD_BUSY,      AU_OPEN_BUSY_FORWARD,      AU_CLOSE_BUSY_FORWARD},
        {FORWARD_NO_ANSWER, AU_OPEN_NO_ANSWER_FORWARD, AU_CLOSE_NO_ANSWER_FORWARD},
    };
    const int kinds = GetForwardType();
    app_log(MODULE_AWAY, 6, "FWD: Send ActionURL for Type [%d] -> [%d])\n", m_previousTypes, kinds);
    ActionUrlData data = GetAccountUrlData(account);
    data.accountId = std::to_string(account);
    for (const auto& event : kEvents) {
        if (!((kinds ^ m_previousTypes) & event.kind))
            continue;
        const FWDElem& element = *GetForwardElem(event.kind);
        data.forwardTarget = element.target;
        if (event.kind == FORWARD_NO_ANSWER)
            data.noAnswerTime = std::to_string(element.ringCount * kRingSeconds);
        ActionUR_SendUrlAndData(element.on ? event.on : event.off, data);
    }
}
