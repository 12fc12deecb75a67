// What the user does while a number is being entered.
#include "Account.h"
#include "AccountManager.h"
#include "CallFunctions.h"
#include "DialRoutine.h"
#include "DssKeyLine.h"
#include "DsskeyBindManager.h"
#include "EventTable.h"
#include "FeatureUI.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "lines.h"
#include "parking.h"
#include "sharedline.h"
#include "trace.h"

// The result only tells whether there was a number: true also comes back when UseNumber shows an
// error instead of calling. OnAutoQuit relies on this and closes the session only on false. The
// emergency test comes before UseNumber, so that neither a forbidden number, a refused line nor
// pickup mode can hold up such a call.
bool CDialRoutine::CallOut(const std::string& number, const std::string& name, int account)
{
    if (number.empty())
        return false;
    if (keyGuard_IsEmergencyNumber(number.c_str()))             // whatever the screen is for
        Core().PlaceEmergencyCall(m_pSession, {number, name, account});
    else
        UseNumber(number, name);
    return true;
}

// Each check that fails returns before anything is changed, so the dial screen stays open with its
// number. The call goes out on the account bound to the session, which callers must therefore have
// settled before.
void CDialRoutine::UseNumber(const std::string& number, const std::string& name)
{
    if (!MayReach(number))                      // checked here, so that the user can correct the number
        return;
    if (IsLineUnusable()) {
        Error_Info reason{-1, "Choose another line."};
        talkUI_UpdateErrorInfo(reason);
        return;
    }
    // Set by OnSIPMsg when the shared line was not granted, and cleared by MoveToAccount, since a
    // refusal holds for one line only.
    if (m_lineRefused) {
        ShowInvalidBLA();
        return;
    }
    // The pickup code goes into a copy, after MayReach has judged the plain number. Redial and the
    // screen keep working with the number without the code.
    std::string target = number;
    if (m_bDirectedPickup) {
        m_pCallInfo->m_eCallOutType = CALLOUT_PICKUP;
        if (GetBindAccount())
            target = acc_PutCode(acc_GetPickupCodeByType(GetBindAccount()->GetAccountId(), DIRECTED_PICKUP), number);
    }
    const CallOut_Param param;
    Core().ProcessCallOut(m_pSession, target, name, &param, m_bSeizeBeforeCall);
}

// On a line that the user has chosen, the number is dialled as it is: it may be an external one.
std::string CDialRoutine::NumberOnThisLine(const DialTarget& party) const
{
    // Tests the flag alone, not IsLineChosen: in a transfer or conference without an explicit
    // choice, the number is still converted for the bound account.
    return m_pCallInfo->m_bLineChosen ? party.strNumber : Core().NumberToCall(GetBindAccount(), party);
}

// If something else is typed, the first press only shows the last number and the second one calls
// it. With "12" typed and 4711 dialled last, the first press puts 4711 in the field; the next
// finds it equal to the number shown and dials. With nothing typed, one press is enough.
bool CDialRoutine::Redial()
{
    const DialTarget last = LastDialled();
    const std::string shown = NumberOnThisLine(last);
    if (last.strNumber.empty())
        return false;
    if (Typed().empty() || m_strDialedNumber == shown)
        return DialByCurrentRoutine(last);
    // A number with a visible prefix is never filled in whole: only that prefix appears, and the
    // user completes it.
    const std::string known = VisiblePrefix(shown);
    SetDialedNumber(known.empty() ? shown : known);
    return true;
}

// The user has chosen the line by a line key or in the menu, or it is the line of the call to transfer or to join.
bool CDialRoutine::IsLineChosen() const
{
    return m_pCallInfo->m_bLineChosen || m_pSession->InTransfer() || m_pSession->InPreConf();
}

// Common path for a party taken from a list, a key's action or redial. True may also mean that
// only the visible part of the number was filled in and nothing was called yet.
bool CDialRoutine::DialByCurrentRoutine(const DialTarget& party)
{
    // The move must come first, as NumberOnThisLine below converts the number for whichever
    // account is bound by then.
    if (!IsLineChosen()) {
        MoveToAccount(LineFor(party, GetBindAccount()));
        m_firstLine = -1;                       // what is typed now belongs to that line
    }
    const std::string known = VisiblePrefix(party.strNumber);
    if (known.empty())
        return CallOut(NumberOnThisLine(party), party.strName, party.account);
    SetDialedNumber(known);                     // the user adds the password
    return true;
}

// Another line

void CDialRoutine::ChangeAccount(int accountId)
{
    // Account ids run from 0 to the count minus one: with 3 accounts, 2 is accepted, while 3 and
    // -1 leave the line as it is.
    if (accountId < 0 || accountId >= acc_AccountNum())
        return;
    app_log(MODULE_TALK, 6, "ChangeAccount[%d]\n", accountId);
    MoveToAccount(CAccountManager::GetInstance()->GetAccountByAccountId(accountId));
    // Set even if MoveToAccount had nothing to do because the user picked the current line: from
    // now on SwitchToWorkingLine must not replace it. It has to precede CallOut, which reads the
    // flag to decide whether a dead line is an error.
    m_pCallInfo->m_bLineChosen = true;
    // With nothing typed this does nothing, and the user goes on entering the number on the new
    // line.
    CallOut(Typed(), "");
}

// A line that the user did not choose is not reported here, because SwitchToWorkingLine may still
// replace it.
bool CDialRoutine::IsLineUnusable() const
{
    return m_pCallInfo->m_bLineChosen && !Core().IsAccountEnableToCallout(GetBindAccount());
}

// A marked list entry wins over typed digits. For digits, the line is settled before CallOut,
// which uses the account bound at that moment.
bool CDialRoutine::CallTyped()
{
    DialTarget marked;
    if (talkUI_GetMarked(m_pSession->GetSessionID(), marked))
        return DialByCurrentRoutine(marked);
    SwitchToWorkingLine(true);
    return CallOut(Typed(), "");
}

// An explicit choice by the user is kept in both modes. The line of a transfer or conference is
// kept only while calls is false; once a number is really dialled, it may be replaced too.
void CDialRoutine::SwitchToWorkingLine(bool calls)
{
    CAccount* const before = GetBindAccount();
    if (!before || m_pCallInfo->m_bLineChosen || (!calls && IsLineChosen()))
        return;
    if (m_firstLine == -1)
        m_firstLine = before->GetAccountId();
    MoveToAccount(LineFor({"", "", m_firstLine}, before));
}

void CDialRoutine::MoveToAccount(CAccount* account)
{
    // Staying on the same account must not run the steps below: they would give up a shared line
    // that is already seized and forget its refusal.
    if (!account || account == GetBindAccount())
        return;
    CDsskeyBindManager& keys = Core().Keys();
    // Looked up before the binding is deleted, since afterwards the session no longer leads to its
    // key.
    auto* const formerKey = dynamic_cast<CDssKeyLine*>(keys.GetDsskeyBySession(m_pSession, true));
    // Must run while m_pCallInfo still holds the old account, as it is that account's line which
    // is given up.
    bsSCA_SeizeLine(m_pCallInfo, false);
    m_pCallInfo->m_iBLAIndex = 0;
    keys.DeleteBindBySession(m_pSession);       // the former key's lamp then shows calls of others on the line
    // Both flags held the answer for the former line. The new line has not been asked for yet, so
    // it has to be seized before the call and does not count as refused.
    m_bSeizeBeforeCall = true;
    m_lineRefused = false;
    m_pCallInfo->m_pSipAccount = account;
    keys.AddBinder(m_pSession, account);
    keys.ProcessAfterBind(m_pSession);
    // Comes last, when this session is already bound to its new account and cannot be taken for a
    // call on the former key.
    if (formerKey)
        Sessions().ReBindLineDsskey(formerKey);
}

// Keys of the phone

std::string CDialRoutine::Typed() const { return VisibleNumber(m_strDialedNumber); }

// Overwrites the stored number with the content of the input field, even when the result is false.
// Callers that must keep a stored number have to avoid this call.
bool CDialRoutine::ReadInput()
{
    m_strDialedNumber = talkUI_GetInputContent();
    return !Typed().empty();
}

bool CDialRoutine::HasInput()
{
    DialTarget marked;
    return ReadInput() || talkUI_GetMarked(m_pSession->GetSessionID(), marked);
}

// With the setting at 1, the pound key counts as a digit while the stored number is exactly "#".
// With "12" stored, the general rule for send keys applies.
bool CDialRoutine::IsSendDigitKey(int key) const
{
    const bool digit = key == '#' && m_strDialedNumber == "#" && configParser_GetConfigInt("EnableSendPoundKey") == 1;
    // The leading :: picks the global function; without it, the method would call itself.
    return ::IsSendDigitKey(key) && !digit;
}

bool CDialRoutine::IsPlayKeyDTMF(int key) const
{
    // Once a number is entered, OK and the send keys sound only if the setting is 1. On an empty
    // field they fall through to the rule for digits.
    if (!m_strDialedNumber.empty() && (key == PHONE_KEY_OK || IsSendDigitKey(key)))
        return configParser_GetConfigInt("VolumeSendKeySoundOn") == 1;
    return IsDigitKey(key);
}

void CDialRoutine::PlaySoftkeyDTMF(int key, const std::string& text)
{
    // A soft key is recognised by its text, so only the one now labelled "Send" sounds, and only
    // with a number to send.
    if (m_strDialedNumber.empty() || key < PHONE_KEY_HOTKEY1 || key > PHONE_KEY_HOTKEY4 || text != "Send" ||
        configParser_GetConfigInt("VolumeSendKeySoundOn") != 1)
        return;
    voice_PlayDTMF(key, true);
    PlayDialTone();
}

bool CDialRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& passOn)
{
    // The sound is chosen before OnKeyPress, which may place the call. Backspace is silent while
    // the dial tone is due, that is, with nothing left to delete or just the outside line number
    // entered.
    if (!softkey.empty())
        PlaySoftkeyDTMF(key, softkey);
    else if (key == PHONE_KEY_BACKSPACE && !IsNeedToPlayDialTone())
        voice_PlayDTMF(key, true);
    passOn = !OnKeyPress(key);
    return !passOn;
}

// A key press shows that the user is active: the hot line must no longer call by itself, and the
// waiting times for dialling and closing start anew.
void CDialRoutine::PreOnPhoneKeyPress()
{
    CancelHotLine();
    SetAutoDialAndQuitTimer();
}

// Digits arrive through OnTextChange.
bool CDialRoutine::OnKeyPress(int key)
{
    PreOnPhoneKeyPress();
    return IsSendDigitKey(key) && CallOutInput();
}

// Lifting the handset calls a number that was entered before; so does the hands-free key on the predial screen.
bool CDialRoutine::ProcessChannelKey(int key)
{
    // A closed line means the predial screen, where the hands-free key starts the call. With the
    // line open, that key may mean hanging up instead, which IsChannelKeyToExit decides.
    const bool handsFree = key == PHONE_KEY_HANDFREE && !m_dataDial.isLineOpen;
    const bool calls = handsFree || key == PHONE_KEY_OFF_HOOK || key == PHONE_KEY_EHS_OPEN;
    const bool takesUp = calls || (key == PHONE_KEY_HANDFREE && !IsChannelKeyToExit(key));
    // The flag is tested first because HasInput would overwrite m_strDialedNumber through
    // ReadInput. While the routine waits for the user, the stored number must survive for the last
    // step below.
    const bool hasInput = !m_waitsForUser && HasInput();
    if (takesUp && !hasInput && m_pSession->ProcessIncomingCall(true))
        return true;                            // without a number, the key answers an incoming call
    // The base class takes keys that do not start a call, and also those that do when there is
    // neither input nor a stored number.
    if (!calls || (!hasInput && m_strDialedNumber.empty()))
        return CBaseRoutine::ProcessChannelKey(key);
    if (handsFree)
        voice_SwitchChannel(CHANNEL_HANDFREE);
    if (hasInput)
        return CallTyped();
    m_dataDial.isLineOpen = true;
    StartDialTone();                            // the user continues the number that a page has hidden
    return true;
}

// Programmable keys

bool CDialRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    CTalklogicManager& core = Core();
    auto* const callKey = dynamic_cast<CDssKeyBindSession*>(key);
    const DssKey_Type type = key->GetDsskeyType();
    switch (type) {
        case DSSKEY_CONFERENCE:
            return AddToConference(key->GetValue());
        case DSSKEY_PREFIX:
            SetDialedNumber(key->GetValue());
            return true;
        case DSSKEY_PAGING:
            return core.StartByDsskey(key);
        case DSSKEY_LINE:
            m_pSession->CloseForNextCall();
            core.EnterDialUI(callKey, m_strDialedNumber);
            return true;
        case DSSKEY_PICKUP:
            m_pSession->CloseForNextCall();
            return core.DialByDsskey(callKey, true);
        default:
            break;
    }
    // From here on, only keys that can place a call remain; others are left to the caller.
    if (!IsCallKey(type) && type != DSSKEY_MEETME)
        return false;
    // Answering a ringing colleague is tried only on an empty field. With digits typed, the key is
    // meant to continue or replace the number.
    if (Typed().empty() && core.AnswerMonitoredParty(key))
        return true;
    const bool addsToInput =                    // nothing is appended to 112 or 911
        (type == DSSKEY_SPEEDDIAL || type == DSSKEY_BLF) && keyGuard_MayBeColleague(m_strDialedNumber);
    // Built before the session is closed, since it needs the typed digits.
    const std::string number =                  // "": the key's own
        addsToInput ? acc_PutCode(Typed(), callKey->GetCallOutNumber()) : "";
    // On a line that the user chose, the call stays in this session so that the choice holds. A
    // key that picks up a call goes the other way, through a new session.
    if (addsToInput && m_pCallInfo->m_bLineChosen && !callKey->PicksUp()) {
        // UseNumber will refuse an unusable line and leave the screen open, so the session must
        // not be tied to the key in that case.
        if (!IsLineUnusable())
            core.Keys().AddBinder(m_pSession, callKey, false);
        return CallOut(number, "");
    }
    m_pSession->CloseForNextCall();
    core.CallOutByDsskey(callKey, true, number);
    return true;
}

bool CDialRoutine::AddToConference(const std::string& number)
{
    if (!m_pSession->InPreConf() || number.empty())
        return false;
    // Read before the session closes, so that the call to be joined goes out on the same line.
    const int accountId = m_pCallInfo->GetAccountID();
    m_pSession->CloseForNextCall();
    return Core().EnterCallOut({number, "", accountId}, true, nullptr);
}

bool CDialRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (!IsCallKey(key->GetDsskeyType()) && key->GetDsskeyType() != DSSKEY_MEETME)
        return false;
    m_pSession->Close();
    return true;
}

// The key of this session's line, pressed while another session is in front, brings the dial
// screen back.
bool CDialRoutine::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (key->GetDsskeyType() != DSSKEY_LINE)
        return false;
    Sessions().SetFocusSession(m_pSession);
    return true;
}

// Actions of the talk screen

bool CDialRoutine::OnActionEvent(const DataUI2Logic& action)
{
    // Maps each action to its handler. A new action needs a row here and a method with the same
    // signature.
    static const EventRow<CDialRoutine, TALK_ACTION_TYPE, const DataUI2Logic&> kActions[] = {
        {TALK_ACTION_TEXT_CHANGE,    &CDialRoutine::OnText},
        {TALK_ACTION_SEND,           &CDialRoutine::OnSend},
        {TALK_ACTION_DPICKUP,        &CDialRoutine::OnDirectedPickup},
        {TALK_ACTION_GPICKUP,        &CDialRoutine::OnGroupPickup},
        {TALK_ACTION_CANCEL,         &CDialRoutine::OnCancel},
        {TALK_ACTION_CONF,           &CDialRoutine::OnConference},
        {TALK_ACTION_PRE_KEYPRESS,   &CDialRoutine::OnPreKey},
        {TALK_ACTION_REDIAL,         &CDialRoutine::OnRedial},
        {TALK_ACTION_UI_FOCUS,       &CDialRoutine::OnUIFocus},
        {TALK_ACTION_ACCOUNT_CHANGE, &CDialRoutine::OnAccountChange},
        {TALK_ACTION_RETRIEVE_PARK,  &CDialRoutine::OnRetrievePark},
        {TALK_ACTION_VOICE_MAIL,     &CDialRoutine::OnVoiceMail},
    };
    return callRow(kActions, this, action.eAction, action);
}

bool CDialRoutine::OnText(const DataUI2Logic& action)
{
    const auto* text = action.pData.As<std::string>();
    // Must be computed before OnTextChange stores the new text. Going from "" to "5" gives true,
    // from "5" to "55" false. As OnTextChange itself returns false, this value decides the result.
    const bool changesKeys = text && text->empty() != m_strDialedNumber.empty();       // soft key "Send" comes or goes
    return text && (OnTextChange(*text) || changesKeys);
}

// The action carries a target if the user chose an entry; otherwise the input field is used.
bool CDialRoutine::OnSend(const DataUI2Logic& action)
{
    if (const auto* target = action.pData.As<DialTarget>())
        DialByCurrentRoutine(*target);
    else
        CallTyped();
    return true;
}

bool CDialRoutine::OnConference(const DataUI2Logic& action)
{
    return m_pSession->InPreConf() && OnSend(action);
}

// A missing target rejects the action, but a target with an empty number still turns pickup mode
// on and tries the typed digits.
bool CDialRoutine::OnDirectedPickup(const DataUI2Logic& action)
{
    const auto* target = action.pData.As<DialTarget>();
    if (!target)
        return false;
    app_log(MODULE_TALK, 6, "[TALK] Change to Directed Pickup Mode for Dial Routine!\n");
    // Set before either call below, because UseNumber reads it to add the pickup code.
    m_bDirectedPickup = true;
    if (!target->strNumber.empty())
        return DialByCurrentRoutine(*target);
    CallOut(Typed(), "");                       // without a number, the user enters one now
    return true;
}

bool CDialRoutine::OnGroupPickup(const DataUI2Logic&)
{
    if (!GetBindAccount())
        return false;
    // Otherwise UseNumber would put the directed pickup code on top of the group code. That also
    // means the call type has to be set here, as UseNumber sets it only in directed mode.
    m_bDirectedPickup = false;
    m_pCallInfo->m_eCallOutType = CALLOUT_PICKUP;
    return CallOut(acc_GetPickupCodeByType(GetBindAccount()->GetAccountId(), GROUP_PICKUP), "");
}

bool CDialRoutine::OnCancel(const DataUI2Logic&)
{
    m_pSession->Close();
    return true;
}

bool CDialRoutine::OnPreKey(const DataUI2Logic&)
{
    PreOnPhoneKeyPress();
    return false;
}

bool CDialRoutine::OnRedial(const DataUI2Logic&)
{
    return Redial();
}

// Stops the timers while another screen covers this one: nobody can enter anything.
bool CDialRoutine::OnUIFocus(const DataUI2Logic& action)
{
    if (!m_pSession->IsFocusedSession())
        return false;
    // On return, the times for dialling and closing start from the beginning, but the hot line
    // stays cancelled.
    if (action.wParam) {
        SetAutoDialAndQuitTimer();
    } else {
        CancelAutoDial();
        CancelAutoQuit();
        CancelHotLine();
    }
    return false;
}

bool CDialRoutine::OnAccountChange(const DataUI2Logic& action)
{
    ChangeAccount(static_cast<int>(action.wParam));
    return true;
}

// Retrieves a call that was parked at this line's own number.
bool CDialRoutine::OnRetrievePark(const DataUI2Logic&)
{
    // Without an account there is nothing to retrieve from, and the screen just closes.
    if (const CAccount* account = GetBindAccount())
        callPark_RetrieveCallPark(account->GetRegisterName(), account->GetAccountId());
    m_pSession->Close();
    return true;
}

bool CDialRoutine::OnVoiceMail(const DataUI2Logic&)
{
    // Taken before Close, so that the voice mail call does not depend on a session that has ended.
    const int accountId = m_pCallInfo->GetAccountID();
    m_pSession->Close();
    SettingUI_VoiceMailCallOut(accountId);
    return true;
}
