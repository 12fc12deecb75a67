// Forwards an incoming call: by the user, by a key, or when nobody answers. Reads the call centre's information on it.
#include <algorithm>
#include <pugixml.hpp>
#include "Account.h"
#include "ActionUR.h"
#include "CallFunctions.h"
#include "CommonAPI.h"
#include "DssKeyBLF.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "awaymode.h"
#include "configParser.h"
#include "trace.h"

// A null target means the number entered so far, which OnTextChange and the programmable keys keep
// in m_strFWDTarget. The number is copied first, because Forward closes the session on success and
// the message to the user afterwards needs nothing but this copy.
bool CRingingRoutine::ForwardIncomingCall(const char* target)
{
    const std::string number = target ? target : m_strFWDTarget;
    if (!MayReach(number) || !Forward(number, true))
        return false;
    talkUI_Tell("Forwarded to " + CTalklogicManager::NameOf(number));
    return true;
}

// A recall after a failed transfer cannot be forwarded, since its call was answered before.
bool CRingingRoutine::Forward(std::string number, bool byUser)
{
    // The number is a copy, so the clean-up leaves the caller's string as it was. A number with
    // nothing left after it counts as empty below.
    RemoveInvalidChar(number);
    const CAccount* const line = m_pCallInfo->GetDialLine();
    // These cases fail without a message on the screen. Only a number that the forwarding rules
    // exclude shows an error, further down.
    if (number.empty() || !line || m_bAnswered || GetRoutineState() == ROUTINE_RECALL)
        return false;
    // The dial plan applies to a number from the user, as in a call. Stored targets are in a form that servers know.
    const std::string target = byUser ? Core().AddressFor(number, *line, "") : number;
    // The rules are checked against the number as entered, not against the address that the dial
    // plan made of it.
    if (!fwd_BeAllowForwardTo(number.c_str())) {
        Error_Info reason{-1, "Calls cannot be forwarded to this number."};
        talkUI_UpdateErrorInfo(reason);
        return false;
    }
    // The log entry and the action URL both need the call's data, so they come before the session
    // closes.
    m_pCallInfo->ForwardTo(target);
    m_pCallInfo->m_bForwardedByUser = byUser;
    LogForwarding(number);
    m_pCallInfo->SendActionURL(AU_FORWARD_INCOMING_CALL, m_pSession);
    m_pSession->Close();
    return true;
}

// The call type is set before the entry is saved, so that the entry is listed as forwarded. The
// flag is cleared only afterwards, since the call then has its entry.
void CRingingRoutine::LogForwarding(const std::string& target)
{
    m_pCallInfo->m_eCallType = CALL_TYPE_FORWARDED;
    m_pSession->SaveCallLog(CTalklogicManager::GetNameFromContact(target), target);
    m_pCallInfo->m_bSaveCallLog = false;
}

// The target is entered

void CRingingRoutine::EnterPreFWD()
{
    // A second press during entry changes nothing, so the digits entered so far stay.
    if (IsInFWD() || GetRoutineState() == ROUTINE_RECALL)
        return;
    Show(true, false);
    PostponeTimeouts();
}

// Drops the entered number, so that the next entry starts empty, and goes back to the ringing
// screen. The call itself rings on.
void CRingingRoutine::ExitPreFWD()
{
    m_strFWDTarget.clear();
    Show(false, false);
}

// Each report of the text gives the user the full time again, even if the text is the same. The
// result only tells whether it differs.
bool CRingingRoutine::OnTextChange(const std::string& text)
{
    const bool changed = text != m_strFWDTarget;
    m_strFWDTarget = text;
    PostponeTimeouts();
    return changed;
}

// Handles the cancel key itself, since the ringing screen has no soft key to cancel.
bool CRingingRoutine::ProcessFuncKey(int key, const std::string&, bool& passOn)
{
    // The number is read from the input field once more, so that the send action works on what the
    // screen shows now. The key is passed on if that action does not take it.
    if (IsInFWD() && IsSendDigitKey(key)) {
        m_strFWDTarget = talkUI_GetInputContent();
        passOn = !Core().ProcessDsskeyAction(m_pSession, TALK_ACTION_SEND, 0, 0, nullptr);
    } else if (!m_bInPreFWD && !m_bInCallInfo && key == PHONE_KEY_CANCEL) {
        RefuseIncomingCall();
        passOn = false;
    }
    // For other keys passOn keeps the value that the caller gave it, and the result follows from
    // that.
    return !passOn;
}

// While a target is being entered, a party chosen elsewhere, such as in a list, becomes the target
// instead of a new call. Otherwise the result is false and the number is not even worked out.
bool CRingingRoutine::DialByCurrentRoutine(const DialTarget& party)
{
    return IsInFWD() && ForwardIncomingCall(Core().NumberToCall(GetBindAccount(), party).c_str());
}

// A number dialled on the account of this ringing call is taken as the target. The result is false
// in every case, whether or not the call was forwarded.
bool CRingingRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    if (IsInFWD() && account && account == GetBindAccount())
        ForwardIncomingCall(number.c_str());
    return false;
}

// Nobody answers

void CRingingRoutine::SetFWDTimer()
{
    const int account = m_pCallInfo->GetAccountID();
    const FWDElem* forward = fwd_GetFWDElemData(account, FORWARD_NO_ANSWER);
    // A negative ring count means no timer, while zero is valid. The setting counts rings, which
    // are turned into seconds and then milliseconds: 20 seconds give 20000.
    if (forward && forward->ringCount >= 0 && fwd_IsForwardOn(account, FORWARD_NO_ANSWER))
        m_iFWDTimer.Start(SecondsBeforeForward(forward->ringCount) * 1000);
}

// Restarts the timers that forward or reject the call, so that the user does not lose it while entering a target.
void CRingingRoutine::PostponeTimeouts()
{
    // Only a timer that is already running starts again. Otherwise typing would set a time limit
    // on a call that had none.
    if (m_iFWDTimer.IsRunning())
        SetFWDTimer();
    if (m_iAutoRefuseTimer.IsRunning())
        SetAutoRefuseCallTimer();
}

// The target is read when the time is up, so a change made while the phone rang still counts. It
// goes to Forward as a stored number, without the dial plan. With no target the call rings on.
void CRingingRoutine::OnForward()
{
    std::string target;
    if (fwd_GetCallForwardTarget(m_pCallInfo->GetAccountID(), FORWARD_NO_ANSWER, target))
        Forward(target, false);
}

// Programmable keys

bool CRingingRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    const DssKey_Type type = key->GetDsskeyType();
    // A forward key with a number forwards at once, and one without opens the entry. The key
    // counts as handled even if the forward is refused.
    if (type == DSSKEY_FORWARD && fwd_IsForwadActive() && GetRoutineState() != ROUTINE_RECALL) {
        if (key->GetValue().empty())
            EnterPreFWD();
        else
            ForwardIncomingCall(key->GetValue().c_str());
        return true;
    }
    // A prefix key only fills in the start of the target. The user completes it and sends it.
    if (type == DSSKEY_PREFIX && IsInFWD()) {
        m_strFWDTarget = key->GetValue();
        return true;
    }
    if (type == DSSKEY_LINE || (type == DSSKEY_PAGING && IsInFWD()))
        return false;                           // a call cannot be forwarded to a page
    const auto* callKey = dynamic_cast<CDssKeyBindSession*>(key);
    const std::string number = callKey && IsInFWD() ? callKey->GetCallOutNumber() : "";
    if (!number.empty()) {
        // The number is stored as the target and then forwarded through the null argument. If the
        // forward is refused, it is still there as the entered target.
        m_strFWDTarget = Core().NumberToCall(GetBindAccount(), {number, "", callKey->GetRealAccount()});
        ForwardIncomingCall(nullptr);
        return true;
    }
    return Core().StartByDsskey(key, true);  // a new call, while this one rings on
}

// The line key of the ringing call in focus answers it, while other keys are left to the caller.
bool CRingingRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (key->GetDsskeyType() != DSSKEY_LINE)
        return false;
    AnswerIncomingCall(true, CALL_AV_DEFAULT);
    return true;
}

// The caller may match either the user in the key's address or the key's extension, since the two
// can differ. Both are compared on the key's own line.
bool CRingingRoutine::IsFrom(const CDssKeyBLFBase& key) const
{
    std::string user, server;
    GetSipInfoFromURI(key.GetValue(), user, server);
    const SipUserInfo& remote = m_pCallInfo->m_tRemoteInfo;
    const DialTarget caller{remote.m_strNumber, "", m_pCallInfo->GetAccountID(), remote.m_strServer};
    return IsSameParty(caller, {user, "", key.GetLineID()}) ||
           IsSameParty(caller, {key.GetExtension(), "", key.GetLineID()});
}

// The key is tied to this call only if no other call has it, so an existing tie is kept. The call
// is answered either way.
bool CRingingRoutine::AnswerFor(CDssKeyBLFBase& key)
{
    if (!IsFrom(key))
        return false;
    if (!Core().Keys().GetSessionByDsskey(&key))                // another call with that party may have the key
        Core().Keys().AddBinder(m_pSession, &key, false);
    AnswerIncomingCall(true, CALL_AV_DEFAULT);
    return true;
}

// Tries in turn to answer this call, to answer one for the monitored party, and to forward to that
// party. During entry the second step is left out, because the key then names a target.
bool CRingingRoutine::ProcessBLF(CDssKeyBLFBase* key)
{
    if (!key || !GetBindAccount())
        return false;
    if (AnswerFor(*key) || (!IsInFWD() && Core().AnswerMonitoredParty(key)))    // whose call may ring behind this one
        return true;
    std::string user, server;
    GetSipInfoFromURI(key->GetValue(), user, server);
    // Outside the entry, a key that picks up calls, or the setting that forbids it, stops a press
    // from forwarding the call.
    if (!IsInFWD() && (key->PicksUp() || configParser_GetConfigInt("ForbidBLFFWDIncoming")))
        return false;
    const std::string party = server.empty() ? user : user + "@" + server;
    const std::string target = Core().NumberToCall(GetBindAccount(), {party, "", key->GetLineID()});
    // A plain user that comes back unchanged, such as 204, is forwarded as it is. Anything else,
    // such as a user with a server, gets the scheme in front to mark it as a full address.
    ForwardIncomingCall((target == user ? user : "sip:" + target).c_str());
    return true;
}

// The call centre

bool CRingingRoutine::SetCallCenterInfo(const std::string& xml)
{
    // Each row sets exactly one of the two member pointers, and the loop below relies on this:
    // without a text member it writes through the number member.
    static const struct {
        const char* name;
        int CallCenterInfo::*number;
        std::string CallCenterInfo::*text;
    } kFields[] = {
        {"waitTime",           &CallCenterInfo::m_iWaitTime,           nullptr},
        {"ccUserId",           nullptr,                                &CallCenterInfo::m_strCCUserId},
        {"callCenterName",     nullptr,                                &CallCenterInfo::m_strCallCenterName},
        {"numCallsInQueue",    &CallCenterInfo::m_iNumCallsInQueue,    nullptr},
        {"longestWaitingTime", &CallCenterInfo::m_iLongestWaitingTime, nullptr},
    };
    app_log(MODULE_TALK, 6, "Talk::Set call center info: strInfo = %s\n", xml.c_str());
    // Resetting first means that text which cannot be parsed leaves empty information, not that of
    // an earlier message.
    m_callCenterInfo.Reset();
    pugi::xml_document document;
    if (!document.load_buffer(xml.data(), xml.size()) || !document.document_element())
        return false;
    for (const pugi::xml_node& element : document.document_element().children()) {
        const std::string name = element.name();                // may have a prefix
        // The parser keeps a namespace prefix in the name, so the field is searched for inside it:
        // "cc:waitTime" still finds waitTime. The first matching row wins, so a new field name
        // must not contain an earlier one.
        const auto* field = std::find_if(std::begin(kFields), std::end(kFields),
                                         [&](auto& row) { return name.find(row.name) != std::string::npos; });
        if (field == std::end(kFields))
            continue;
        if (field->text)
            m_callCenterInfo.*field->text = CommonAPI_CutText(element.text().get());
        else
            m_callCenterInfo.*field->number = element.text().as_int();
    }
    return true;
}
