#include "CallGroup.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"

CCallGroup::CCallGroup(CTalklogicManager& core, SESSION_STATE state, const char* dialog) : CBaseSession(core)
{
    m_sessionState = state;
    m_dlgName = dialog;
    SetTalking(true);
}

bool CCallGroup::IsInHold()
{
    const CCallInfo* info = GetCallInfoAsSub();
    return info && info->m_bLocalHold;
}

bool CCallGroup::OnActionEvent(const DataUI2Logic& action)
{
    switch (action.eAction) {
        case TALK_ACTION_CANCEL:
            if (action.wParam == 2 && IsInHold())
                return false;
            ExitSessionAndSub();
            return true;
        case TALK_ACTION_HOLD:
            return HoldSession(true);
        case TALK_ACTION_UNHOLD:
            return HoldSession(false);
        case TALK_ACTION_HOLD_SWITCH:
            return HoldSession(!IsInHold());
        case TALK_ACTION_MUTE:
            return OnMuteKey();
        default:
            return false;
    }
}

bool CCallGroup::ProcessChannelKey(int key)
{
    if (configParser_GetConfigInt("HeadSetKeyInTalkSwitch") == 0 && voice_GetHeadsetStatus())
        return true;
    if (IsChannelKeyToExit(key) && !IsInHold()) {
        ExitSessionAndSub();
        return true;
    }
    CBaseSession* const first = GetFirstSub();
    return first && first->ProcessChannelKey(key);
}

bool CCallGroup::UseOwnKey(const CDssKeyBindSession& key, int line)
{
    if (!IsCallKey(key.GetDsskeyType()))
        return false;
    const auto isProtected = [&](CSingleSession* call) {
        return call->GetTopestHostSession() == this && call->IsProtectedFrom(key);
    };
    if (Core().Sessions().FindCall(isProtected)) {
        HoldSession(false);
        return true;
    }
    if (key.GetDsskeyType() != DSSKEY_LINE) {
        ExitSessionAndSub();
        return true;
    }
    HoldSession(!IsInHold());
    if (IsInHold())
        Core().EnterDialUI(line);               // if another call is possible
    return true;
}
