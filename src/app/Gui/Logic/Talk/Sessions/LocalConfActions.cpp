// What the user does with a conference.
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "LocalConfSession.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"

bool CLocalConfSession::OnActionEvent(const DataUI2Logic& action)
{
    switch (action.eAction) {
        case TALK_ACTION_NEWCALL:
            EstablishNewDial();
            return true;
        case TALK_ACTION_PUBLIC_HOLD:
        case TALK_ACTION_PRIVATE_HOLD:
            return HoldSession(!IsInHold());
        case TALK_ACTION_CONF:
            m_dlgName = "CDlgConferenceUI";
            return Core().Sessions().EstablishLocalConf(this);
        case TALK_ACTION_SPLIT_CONF:
            SplitConf();
            return true;
        case TALK_ACTION_RESIZE_VIDEO: {
            const auto* layout = action.pData.As<VideoLayout>();
            return layout && ReseizeVideo(layout->remote, layout->local);
        }
        case TALK_ACTION_LOCAL_VIDEO_OFF:
        case TALK_ACTION_LOCAL_VIDEO_ON:
            ControlSessionVideo(action.eAction == TALK_ACTION_LOCAL_VIDEO_OFF);
            return true;
        case TALK_ACTION_GROUP_LISTEN:
            if (IsInHold())
                return false;
            voice_SwitchChannel(CHANNEL_GROUP);
            return true;
        case TALK_ACTION_REMOVE_CONF_PARTY:
            RemoveConfParty(static_cast<int>(action.wParam));
            return true;
        case TALK_ACTION_FAR_MUTE:
            FarMute(static_cast<int>(action.wParam), action.lParam == 1);
            return true;
        case TALK_ACTION_CONF_MANAGER:
            ChangeUI("CDlgConfManagerUI");
            return true;
        case TALK_ACTION_CONF_VIEW:
            ChangeUI("CDlgConferenceUI");
            return true;
        default:
            return CCallGroup::OnActionEvent(action);
    }
}

// Keys

bool CLocalConfSession::ProcessNoBindDsskey(CDssKey* key)
{
    return key && IsCallKey(key->GetDsskeyType()) && Core().StartByDsskey(key);
}

bool CLocalConfSession::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    return UseOwnKey(*key, key->GetRealAccount());
}

// Leaving the conference

void CLocalConfSession::SplitConf()
{
    CBaseSession* const first = GetFirstSub();
    if (!first)
        return;
    HoldSession(true);
    CSessionManager& sessions = Core().Sessions();
    const bool focused = IsFocusedSession();
    for (CBaseSession* party : GetParties()) {
        if (CCallInfo* info = party->GetCallInfoAsSub())
            info->m_bInNetworkConf = false;
        if (party->GetSessionID() != m_bindDsskeySessionID)
            ReBindDsskeyForSession(party);
        else if (Core().Keys().ModifySession(this, party))
            Core().Keys().ProcessAfterBind(party);
    }
    Close();
    if (focused)
        sessions.SetFocusSession(first);
}

void CLocalConfSession::ExitSessionAndSub()
{
    if (IsAllowTranOthersAfterExit() && TranAfterConfExit())
        return;
    ChangeConfState(false);
    while (CBaseSession* party = GetFirstSub()) {
        party->ResetRecordStatus();
        party->SetHostSession(nullptr);
        if (auto* group = dynamic_cast<CCallGroup*>(party))
            group->ExitSessionAndSub();
        else
            party->HangUp();
    }
    Close();
}

bool CLocalConfSession::IsAllowTranOthersAfterExit() const
{
    CBaseSession* first = GetFirstSub();
    return configParser_GetConfigInt("TranAfterConfExitSwitch") != 0 && routineOf<CTalkRoutine>(first) &&
           routineOf<CTalkRoutine>(GetAnother(first));
}

// Connects the two far ends. The transfer continues hidden; its result ends the first call.
bool CLocalConfSession::TranAfterConfExit()
{
    auto* first = dynamic_cast<CSingleSession*>(GetFirstSub());
    auto* second = dynamic_cast<CSingleSession*>(GetAnother(first));
    auto* talk = routineOf<CTalkRoutine>(first);
    if (!talk || !second || talk->GetBindAccount() != second->GetCallInfo()->m_pSipAccount)
        return false;
    ChangeConfState(false);
    CSessionManager& sessions = Core().Sessions();
    const bool focused = IsFocusedSession();
    Close();
    if (focused)
        sessions.SetFocusSession(first);
    talk->AttendedTransfer(second);
    talk->HidePendingTransfer();
    return true;
}

bool CLocalConfSession::RemoveConfParty(int callId)
{
    CBaseSession* party = GetParty(callId);
    if (!party)
        return false;
    if (auto* group = dynamic_cast<CCallGroup*>(party)) {       // HangUp would leave its calls in the conference
        OnSubSessionExit(group);
        group->ExitSessionAndSub();
    } else {
        party->HangUp();
    }
    return true;
}

void CLocalConfSession::EstablishNewDial()
{
    const CCallInfo* known = GetCallInfo(0);
    CSingleSession* session = Core().OpenSessionOrTell(known ? known->GetDialLine() : nullptr);
    if (!session)
        return;
    session->EnterRoutine(ROUTINE_DIALING);
    Core().Sessions().SetFocusSession(session);
}
