// Transfers an answered call. Also handles its programmable keys.
#include <utility>
#include "Account.h"
#include "ActionUR.h"
#include "CallFunctions.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "RingbackRoutine.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalkRoutine.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "keypanel.h"
#include "trace.h"

void CTalkRoutine::EstablishNewDial(bool conf)
{
    CSingleSession* const session =
        m_pSession->BeMulticastPage() ? nullptr : Core().OpenSessionOrTell(m_pCallInfo->GetDialLine());
    if (!session)
        return;
    if (conf)
        session->SetSponsorSession(SPONSOR_CONF, m_pSession);
    session->EnterRoutine(ROUTINE_DIALING);
    Sessions().SetFocusSession(session);
}

// Transfer

constexpr int kMaxWaitingTime = 120000;         // ms for a result

bool CTalkRoutine::IsAllowTran()
{
    const auto inConference = [](const CSingleSession* session) { return session && session->GetHostSession(); };
    return !m_pCallInfo->m_bRemoteHold && !m_transfer && !m_pSession->BeMulticastPage() &&
           !inConference(m_pSession->GetSponsorSession(SPONSOR_TRAN)) &&
           !inConference(m_pSession->GetFollowSession(SPONSOR_TRAN));
}

void CTalkRoutine::EstablishTran()
{
    if (m_pSession->InTransfer())
        m_pSession->TranCurrentSession();
    else
        EnterPreTran();
}

void CTalkRoutine::EnterPreTran()
{
    CSingleSession* const session = Core().OpenSessionOrTell(m_pCallInfo->GetDialLine());
    if (!session)
        return;
    session->SetSponsorSession(SPONSOR_TRAN, m_pSession);
    session->EnterRoutine(ROUTINE_PRETRAN);
    Sessions().SetFocusSession(session);
}

void CTalkRoutine::EstablishAttendedSession(const std::string& number)
{
    CSingleSession* const session = Core().OpenSession(m_pCallInfo->GetDialLine());
    if (!session)
        return;
    session->SetSponsorSession(SPONSOR_TRAN, m_pSession);
    Core().ProcessCallOut(session, number, "", nullptr, true);
    Sessions().SetFocusSession(session);
}

static const std::string& NumberOf(const CCallInfo& call)
{
    return call.m_strTransferTarget.empty() ? call.m_tRemoteInfo.m_strNumber : call.m_strTransferTarget;
}

static std::string ServerOf(const CCallInfo& call, const CAccount& other)
{
    const CAccount* const line = call.m_pChosenAccount ? call.m_pChosenAccount : call.m_pSipAccount;
    return (line ? *line : other).GetServerName();
}

// Some servers want both calls on hold for a while before the transfer.
void CTalkRoutine::AttendedTransfer(CSingleSession* target)
{
    if (!target || !GetBindAccount() || IsTransferring())
        return;
    const int delay = configParser_GetConfigInt("HoldTranDelay");
    if (delay <= 0) {
        ConnectTo(target);
        return;
    }
    BeginTransfer(Transfer::TARGET_HOLDS, target->GetCallInfo()->m_tRemoteInfo.GetName());
    m_transfer->session = target->GetSessionID();
    target->HoldSession(true);
    m_transfer->timer.Start(delay);
}

void CTalkRoutine::BeginTransfer(Transfer::Step step, const std::string& name)
{
    ExitTransFailedAlert();
    m_transfer.reset(new Transfer{step, name});
}

void CTalkRoutine::OnTransferStep()
{
    switch (m_transfer->step) {
        case Transfer::TARGET_HOLDS:
            m_pSession->HoldSession(true);
            m_transfer->step = Transfer::BOTH_HOLD;             // for the same delay again
            break;
        case Transfer::BOTH_HOLD:
            if (auto* const target = dynamic_cast<CSingleSession*>(Sessions().GetSession(m_transfer->session)))
                ConnectTo(target);
            else                                // the target has ended meanwhile
                OnTransferFailed();
            break;
        case Transfer::FAR_END_HOLDS:
            GetBindAccount()->RequestTransfer(m_pCallInfo->m_iCallID, -1, m_transfer->address);
            SendTransferURLs(AU_BLIND_TRANSFER);
            m_transfer->step = Transfer::ASKED;
            LimitWaitingTime();
            break;
        case Transfer::ASKED:                   // no result: it has failed if the target's call still exists
            if (GetTarget())
                OnTransferFailed();
            else
                m_pSession->HangUp();
            break;
        case Transfer::IS_TARGET:               // only the other call has ended: the transfer has failed
            ReturnToUser(true);
            break;
        case Transfer::FAILED:
            OnTranFailedAlert();
            break;
    }
}

// The server can only connect the call with a target that is known to ring. Otherwise, makes a blind transfer.
void CTalkRoutine::SemiAttendedTransfer(CSingleSession* target)
{
    if (!target || !GetBindAccount() || IsTransferring())
        return;
    if (configParser_GetConfigInt("SemiAttendedTranSwitch") && routineOf<CRingbackRoutine>(target)) {
        ConnectTo(target);
        return;
    }
    const CCallInfo& to = *target->GetCallInfo();
    const std::string address = FormatSIPNumber(to.GetNumberToCallAgain(), ServerOf(to, *GetBindAccount()));
    const std::string name = to.m_tRemoteInfo.GetName();
    target->SetSponsorSession(SPONSOR_TRAN, nullptr);           // otherwise its end would resume this call
    target->HangUp();
    ReferTo(address, name);
}

// Connects the two far ends with each other. If that fails, a target that had answered comes back to the user.
void CTalkRoutine::ConnectTo(CSingleSession* target)
{
    const CCallInfo& to = *target->GetCallInfo();
    GetBindAccount()->RequestTransfer(m_pCallInfo->m_iCallID, to.m_iCallID,
                                      FormatSIPNumber(NumberOf(to), ServerOf(to, *GetBindAccount())));
    BeginTransfer(Transfer::ASKED, to.m_tRemoteInfo.GetName());
    LimitWaitingTime();
    SendTransferURLs(AU_ATTENDED_TRANSFER);
    target->SetSponsorSession(SPONSOR_TRAN, nullptr);           // otherwise its end would resume this call
    if (auto* const talk = routineOf<CTalkRoutine>(target)) {
        talk->WaitAsTarget(*this);
        return;
    }
    m_transfer->ringingCall = to.m_iCallID;
    m_transfer->ringingLine = to.m_pSipAccount;
    target->Close();
}

CTalkRoutine* CTalkRoutine::GetTarget() const
{
    return routineOf<CTalkRoutine>(Sessions().FindCall([this](const CSingleSession* call) {
        const auto* talk = routineOf<CTalkRoutine>(call);
        return talk && talk->IsTarget() && talk->m_transfer->session == m_pSession->GetSessionID();
    }));
}

// Hides the target and stops its audio on this phone, whatever its server sends. Sends no hold request: it could
// disturb the server, which decides what the far end hears.
void CTalkRoutine::WaitAsTarget(const CTalkRoutine& other)
{
    BeginTransfer(Transfer::IS_TARGET, other.m_pCallInfo->m_tRemoteInfo.GetName());
    m_transfer->session = other.m_pSession->GetSessionID();
    m_transfer->wasHeld = m_pCallInfo->m_bLocalHold;
    StopTalkBeforeDelete();
    m_pSession->CancelSponsor();
    Sessions().DismissSession(m_pSession);
    m_pCallInfo->SetLocalHold(true);
    SetTalkState();
}

void CTalkRoutine::ReturnToUser(bool rings)
{
    if (!m_transfer->wasHeld) {
        m_pCallInfo->SetLocalHold(false);
        HoldRoutine(true);
    }
    if (rings) {
        EnterRecall();
        return;
    }
    m_transfer.reset();
    Core().Keys().AddBinder(m_pSession, GetBindAccount());
    m_pSession->SetHide(false);
}

void CTalkRoutine::SendTransferURLs(ACTION_URL_EVENT kind)
{
    m_pCallInfo->SendActionURL(AU_TRANSFER_CALL, m_pSession);
    m_pCallInfo->SendActionURL(kind, m_pSession);
}

bool CTalkRoutine::BlindTransfer(const std::string& number, bool parks)
{
    const CAccount* const line = m_pCallInfo->GetDialLine();
    if (number.empty() || !line || IsTransferring() || !MayReach(number))
        return false;
    app_log(MODULE_TALK, 6, "BlindTransfer strNumber=%s\n", HidePSW(number).c_str());
    ReferTo(Core().AddressFor(number, *line, line->GetServerName(), !parks), CTalklogicManager::NameOf(number), parks);
    return true;
}

// Holds and hides the call until the result is known. A far end that was not on hold yet gets a second to react.
void CTalkRoutine::ReferTo(const std::string& address, const std::string& name, bool parks)
{
    const bool wait = !m_pCallInfo->m_bLocalHold && HoldRoutine(true);
    BeginTransfer(Transfer::FAR_END_HOLDS, name);
    m_transfer->address = address;
    m_transfer->parks = parks;
    Sessions().DismissSession(m_pSession);
    if (wait)
        m_transfer->timer.Start(1000);
    else
        OnTransferStep();
}

void CTalkRoutine::LimitWaitingTime()
{
    if (m_transfer->step == Transfer::ASKED && m_pSession->IsHide())
        m_transfer->timer.Start(kMaxWaitingTime);
}

// Holds the call first: the user may have resumed it while the target was on hold.
void CTalkRoutine::HidePendingTransfer()
{
    if (!IsTransferring() || m_pSession->IsHide())
        return;
    if (!m_pCallInfo->m_bLocalHold)
        HoldRoutine(true);
    Sessions().DismissSession(m_pSession);
    LimitWaitingTime();
}

// Hangs up on the target, so that the server cannot connect the two any more.
void CTalkRoutine::CancelTransfer()
{
    if (!IsTransferring())
        return;
    EndConsultation();
    if (CTalkRoutine* const target = GetTarget())
        target->m_pSession->HangUp();
    if (m_transfer->step == Transfer::ASKED) {
        m_transfer->timer.Start(kMaxWaitingTime);   // a result after that belongs to another transfer
        m_cancelledTransfers.push_back(std::move(m_transfer));
    }
    m_transfer.reset();
}

void CTalkRoutine::EndConsultation()
{
    if (m_transfer && m_transfer->ringingCall != -1)
        m_transfer->ringingLine->CallHangUp(std::exchange(m_transfer->ringingCall, -1));
}

void CTalkRoutine::EndCall()
{
    EndConsultation();
    CBaseRoutine::EndCall();
}

bool CTalkRoutine::IsBeingTransferredTo(const std::string& number) const
{
    const CAccount* const line = m_transfer ? m_pCallInfo->GetDialLine() : nullptr;
    return line && m_transfer->address == FormatSIPNumber(number, line->GetServerName());
}

void CTalkRoutine::OnTransferred(const Transfer& transfer)
{
    m_pCallInfo->SendActionURL(AU_TRANSFER_FINISHED, m_pSession);
    talkUI_Tell((transfer.parks ? "Parked at " : "Transferred to ") + transfer.name);
}

bool CTalkRoutine::TransferToSession(int sessionId)
{
    CBaseSession* const target = Sessions().GetSession(sessionId);
    const bool goesOn = target && (target->IsTalkSession() || target->IsConnectSession());
    if (goesOn && target != m_pSession)
        AttendedTransfer(dynamic_cast<CSingleSession*>(target));
    return target != nullptr;
}

bool CTalkRoutine::TransferViaDSSkey(CDssKey* key)
{
    enum { BY_NEW_CALL = 0, ATTENDED = 1, BLIND = 2 };
    const int mode = configParser_GetConfigInt("TransferModeViaDsskey");
    app_log(MODULE_TALK, 6, "[TransferViaDSSkey %d]\n", mode);
    if (!key || m_pSession->InTransfer())
        return false;
    const std::string number = GetKeyNumber(key);
    if (mode == BY_NEW_CALL)
        return dynamic_cast<CDssKeyBindSession*>(key)
                   ? Core().StartByDsskey(key)
                   : Core().EnterCallOut({number, "", m_pCallInfo->GetDialLineId()}, false, nullptr);
    if (mode == ATTENDED)
        EstablishAttendedSession(number);
    else if (mode == BLIND)
        BlindTransfer(number);
    return true;
}

// A transfer failed

void CTalkRoutine::OnTransferFailed()
{
    m_pCallInfo->SendActionURL(AU_TRANSFER_FAILED, m_pSession);
    EndConsultation();
    CTalkRoutine* const target = GetTarget();
    const bool rings = m_pSession->IsHide();    // the user has hung up
    if (rings)
        EnterRecall();
    else
        AlertForTransFailed(false);
    if (target)
        target->ReturnToUser(rings);
}

void CTalkRoutine::EnterRecall()
{
    const std::string target = m_transfer->name;
    m_transfer.reset();
    Core().CloseEndedCalls();
    Core().CloseUnusedDial();
    Core().Keys().AddBinder(m_pSession, GetBindAccount());
    m_pSession->SetHide(false);
    m_pSession->EnterRoutine(ROUTINE_RECALL, target);
    Sessions().ShowNewCaller(m_pSession);
}

// Alerts by a ring if the phone is on the speaker and nobody talks, else by a tone every few seconds.
void CTalkRoutine::AlertForTransFailed(bool shortAlert)
{
    if (Sessions().IsSessionExist<CRingingRoutine>(nullptr, false) || !m_pSession->IsFocusedSession()) {
        if (std::exchange(m_transfer, nullptr))
            talkUI_Tell(m_pCallInfo->m_tRemoteInfo.GetName() + ": Transfer failed");
        return;
    }
    BeginTransfer(Transfer::FAILED, "");
    m_transfer->tones = shortAlert ? 1 : 12;
    int seconds = 5;
    if (voice_GetCurrentChannel() == CHANNEL_HANDFREE && !Sessions().IsTalkingSessionExist()) {
        voice_PlayRing(voice_FindRing(configParser_GetConfigString("RingForTranFailed")));
        seconds = 60;
    } else {
        voice_PlayTone(TONE_TRANSFERFAIL, 300, CHANNEL_AUTO, 1);
    }
    m_transfer->timer.Start(1000 * (shortAlert ? 3 : seconds));
}

void CTalkRoutine::OnTranFailedAlert()
{
    const bool ringing = voice_GetCurrentChannel() == CHANNEL_RING;
    if (!ringing)
        voice_PlayTone(TONE_TRANSFERFAIL, 300, CHANNEL_AUTO, 1);
    if (ringing || --m_transfer->tones == 0)
        ExitTransFailedAlert();
}

void CTalkRoutine::ExitTransFailedAlert()
{
    if (!IsTranFailed())
        return;
    m_transfer.reset();
    if (voice_IsPlayingRing())
        voice_StopRing();
}

// Programmable keys

bool CTalkRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    if (HasTrait(key->GetDsskeyType(), NAMES_PARTY))
        return TransferByKey(key);
    switch (key->GetDsskeyType()) {
        case DSSKEY_CONFERENCE:                     // calls a party that joins once it answers
            if (Sessions().GetCallCount() != 1 || key->GetValue().empty())
                return false;
            Core().EnterCallOut({key->GetValue(), "", m_pCallInfo->GetDialLineId()}, true, nullptr);
            return true;
        case DSSKEY_PREFIX:
            return Core().EnterDialUI(key->GetValue(), -1, CALLOUT_NORMAL);
        default:
            return Core().StartByDsskey(key);
    }
}

bool CTalkRoutine::TransferByKey(CDssKey* key)
{
    if (configParser_GetConfigInt("EnableDTMFReplaceTran")) {
        SendTranDTMF();
        return true;
    }
    if (configParser_GetConfigInt("TransferModeViaDsskey") != 0 && !IsAllowTran())
        return false;
    return TransferViaDSSkey(key);
}

// The line key holds or resumes the call; after a hold it opens a dial screen on the line. Other call keys end it.
bool CTalkRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    const DssKey_Type type = key->GetDsskeyType();
    if (type != DSSKEY_LINE && type != DSSKEY_MEETME && !IsCallKey(type))
        return false;
    if (type != DSSKEY_LINE) {
        m_pSession->HangUp();
        return true;
    }
    const bool changes = (!m_transfer || !m_pCallInfo->m_bLocalHold) &&
                         HoldRoutine(!m_pCallInfo->m_bLocalHold);
    const bool dials = m_pCallInfo->m_bLocalHold &&             // if another call is possible
                       Core().EnterDialUI(m_pCallInfo->GetAccountID());
    return changes || dials || !m_pCallInfo->m_bLocalHold;
}
