#include "CallParkKey.h"
#include "AccountManager.h"
#include "CallFunctions.h"
#include "DssKeyBLF.h"
#include "DssKeyKinds.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalkRoutine.h"
#include "callcore.h"
#include "configParser.h"

const DssKeyKinds& callParkKeyKinds()
{
    static const DssKeyKinds kinds = {{DSSKEY_CALLPARK, "Call Park", newDssKey<CDssKeyCallPark>}};
    return kinds;
}

// The routine of the call in focus when it talks, not held by either side. Null for all else.
static CTalkRoutine* TalkInFocus()
{
    auto* talk = routineOf<CTalkRoutine>(CSessionManager::GetInstance()->GetFocusedSession());
    return talk && talk->GetBindAccount() && talk->GetCallInfo()->m_eTalkState == TS_TALK ? talk : nullptr;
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
    if (IsCallParkUsable())
        return SetCallPark();
    return CanFetchPark() && (!ParkInTalking() || CallOutByDsskey());
}

bool CDssKeyCallPark::IsBusy() const
{
    return GetRemoteStatus() == CN_BLF_STATUS_RINGING || GetRemoteStatus() == CN_BLF_STATUS_TALKING;
}

// Two accounts of the phone may be the same one of the server.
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
    const CBaseSession* focused = CSessionManager::GetInstance()->GetFocusedSession();
    if (const auto* ringing = routineOf<CRingingRoutine>(focused))
        return ringing->GetCallInfo() && IsOnLineOf(*ringing->GetCallInfo());
    CTalkRoutine* talk = TalkInFocus();
    return talk && !IsBusy() && IsOnLineOf(*talk->GetCallInfo());
}

bool CDssKeyCallPark::SetCallPark()
{
    CTalkRoutine* talk = TalkInFocus();
    if (!talk)
        return CallOutByDsskey();               // the ringing call sees to it
    BlindTransferForCallpark(*talk);
    ReturnToCalls();
    return true;
}

void CDssKeyCallPark::BlindTransferForCallpark(CTalkRoutine& talk) const
{
    std::string number = GetValue();
    RemoveInvalidChar(number);
    talk.BlindTransfer(number);
}

bool CDssKeyCallPark::ParkInTalking()
{
    CTalkRoutine* talk = IsBusy() ? TalkInFocus() : nullptr;
    if (!talk)
        return true;
    talk->HoldRoutine(true, HT_NORMAL, false, false);
    talk->AlertForTransFailed(true);
    ReturnToCalls();
    return false;
}

bool CDssKeyCallPark::CanFetchPark() const
{
    if (!talkLogic_SessionExist(false))
        return true;
    if (GetRemoteStatus() > CN_BLF_STATUS_UNKOWN)
        return false;
    const auto* call = dynamic_cast<CSingleSession*>(CSessionManager::GetInstance()->GetFocusedSession());
    const CCallInfo* info = call ? call->GetCallInfo() : nullptr;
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
