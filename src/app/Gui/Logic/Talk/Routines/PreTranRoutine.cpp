#include "PreTranRoutine.h"
#include "Account.h"
#include "CallFunctions.h"
#include "DssKeyBindSession.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "SessionManager.h"
#include "TalkRoutine.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "keypanel.h"
#include "sharedline.h"
#include "trace.h"

CSingleSession* CPreTranRoutine::Sponsor() const { return m_pSession->GetSponsorSession(SPONSOR_TRAN); }

void CPreTranRoutine::AfterRoutineCreate(const RoutineData& data)
{
    SetInitialText(data);
    CheckBLA();
    SetMSGTone(TONE_ANY);
}

void CPreTranRoutine::RefreshRoutine()
{
    if (Sponsor()) {
        PlayDialTone();
        return;
    }
    bsSCA_SeizeLine(m_pCallInfo, false);        // the dial screen seizes the line itself
    m_pSession->EnterRoutine(ROUTINE_DIALING, m_strDialedNumber);
}

TalkScreenRecord CPreTranRoutine::GetDataToUI()
{
    m_dataDial.pTransferred = Sponsor() ? Sponsor()->GetCallInfo() : nullptr;
    AddTransferToTarget(m_dataDial.listTranTarget);
    return ShowAs(DIAL_TYPE_TRANSFER);
}

void CPreTranRoutine::AddTransferToTarget(std::list<const CCallInfo*>& targets) const
{
    targets.clear();
    if (configParser_GetConfigInt("AllowTransExistCall") == 0)
        return;
    for (CBaseSession* session : Sessions().GetSessionList())
        if (CSessionManager::IsAllowTranTo(session, Sponsor()) && session->GetCallInfoAsSub())
            targets.push_back(session->GetCallInfoAsSub());
}

bool CPreTranRoutine::OnActionEvent(const DataUI2Logic& action)
{
    if (action.eAction == TALK_ACTION_REDIAL)
        return false;
    if (action.eAction != TALK_ACTION_TRAN)
        return CDialRoutine::OnActionEvent(action);
    const auto* target = action.pData.As<DialTarget>();
    const std::string number = target ? Core().NumberToCall(GetBindAccount(), *target) : "";
    return ProcessTranAction(static_cast<int>(action.wParam), number.empty() ? Typed() : number);
}

bool CPreTranRoutine::BlindTransfer(const std::string& number)
{
    if (keyGuard_IsEmergencyNumber(number.c_str()))
        return CallOut(number, "");             // called by the user, not transferred
    auto* const talk = routineOf<CTalkRoutine>(Sponsor());
    if (!talk || !talk->BlindTransfer(number))
        return false;
    m_pSession->Close();
    return true;
}

bool CPreTranRoutine::ProcessTranAction(int callId, const std::string& number)
{
    if (callId == 0)
        return BlindTransfer(number);
    CSingleSession* const sponsor = Sponsor();
    auto* const target = dynamic_cast<CSingleSession*>(Sessions().GetSessionByCallID(callId));
    if (!sponsor || !target)
        return false;
    m_pSession->SetSponsorSession(SPONSOR_TRAN, nullptr);
    target->SetSponsorSession(SPONSOR_TRAN, sponsor);
    m_pSession->Close();
    sponsor->TranCurrentSession();
    return true;
}

// Hanging up may transfer the call to the number entered.
bool CPreTranRoutine::ProcessChannelKey(int key)
{
    if ((key != PHONE_KEY_ON_HOOK && key != PHONE_KEY_HANDFREE) || !IsChannelKeyToExit(key))
        return CDialRoutine::ProcessChannelKey(key);
    DialTarget marked;
    const bool isMarked = talkUI_GetMarked(m_pSession->GetSessionID(), marked);
    const std::string number = isMarked ? Core().NumberToCall(GetBindAccount(), marked) : m_strDialedNumber;
    const bool transfers = !m_nShownTimer.IsRunning() && HasInput() && !keyGuard_IsEmergencyNumber(number.c_str()) &&
                           configParser_GetConfigInt("OnhookBlindTranSwitch") != 0;
    if (!transfers || !BlindTransfer(number))
        m_pSession->Close();
    KeepChannelForOthers();
    return true;
}

bool CPreTranRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    const DssKey_Type type = key->GetDsskeyType();
    if (type == DSSKEY_PAGING)
        return false;
    if (HasTrait(type, NAMES_PARTY)) {
        TransferViaDSSkey(key);
        return true;
    }
    if (!IsCallKey(type) || type == DSSKEY_LINE)
        return CDialRoutine::ProcessNoBindDsskey(key);
    const auto& callKey = dynamic_cast<CDssKeyBindSession&>(*key);
    const DialTarget party{callKey.GetCallOutNumber(), "", callKey.GetRealAccount()};
    m_strDialedNumber = Core().NumberToCall(GetBindAccount(), party);
    CallOut(m_strDialedNumber, "");
    return true;
}

void CPreTranRoutine::TransferViaDSSkey(const CDssKey* key)
{
    const int mode = configParser_GetConfigInt("TransferModeViaDsskey");
    app_log(MODULE_TALK, 6, "[CPreTranRoutine::TransferViaDSSkey[%d] !\n", mode);
    if (mode < 0 || mode > 2)
        return;
    m_strDialedNumber = GetKeyNumber(key);
    if (mode != 2) {
        CallOut(m_strDialedNumber, "");
        return;
    }
    BlindTransfer(m_strDialedNumber);
}

// A number called from another screen becomes the consultation call before the transfer, never a call of its own.
bool CPreTranRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    if (account && account == GetBindAccount()) {
        m_strDialedNumber = number;
        CallOut(number, "");
    }
    return false;
}
