// Dial screens, and calls placed by programmable keys.
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyBLF.h"
#include "DsskeyBindManager.h"
#include "Routines/ConnectingRoutine.h"
#include "Routines/PredialRoutine.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "Sessions/MulticastPage.h"
#include "TalklogicManager.h"
#include "UIManager.h"
#include "parking.h"
#include "screenscript.h"
#include "sharedline.h"
#include "trace.h"

// Opens the dial screen, even without a working line: the user may need an emergency number. False without a network.
bool CTalklogicManager::StartDialing(CSingleSession* session, ROUTINE_STATE state, const RoutineData& data,
                                     bool needsNetwork)
{
    // The session gets the focus in both cases, so that a missing network is shown to the user.
    const bool starts = !needsNetwork || IsNetworkAvailable();
    if (starts)
        session->EnterRoutine(state, data);
    else
        session->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_NETWORK});
    Sessions().SetFocusSession(session);
    return starts;
}

// Unlike the other dial screens, this one needs a line and gives up without one. True means that a
// session was opened, even if it shows only that the network is missing.
bool CTalklogicManager::EnterDialUI(int accountId)
{
    CAccount* const account = GetUsableAccount(accountId);
    if (!account || Sessions().IsSessionExist<CConnectingRoutine>(nullptr, true))
        return false;
    // The old dial screen is closed first, so two are never open side by side and its session is
    // free for the new one.
    Sessions().ExitSession<CDialRoutine>();
    CSingleSession* session = OpenSession(account);
    if (!session)
        return false;
    // GetUsableAccount may return a substitute. The line counts as chosen only if it is the one
    // asked for and works; ReplaceFailedLine then keeps the call on it.
    session->GetCallInfo()->m_bLineChosen = account->GetAccountId() == accountId && account->IsAccountUsable();
    StartDialing(session, ROUTINE_DIALING, nullptr);
    return true;
}

// True only for a new session. If a dial screen already has the focus, it takes over the number
// and the result is false, although the number has been used.
bool CTalklogicManager::EnterDialUI(const std::string& number, int accountId, TALK_CALLOUT_TYPE type)
{
    // While a call is being placed, no second dial screen may open.
    if (Sessions().IsSessionExist<CConnectingRoutine>(nullptr, true))
        return false;
    if (GetDialRoutineFromCurrentSession()) {
        ExitOtherModule();
        SetNumberToCurrentSession(number);
        return false;
    }
    CSingleSession* session = OpenSession(GetUsableAccount(accountId));
    if (!session)
        return false;
    session->GetCallInfo()->m_eCallOutType = type;
    StartDialing(session, ROUTINE_DIALING, number);
    return true;
}

bool CTalklogicManager::EnterDialUI(CDssKeyBindSession* key, const std::string& number)
{
    if (!key)
        return false;
    Sessions().ExitSession<CDialRoutine>();
    const bool isLine = key->GetDsskeyType() == DSSKEY_LINE;    // a line key keeps its line even if it is down
    CAccount* const own = CAccountManager::GetInstance()->GetAccountByAccountId(key->GetRealAccount());
    CSingleSession* session = OpenSession(own && isLine ? own : GetUsableAccount(key->GetRealAccount()));
    if (!session)
        return false;
    // Set for a line key even if its line is down, so that the call is not moved to another line
    // later.
    session->GetCallInfo()->m_bLineChosen = isLine;
    // The key is bound before the routine starts. ProcessAfterBind comes last, when the session
    // has its routine and the focus.
    Keys().AddBinder(session, key, isLine);
    StartDialing(session, ROUTINE_DIALING, number);
    Keys().ProcessAfterBind(session);
    return true;
}

// An open dial screen, perhaps for a transfer, gets the digit. While a call is being placed, the digit is dropped.
bool CTalklogicManager::EnterPredialUI(int key, int accountId)
{
    if (GetDialRoutineFromCurrentSession() || Sessions().IsSessionExist<CConnectingRoutine>(nullptr, true))
        return EnterDialUI(GetDigitKeyString(key), accountId, CALLOUT_NORMAL);
    CSingleSession* session = OpenSession(GetUsableAccount(accountId));
    // A digit that can begin a code is accepted without a network; other digits end in the "no
    // network" screen and return false.
    return session &&
           StartDialing(session, ROUTINE_PREDIAL, key, !CPredialRoutine::IsCodePrefix(GetDigitKeyString(key)));
}

// With a number, the parked call is fetched at once and no session is opened here. Without one, a
// screen asks for it.
bool CTalklogicManager::EnterRetrieveParkUI(const ETL_StringHelper::chReferenceStringT<char>& number, int accountId)
{
    if (!number.IsEmpty()) {
        // Account -1 is replaced by a usable line if there is one; a given account is passed on
        // unchanged.
        const CAccount* any = accountId == -1 ? GetUsableAccount(-1) : nullptr; // the request needs a line
        callPark_RetrieveCallPark(std::string(number), any ? any->GetAccountId() : accountId);
        return true;
    }
    CSingleSession* session = OpenSession(GetUsableAccount(accountId));
    return session && StartDialing(session, ROUTINE_RETRIEVE_PARK, nullptr);
}

// False if the key picks up a call of the monitored party: that call is bound to the key later, once it is there.
static bool IsBoundToItsCall(const CDssKeyBindSession& key)
{
    // Keys that monitor nobody, and intercom keys, are bound to the call they place.
    const auto* party = dynamic_cast<const CDssKeyBLFBase*>(&key);
    if (!party || key.GetDsskeyType() == DSSKEY_INTERCOM)
        return true;
    const int status = party->GetRemoteStatus();
    return status != CN_BLF_STATUS_RINGING && status != CN_BLF_STATUS_TALKING && !key.PicksUp();
}

// `number` takes precedence over the key's own. With `skipCheck`, the focused session is not asked
// and the session limit is not tested here; OpenSession can still fail.
bool CTalklogicManager::CallOutByDsskey(CDssKeyBindSession* key, bool skipCheck, const std::string& number)
{
    if (!key)
        return false;
    const DialTarget party{number.empty() ? key->GetCallOutNumber() : number, "", key->GetRealAccount()};
    if (party.strNumber.empty())
        return false;
    CAccount* const account = LineFor(party);
    const std::string target = NumberToCall(account, party);
    bool taken = false;
    CSingleSession* session = skipCheck ? OpenSession(account) : OpenCall(target, account, taken);
    if (!session)
        return taken;
    const CallOut_Param param = key->GetCallOutParam();
    const bool own = IsBoundToItsCall(*key);
    // Binding comes before PlaceCall, because RebindLineKey may have to move the binding while the
    // call is being set up.
    if (own)
        Keys().AddBinder(session, key, false);
    const std::string name = own ? "" : key->GetLabel();        // shown until the server reports the caller
    // With the label "Reception", a pick-up shows "Pickup: Reception". An empty label or a bound
    // key gives no name at all.
    PlaceCall(session, target, key->PicksUp() && !name.empty() ? "Pickup: " + name : name, &param);
    return true;
}

bool CTalklogicManager::DialByDsskey(CDssKeyBindSession* key, bool skipCheck)
{
    if (!key)
        return false;
    // A key without a number opens the dial screen instead, and this counts as handled whether or
    // not a screen could open.
    if (!key->GetCallOutNumber().empty())
        return CallOutByDsskey(key, skipCheck, "");
    EnterDialUI(key, "");
    return true;
}

bool CTalklogicManager::CallOutBySCALine(int accountId, int index)
{
    CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    if (!account) {
        app_log(MODULE_TALK, 4, "[TALK] No shared line %d\n", accountId);
        return false;
    }
    const std::string number = account->GetUserName();          // a shared line is picked up by calling it
    bool taken = false;
    CSingleSession* session = OpenCall(number, account, taken);
    if (!session)
        return taken;
    CCallInfo* info = session->GetCallInfo();
    // The index has to be set before PlaceCall, since AddParameters reads it while the address is
    // built.
    info->m_iBLAIndex = index;
    info->m_eCallOutType = CALLOUT_PICKUP;
    PlaceCall(session, number, "", nullptr);
    std::string name, address, host;
    // Done after PlaceCall, because placing the call fills the remote info with the line's own
    // number. The party on the shared line then replaces it, also in the original info.
    if (bsSCA_GetLineIndexCallInfo(accountId, index, name, address)) {
        info->m_tRemoteInfo.m_strDisplayName = name;
        GetSipInfoFromURI(address, info->m_tRemoteInfo.m_strNumber, host);
        info->m_tOriginalRemoteInfo = info->m_tRemoteInfo;
    }
    return true;
}

// Sorts key presses by type. A key that cannot be bound to a session is refused.
bool CTalklogicManager::StartByDsskey(CDssKey* key, bool skipCheck)
{
    auto* callKey = dynamic_cast<CDssKeyBindSession*>(key);
    if (!callKey)
        return false;
    switch (key->GetDsskeyType()) {
        case DSSKEY_LINE:
            return EnterDialUI(callKey, "");
        case DSSKEY_PAGING:
            return Paging().CallPageOut(key->GetLabel(), callKey->GetCallOutNumber(), callKey);
        case DSSKEY_PICKUP:
            return DialByDsskey(callKey, skipCheck);
        default:
            // Answering is tried first: if the monitored party is ringing here, calling it back
            // would be the wrong reaction. Only when there is nothing to answer is the key's
            // number called.
            return AnswerMonitoredParty(key) || CallOutByDsskey(callKey, skipCheck, "");
    }
}

// Answers the call if the party that the key monitors is calling this phone.
bool CTalklogicManager::AnswerMonitoredParty(CDssKey* key) const
{
    // An intercom key gives null here, so no call matches and the function returns false.
    auto* const party = key->GetDsskeyType() == DSSKEY_INTERCOM ? nullptr : dynamic_cast<CDssKeyBLFBase*>(key);
    auto* const caller = routineOf<CRingingRoutine>(Sessions().FindCall([=](CSingleSession* call) {
        const auto* ringing = routineOf<CRingingRoutine>(call);
        return party && ringing && ringing->IsFrom(*party);
    }));
    return caller && caller->AnswerFor(*party);
}

CDialRoutine* CTalklogicManager::GetDialRoutineFromCurrentSession() const
{
    return routineOf<CDialRoutine>(Sessions().GetFocusedSession());
}

// False if the session in focus has no dial screen; the number is then not used.
bool CTalklogicManager::SetNumberToCurrentSession(const std::string& number)
{
    CDialRoutine* dialing = GetDialRoutineFromCurrentSession();
    if (dialing)
        dialing->SetDialedNumber(number);
    return dialing != nullptr;
}

void CTalklogicManager::ExitOtherModule()
{
    // A dial screen with a hidden number is told to wait before the other screens are closed.
    if (CDialRoutine* const dialing = GetDialRoutineFromCurrentSession(); dialing && dialing->IsNumberHidden())
        dialing->WaitForUser();
    xmlbrowser_HideXmlBrowser(true);
    UIManager_ReturnToIdle(false);
}
