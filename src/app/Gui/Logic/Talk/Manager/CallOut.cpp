// Outgoing calls. The session in focus may use the number itself, for example for a transfer; else a new session places
// the call.
#include <utility>
#include "AccountManager.h"
#include "ActionUR.h"
#include "Bluetooth.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DeviceLib.h"
#include "DialRuleController.h"
#include "DsskeyBindManager.h"
#include "Features.h"
#include "KeyGuard.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "callcore.h"
#include "configParser.h"
#include "messageData.h"
#include "screenscript.h"
#include "trace.h"

// A null `param` is judged with default options, so callers without options get the same test as
// the others.
static bool IsEmergencyCall(const std::string& number, const CallOut_Param* param)
{
    return talkLogic_IsEmergencyCall(number, param ? *param : CallOut_Param());
}

// The steps run from the strongest claim on the number to the weakest: emergency call, hidden
// password, session in focus, new call. True means that the number has been dealt with, not that a
// call has begun: a dial screen may have opened, or another session may have used it.
bool CTalklogicManager::EnterCallOut(const DialTarget& party, bool confOnTalk, const CallOut_Param* param)
{
    if (party.strNumber.empty())
        return false;
    // This test comes before the password, transfer and line steps, so none of them can delay an
    // emergency call.
    if (IsEmergencyCall(party.strNumber, param)) {
        PlaceEmergencyCall(party).m_bConfOnTalk = confOnTalk;
        return true;
    }
    const std::string known = VisiblePrefix(party.strNumber);   // the user has to type the password again
    if (!known.empty()) {
        EnterDialUI(known, party.account, CALLOUT_NORMAL);
        return true;
    }
    // The session gets the party as it was given, before a line is chosen or the dial plan is
    // applied.
    if (DialByCurrentSession(party)) {
        ExitOtherModule();
        return true;
    }
    // The line has to be known first, because the number to call is worked out for that line.
    CAccount* const account = LineFor(party);
    const std::string number = NumberToCall(account, party);
    bool taken = false;
    CSingleSession* session = OpenCall(number, account, taken);
    // Without a session, `taken` separates a number that the focused session has dealt with (true)
    // from a call that could not be opened (false).
    if (!session)
        return taken;
    session->GetCallInfo()->m_bConfOnTalk = confOnTalk;
    PlaceCall(session, number, party.strName, param);
    return true;
}

bool CTalklogicManager::Redial()
{
    const DialTarget last = LastDialled();
    if (last.strNumber.empty()) {
        ShowInfo(-1);
        return false;
    }
    return EnterCallOut(last, false, nullptr);
}

// Opens a session for the call and holds all others. Returns null and holds nothing if there are too many calls, or if
// the session in focus allows no other call. `taken`: that session has used the number, or told the user why not.
CSingleSession* CTalklogicManager::OpenCall(const std::string& number, CAccount* account, bool& taken)
{
    CBaseSession* focused = Sessions().GetFocusedSession();
    // At the session limit, the attempt goes on only if a session that is no talk session has the
    // focus, since that one may still deal with the number itself.
    if (Sessions().IsMaxSessionNum() && (!focused || focused->IsTalkSession()))
        return nullptr;
    if (ProcessBeforeCallOut(number, account))
        return OpenSession(account);
    taken = !routineOf<CRingingRoutine>(Sessions().GetFocusedSession());        // a ringing call has not used it
    if (taken)
        ExitOtherModule();
    return nullptr;
}

// Gives the new session its line and holds the others, but does not move the focus: that is left
// to the caller, as in PlaceCall and StartDialing.
CSingleSession* CTalklogicManager::OpenSession(CAccount* account, bool isEmergency)
{
    CSingleSession* session = Sessions().NewSession(nullptr, isEmergency);
    // Leaving before HoldAllSession means that running calls are not put on hold for a call that
    // gets no session.
    if (!session)
        return nullptr;
    session->GetCallInfo()->m_pSipAccount = account;
    Sessions().HoldAllSession(session);
    xmlbrowser_HideXmlBrowser(true);            // server pages requested earlier must not cover the call
    return session;
}

CSingleSession* CTalklogicManager::OpenSessionOrTell(CAccount* account)
{
    CSingleSession* const session = OpenSession(account);
    if (!session)
        ShowInfo(-1);
    return session;
}

// `session` must not be null. It gets the focus even if ProcessCallOut has put it into
// ROUTINE_FINISHED, so the user sees why the call ended.
void CTalklogicManager::PlaceCall(CSingleSession* session, const std::string& number, const std::string& name,
                                  const CallOut_Param* param)
{
    if (param)
        session->GetCallInfo()->m_strPreDTMF = param->m_strExtra;
    ProcessCallOut(session, number, name, param, true);
    Sessions().SetFocusSession(session);
    ExitOtherModule();
}

// True means that a new session may be opened for the number, which is also the answer when no
// session has the focus. An empty number is refused.
bool CTalklogicManager::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    if (number.empty())
        return false;
    CBaseSession* focused = Sessions().GetFocusedSession();
    return !focused || focused->ProcessBeforeCallOut(number, account);
}

bool CTalklogicManager::DialByCurrentSession(const DialTarget& party)
{
    CBaseSession* focused = Sessions().GetFocusedSession();
    return focused && focused->DialByCurrentSession(party);
}

// Leaves the session in the routine that fits the outcome: connecting, waiting for the shared
// line, or finished with a reason. With `seizeLine` false, the BLA step is skipped and the call
// goes straight to CallOut.
void CTalklogicManager::ProcessCallOut(CSingleSession* session, const std::string& number, const std::string& name,
                                       const CallOut_Param* param, bool seizeLine)
{
    if (IsEmergencyCall(number, param))
        return PlaceEmergencyCall(session, {number, name});
    CCallInfo* const info = session->GetCallInfo();
    // The network is checked before StopAutoRedial, so a call that cannot start does not end
    // automatic redialling.
    if (!IsNetworkAvailable()) {
        session->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_NETWORK});
        return;
    }
    StopAutoRedial();
    // Nothing is sent to the far end yet. Number, name and options travel in `wanted`, so that the
    // BLA routine has what it needs for the call.
    if (seizeLine && info->m_bCheckBLA && info->GetBLAType() == BLA_APPEARANCES) {
        const BLAConnect_Param wanted{number, name, param ? *param : CallOut_Param()};
        session->EnterRoutine(ROUTINE_BLA_CONNECT, wanted);
        return;
    }
    CallEnd failure;
    if (!CallOut(info, number, name, failure, param)) {
        session->EnterRoutine(ROUTINE_FINISHED, failure);
        return;
    }
    // The connecting routine is entered only after CallOut has succeeded, that is, once the
    // invitation has been accepted for sending.
    session->EnterRoutine(ROUTINE_CONNECTING);
}

// Appends the parameters for the SIP client to the address. Returns the flags of SIP_REQ_INVITE.
static int AddParameters(std::string& address, const CCallInfo& info, const CallOut_Param& param)
{
    constexpr int kIntercom = 0x4, kAppearance = 0x10, kBLF = 0x20, kLocalNumber = 0x80;
    int flags = param.m_bIntercom ? kIntercom : 0;
    // An index of 0 or less adds nothing. With appearance 2 and BLF index 3, the address gains
    // ";appearance-index=2;BLF-Index=3" and the flags are 0x10 | 0x20 = 0x30.
    if (info.GetBLAType() == BLA_APPEARANCES && info.m_bCheckBLA && info.m_iBLAIndex > 0) {
        address += ";appearance-index=" + std::to_string(info.m_iBLAIndex);
        flags |= kAppearance;
    }
    // Here -1 stands for "none", so index 0 is a real one and is sent.
    if (param.m_iBLFIndex != -1) {
        address += ";BLF-Index=" + std::to_string(param.m_iBLFIndex);
        flags |= kBLF;
    }
    if (!param.m_strLocalNumber.empty()) {
        address += ";local_number=" + param.m_strLocalNumber;
        flags |= kLocalNumber;
    }
    // The code is the one parameter that travels in the address without a flag of its own.
    if (!param.m_strCode.empty())
        address += ";code=" + param.m_strCode;
    return flags;
}

// Moves the call to another line if its own line has failed since the call began. Returns the number as dialled there.
std::string CTalklogicManager::ReplaceFailedLine(CCallInfo& info, const std::string& number, bool dialPlan) const
{
    const CAccount* const line = info.m_pSipAccount;
    // A line that was chosen on purpose is kept even if it is down, and so is a call that has no
    // line at all.
    if (!line || line->IsAccountUsable() || info.m_bLineChosen)
        return number;
    // The failed line's id goes along as the wish, and the new line is stored in `info` before the
    // number is worked out for it.
    const DialTarget party{number, "", line->GetAccountId()};
    info.m_pSipAccount = LineFor(party);        // the same line when none works
    return dialPlan ? NumberToCall(info.m_pSipAccount, party) : NumberOn(info.m_pSipAccount, party);
}

// Settles line and address first, then tests the resulting number against emergency numbers, block
// rules and the key lock, and only then invites. The order matters, because the dial plan can
// change what is really called. A null `info` returns false and leaves `failure` untouched.
bool CTalklogicManager::CallOut(CCallInfo* info, const std::string& number, const std::string& name, CallEnd& failure,
                                const CallOut_Param* param)
{
    if (!info)
        return false;
    if (IsEmergencyCall(number, param))
        return InviteEmergency(*info, number, name, failure);
    // FindEmergencyCall compares this field, so a number left from an earlier attempt must not
    // stay on an ordinary call.
    info->m_emergencyNumber.clear();
    const CallOut_Param options = param ? *param : CallOut_Param();
    // InviteEmergencyOn may have put the direct IP account in the line's place. The exchange
    // restores the real line and clears the note, so it is used only once.
    if (info->m_pChosenAccount)                 // the chosen line could not call the last time
        info->m_pSipAccount = std::exchange(info->m_pChosenAccount, nullptr);
    // Kept from before any replacement: the key binding and the block rules below still need the
    // line that was first meant.
    CAccount* const chosen = info->m_pSipAccount;
    // If IsActivation is false for the chosen line, the number passed in is not dialled:
    // GetAuthCallNumber takes its place.
    const bool authorised = chosen && !chosen->IsActivation();
    std::string address =
        ReplaceFailedLine(*info, authorised ? chosen->GetAuthCallNumber() : number, options.m_bDialPlan);
    info->m_tStartTime = netGetLocalTime();
    // ReplaceFailedLine has already run, so this tests the line that will carry the call. The
    // remote info and m_strDialled are read only after this step.
    if (!IsAccountEnableToCallout(info->m_pSipAccount) ||
        !FormatAccountAndNumber(info, address, name, options.m_bDialPlan)) {
        app_log(MODULE_TALK, 4, "[TALK] No line for the call\n");
        info->m_tRemoteInfo.m_strNumber = number;
        info->m_tRemoteInfo.m_strDisplayName = name.empty() ? number : name;
        // Has to follow the two assignments above, since they store the number as it was typed.
        info->HidePassword();
        failure = {CALL_END_NO_ACCOUNT};
        return false;
    }
    RebindLineKey(*info, chosen);
    std::string called, host;
    GetSipInfoFromURI(info->m_tRemoteInfo.m_strNumber, called, host);
    // Stands before the block rules and the key lock, so neither can stop a number that became an
    // emergency number on the way.
    if (IsEmergencyCall(called, param))         // the dial plan has turned it into an emergency number
        return InviteEmergency(*info, called, name, failure);
    info->m_options = options;
    info->HidePassword();
    const auto isForbidden = [&](const CAccount* line) {        // as typed, or as rewritten by the dial plan
        const int id = line ? line->GetAccountId() : -1;
        return DialRules().IsBlockOutNumber(called, id) || DialRules().IsBlockOutNumber(info->m_strDialled, id);
    };
    const CAccount* const own = CAccountManager::GetInstance()->GetAccountByServerName(host.c_str());
    // A ban on one of three lines is enough: the line first meant, the line in use, or the own
    // line whose server appears in the number. Moving to another line therefore does not lift a
    // ban.
    if (isForbidden(chosen) || isForbidden(info->m_pSipAccount) || (own && isForbidden(own))) {
        app_log(MODULE_TALK, 6, "[TALK] The dial plan forbids the number\n");
        failure = {CALL_END_FORBIDDEN};
        return false;
    }
    if (!keyGuard_MayCall(called)) {
        failure = {CALL_END_LOCKED};
        return false;
    }
    // CALLOUT_KEEP preserves a type that was set when the session was opened, as EnterDialUI and
    // CallOutBySCALine do.
    if (options.m_eCallOutType != CALLOUT_KEEP)
        info->m_eCallOutType = options.m_eCallOutType;
    // The parameters are added only now. The checks above work on the remote info and
    // m_strDialled, not on `address`.
    const int flags = AddParameters(address, *info, options);
    const SipUserInfo& remote = info->m_tRemoteInfo;
    CallCompletion_Subscibe(info->GetAccountID(), info->m_iCallID, remote.m_strDisplayName, remote.m_strNumber,
                            remote.m_strServer);
    return Invite(*info, address, flags, failure);
}

// Moves the key binding along when the call has changed lines. The old binding is removed before
// the new one is added, and nothing happens if the line is the same or the call has no session.
void CTalklogicManager::RebindLineKey(const CCallInfo& info, const CAccount* former)
{
    if (info.m_pSipAccount == former || !info.m_pSession)
        return;
    Keys().DeleteBindBySession(info.m_pSession);
    Keys().AddBinder(info.m_pSession, info.m_pSipAccount);
}

// The line in `info` must be set. The action URL and Bluetooth are told only after CallInvite has
// succeeded; on failure an emergency call goes on to its next line.
bool CTalklogicManager::Invite(CCallInfo& info, const std::string& address, int flags, CallEnd& failure)
{
    const CAccount& account = *info.m_pSipAccount;
    app_log(MODULE_TALK, 6, "[TALK] Call %d to %s on line %d\n", info.m_iCallID, info.m_tRemoteInfo.m_strNumber.c_str(),
            account.GetAccountId());
    if (!account.CallInvite(info.m_iCallID, account.GetDefaultCallMode(), flags, address)) {
        failure = {CALL_END_FAILED, "The line does not answer"};
        return false;
    }
    info.SendActionURL(AU_CALL_OUT, nullptr);
    Bluetooth_Callout(address.c_str());
    return true;
}

// Requests of other programs

// Splits "200&local_number=300" into its two numbers.
static bool SplitAt(const std::string& mark, std::string& text, std::string& rest)
{
    const size_t at = text.find(mark);
    // A mark at the very start counts as not found, since no number would be left before it. In
    // both cases `text` and `rest` stay as they were.
    if (at == std::string::npos || at == 0)
        return false;
    rest = text.substr(at + mark.size());
    text.resize(at);
    return true;
}

int CTalklogicManager::ProcessMakeCallMessage(msgObject& msg)
{
    constexpr int kWithName = 100, kWithName2 = 1100, kOnlyFillIn = 10000;      // added to the account id
    msg.ReplyMessage(1);                        // the sender waits, and the call's set-up may take a while
    ExitOtherModule();
    std::string number = textOf(msg), lineNumber;
    CallOut_Param param;
    // Only a text with the mark becomes an intercom call. Without it the whole text is dialled as
    // an ordinary number.
    if (msg.lParam == 2)
        param.m_bIntercom = SplitAt("&local_number=", number, param.m_strLocalNumber);
    else if (msg.lParam == 0)
        SplitAt("&specify_number=", number, lineNumber);

    int accountId = static_cast<int>(msg.wParam);
    // The limits are one lower than the constants because the account id may be -1, for no
    // particular line: 99 means 100 + -1.
    if (accountId >= kOnlyFillIn - 1) {
        app_log(MODULE_TALK, 4, "[TALK] A number cannot be filled in without a call\n");
        return 1;
    }
    // The larger constant is tested first. A value of 1102 gives 1100 and account 2; tested the
    // other way round, it would be read as 100 and account 1002.
    const int added = accountId >= kWithName2 - 1 ? kWithName2 : accountId >= kWithName - 1 ? kWithName : 0;
    accountId -= added;

    std::string user, server;
    GetSipInfoFromURI(number, user, server);
    // A number that names its server is complete, so the dial plan is applied only to one without
    // a server.
    param.m_bDialPlan = server.empty();
    DialTarget party{server.empty() ? user : user + "@" + server, "", accountId};
    // The line named in the text counts only if the message gives no account. `party` is already
    // built at this point, because `user` and `server` are reused for the line.
    if (accountId == -1 && !lineNumber.empty()) {
        GetSipInfoFromURI(lineNumber, user, server);            // without "@", the line is on the number's server
        party = PartyOfCall(party.strNumber, "", user, server);
    }
    // Set last, since PartyOfCall above replaces the whole party, including its name.
    if (added)
        party.strName = configParser_GetConfigString("DisplayNameValue");
    EnterCallOut(party, false, &param);
    return 1;
}
