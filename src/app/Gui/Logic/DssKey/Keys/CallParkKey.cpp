// Parks the call in focus at a number, and retrieves the call that is parked there.
#include "AccountManager.h"
#include "CallInfo.h"
#include "DssKeyBLF.h"
#include "DssKeyKinds.h"
#include "RoutineState.h"
#include "callcore.h"
#include "configParser.h"

// The call in focus if it is answered and not held by either side, else null.
static const CCallInfo* FocusedCall()
{
    const CCallInfo* call = talkLogic_IsSessionInTalking() ? talkLogic_GetFocusedCall() : nullptr;
    return call && call->m_pSipAccount && call->m_eTalkState == TS_TALK ? call : nullptr;
}

class CDssKeyCallPark : public CDssKeyBindSession {
public:
    std::string GetCallOutNumber() const override { return GetValue(); }
    bool IsStatusCtrlByRemote() const override { return true; }

    int GetRemoteStatus() const { return m_cRemoteStatus & 0x7F; }
    int GetPickupStatus() const { return m_cRemoteStatus & 0x80; }
    bool HavingParkCall() const { return m_cRemoteStatus == (0x80 | CN_BLF_STATUS_TALKING); }

    // What the key shows

    DssKeyLogicData GetDataForUI() override
    {
        DssKeyLogicData shown = CDssKey::GetDataForUI();
        shown.iStatus = GetStatus();
        return shown;
    }

    void UpdateRemoteStatus(uint8_t status) override
    {
        if (status == m_cRemoteStatus || GetValue().empty())
            return;
        m_cRemoteStatus = status;
        ForceUpdate();
    }

    void ForceUpdate() override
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

    bool OnKeyPress() override
    {
        if (GetValue().empty())
            return false;
        if (HavingParkCall())
            return CallOutByDsskey();
        if (talkLogic_IsOnItsWayTo(GetValue())) // a call is being parked there: too early to fetch it
            return true;
        if (IsCallParkUsable())
            return SetCallPark();
        return CanFetchPark() && (!ParkInTalking() || CallOutByDsskey());
    }

    CallOut_Param GetCallOutParam() const override
    {
        CallOut_Param param = m_tCallOutParam;
        const bool mayPickUp = GetRemoteStatus() == CN_BLF_STATUS_RINGING && GetPickupStatus();
        if (mayPickUp && isDialogPickupOn(GetRealAccount()))
            param.m_iBLFIndex = GetKeyInfo().GetAbsoluteIndex();
        return param;
    }

private:
    int GetStatus() const { return GetRemoteStatus() != CN_BLF_STATUS_UNKOWN; }     // iStatus of the record

    bool IsBusy() const                         // a call rings or is active at the number
    {
        return GetRemoteStatus() == CN_BLF_STATUS_RINGING || GetRemoteStatus() == CN_BLF_STATUS_TALKING;
    }

    // Two accounts of the phone may be one account of the server, or at least park calls in the same place. If register
    // name and server are the same, they count as one, so that a key also parks the other account's calls.
    bool IsOnLineOf(const CCallInfo& call) const
    {
        if (GetRealAccount() == -1 || GetRealAccount() == call.GetAccountID())
            return true;
        const CAccount* own = CAccountManager::GetInstance()->GetAccountByAccountId(GetRealAccount());
        const CAccount* other = call.m_pSipAccount;
        return own && other && own->GetRegisterName() == other->GetRegisterName() &&
               own->GetServerName() == other->GetServerName();
    }

    bool IsCallParkUsable() const               // the call in focus can be parked
    {
        if (talkLogic_IsSessionCallIncoming())
            return IsOnLineOf(*talkLogic_GetFocusedCall());
        const CCallInfo* talk = FocusedCall();
        return talk && !IsBusy() && IsOnLineOf(*talk);
    }

    bool SetCallPark()                          // parks the call in focus
    {
        const CCallInfo* talk = FocusedCall();
        if (!talk)
            return CallOutByDsskey();           // the ringing call handles the press
        talkLogic_ParkAt(talk->m_iCallID, GetValue());
        talkLogic_ShowCalls();
        return true;
    }

    bool ParkInTalking()                        // false: the number is busy, so the call in focus is put on hold
    {
        const CCallInfo* talk = IsBusy() ? FocusedCall() : nullptr;
        if (talk)
            talkLogic_RefusePark(talk->m_iCallID);
        return !talk;
    }

    bool CanFetchPark() const                   // a press may call the number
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

    uint8_t m_cRemoteStatus = CN_BLF_STATUS_UNKOWN;         // of the number: see UpdateRemoteStatus
};

DssKeyKinds callParkKeyKinds() { return {{DSSKEY_CALLPARK, "Call Park", newDssKey<CDssKeyCallPark>}}; }
