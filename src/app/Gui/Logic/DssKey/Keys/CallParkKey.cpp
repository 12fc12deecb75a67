#include "CallParkKey.h"
#include "AccountManager.h"
#include "CallInfo.h"
#include "DssKeyBLF.h"
#include "DssKeyKinds.h"
#include "RoutineState.h"
#include "callcore.h"
#include "configParser.h"

const DssKeyKinds& callParkKeyKinds()
{
    static const DssKeyKinds kinds = {{DSSKEY_CALLPARK, "Call Park", newDssKey<CDssKeyCallPark>}};
    return kinds;
}

// The call in focus when it talks, not held by either side. Null for all else.
static const CCallInfo* TalkInFocus()
{
    const CCallInfo* call = talkLogic_IsSessionInTalking() ? talkLogic_GetFocusedCall() : nullptr;
    return call && call->m_pSipAccount && call->m_eTalkState == TS_TALK ? call : nullptr;
}

// What it shows

DssKeyLogicData CDssKeyCallPark::GetDataForUI()
{
    DssKeyLogicData shown = CDssKey::GetDataForUI();
    shown.iStatus = GetStatus();
    return shown;
}

void CDssKeyCallPark::UpdateRemoteStatus(uint8_t status)
{
    if (status == m_cRemoteStatus || GetValue().empty())
        return;
    m_cRemoteStatus = status;
    ForceUpdate();
}

void CDssKeyCallPark::ForceUpdate()
{
    switch (GetRemoteStatus()) {
        case CN_BLF_STATUS_IDLE:
            SetLight(configParser_GetConfigInt("BLFLedOffInIdle") ? KEY_LIGHT_OFF : KEY_LIGHT_GREEN);
            break;
        case CN_BLF_STATUS_RINGING:
            SetLight(KEY_LIGHT_RED_FLASH2);
            break;
        case CN_BLF_STATUS_TALKING:
            SetLight(HavingParkCall() ? KEY_LIGHT_GREEN_FLASH1 : KEY_LIGHT_RED);
            break;
        case CN_BLF_STATUS_UNKOWN:
            SetLight(KEY_LIGHT_OFF);
            break;
    }
    UpdateStatus(GetStatus());
}

// A press

bool CDssKeyCallPark::OnKeyPress()
{
    if (GetValue().empty())
        return false;
    if (HavingParkCall())
        return CallOutByDsskey();
    if (talkLogic_IsOnItsWayTo(GetValue()))     // the phone would be there before the caller
        return true;
    if (IsCallParkUsable())
        return SetCallPark();
    return CanFetchPark() && (!ParkInTalking() || CallOutByDsskey());
}

bool CDssKeyCallPark::IsBusy() const
{
    return GetRemoteStatus() == CN_BLF_STATUS_RINGING || GetRemoteStatus() == CN_BLF_STATUS_TALKING;
}

// Two accounts may be the same one of the server, or at least park where it parks: without names of their own they
// count as one, so that a key also parks the callers of the other.
bool CDssKeyCallPark::IsOnLineOf(const CCallInfo& call) const
{
    if (GetRealAccount() == -1 || GetRealAccount() == call.GetAccountID())
        return true;
    const CAccount* own = CAccountManager::GetInstance()->GetAccountByAccountId(GetRealAccount());
    const CAccount* other = call.m_pSipAccount;
    return own && other && own->GetRegisterName() == other->GetRegisterName() &&
           own->GetServerName() == other->GetServerName();
}

bool CDssKeyCallPark::IsCallParkUsable() const
{
    if (talkLogic_IsSessionCallIncoming())
        return IsOnLineOf(*talkLogic_GetFocusedCall());
    const CCallInfo* talk = TalkInFocus();
    return talk && !IsBusy() && IsOnLineOf(*talk);
}

bool CDssKeyCallPark::SetCallPark()
{
    const CCallInfo* talk = TalkInFocus();
    if (!talk)
        return CallOutByDsskey();               // the ringing call sees to it
    talkLogic_ParkAt(talk->m_iCallID, GetValue());
    talkLogic_ShowCalls();
    return true;
}

bool CDssKeyCallPark::ParkInTalking()
{
    const CCallInfo* talk = IsBusy() ? TalkInFocus() : nullptr;
    if (talk)
        talkLogic_RefusePark(talk->m_iCallID);
    return !talk;
}

bool CDssKeyCallPark::CanFetchPark() const
{
    if (!talkLogic_SessionExist(false))
        return true;
    if (GetRemoteStatus() > CN_BLF_STATUS_UNKOWN)
        return false;
    const CCallInfo* info = talkLogic_GetFocusedCall();
    if (!info || info->GetAccountID() != GetRealAccount())
        return true;
    const ROUTINE_STATE state = info->m_eRoutineState;
    return state == ROUTINE_TALKING || state == ROUTINE_DIALING || state == ROUTINE_PREDIAL;
}

CallOut_Param CDssKeyCallPark::GetCallOutParam() const
{
    CallOut_Param param = m_tCallOutParam;
    const bool mayPickUp = GetRemoteStatus() == CN_BLF_STATUS_RINGING && GetPickupStatus();
    if (mayPickUp && isDialogPickupOn(GetRealAccount()))
        param.m_iBLFIndex = GetKeyInfo().GetAbsoluteIndex();
    return param;
}
