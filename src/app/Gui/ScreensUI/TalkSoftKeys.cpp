/*
 * Works out which soft keys a session offers, in which places, and how the press guard is to
 * regard each press. TalkKeysOf() walks through the table kKeys, keeps the rows of the session's
 * dialog whose condition holds, adds transfer targets on a dial screen, applies the layout and has
 * AssignPlaces() settle the order. The conditions keep no state: they read the snapshot, the
 * settings and the contacts, and test for the record they need before they use it. The keys for a
 * conference party are built directly, without table or layout.
 */
#include "TalkSoftKeys.h"
#include <algorithm>
#include <map>
#include "CallInfo.h"
#include "FindRow.h"
#include "SoftKeyLayout.h"
#include "TalkFace.h"
#include "TalkScreenData.h"
#include "callcore.h"
#include "configParser.h"
#include "contacts.h"
#include "etlBase.h"

// ---- When a key is shown

template <DIAL_TYPE... types> static bool Dials(const DataLogic2UI& data)
{
    // The fold expression is true if the dial type is one of those listed. A session without a
    // DataDial gives false, so the test can be asked on other screens too.
    const auto* dial = data.pData.As<DataDial>();
    return dial && ((dial->eDialType == types) || ...);
}
constexpr auto DialsACall = Dials<DIAL_TYPE_NORMAL, DIAL_TYPE_PREDIAL>;
constexpr auto MaySend = Dials<DIAL_TYPE_NORMAL, DIAL_TYPE_PREDIAL, DIAL_TYPE_CONFERENCE>;

// Finds the class that a flag belongs to, so that a table row can name the flag alone:
// Is<&DataRing::m_bRecall> looks for a DataRing. The specialisation fits pointers to bool members;
// anything else does not compile.
template <auto flag> struct OwnerOf;
template <class Owner, bool Owner::*flag> struct OwnerOf<flag> { using Record = Owner; };

template <auto flag> static bool Is(const DataLogic2UI& data)
{
    const auto* record = data.pData.As<typename OwnerOf<flag>::Record>();
    return record && record->*flag;
}
// Also true if the session holds another kind of record, which has no such flag.
template <auto flag> static bool IsNot(const DataLogic2UI& data) { return !Is<flag>(data); }

static bool HasIncomingCall(const DataLogic2UI& data) { return data.caller != -1; }

// True if a call rings and no number has been typed yet. The call that is being forwarded does not count.
static bool HasIncomingCallBeforeInput(const DataLogic2UI& data)
{
    // Decides which of the two early keys leads on a dial screen. With an empty number the first
    // Answer row applies; after the first digit it drops out, Send moves to the front, and the
    // later Answer row takes over.
    const auto* dial = data.pData.As<DataDial>();
    return dial && dial->eDialType != DIAL_TYPE_FORWARD && dial->strNumber.empty() && HasIncomingCall(data);
}

bool IsOnHold(const DataLogic2UI& data)
{
    // A conference is judged by its first call. Without a call, as on a dial screen, the result is
    // false, so IsNotOnHold() is true there.
    const CCallInfo* call = nullptr;
    if (const auto* talk = data.pData.As<DataTalking2UI>())
        call = talk->m_pCallInfo;
    else if (const auto* conference = data.pData.As<DataLocalConf>(); conference && !conference->m_callInfo.empty())
        call = conference->m_callInfo.front();
    return call && call->m_bLocalHold;
}
static bool IsNotOnHold(const DataLogic2UI& data) { return !IsOnHold(data); }

static bool CanBeResumed(const DataLogic2UI& data)
{
    // A call held during its transfer gets no green Resume. The next Resume row asks for
    // IsOnHold() alone and offers the key as Take Back.
    const auto* talk = data.pData.As<DataTalking2UI>();
    return IsOnHold(data) && !(talk && IsTransferring(*talk));
}

static bool IsCall(const DataLogic2UI& data)           // not a paging announcement
{
    const auto* talk = data.pData.As<DataTalking2UI>();
    return talk && talk->m_pCallInfo && talk->m_pCallInfo->m_eCallType != CALL_TYPE_PAGE;
}

static bool OpensDoor(const DataLogic2UI& data)
{
    const auto* talk = data.pData.As<DataTalking2UI>();
    return talk && talk->m_pCallInfo && talk->m_pCallInfo->m_opensDoor;
}

static bool CompletesConference(const DataLogic2UI& data)   // the party to be added has answered
{
    return Is<&DataTalking2UI::m_bAllowConf>(data) && Is<&DataTalking2UI::m_bPreConf>(data);
}

bool CompletesTransfer(const DataLogic2UI& data)
{
    // Two screens can complete a transfer: the connecting one with its flag m_bTransfer, and the
    // talking one in state TRAN_SETUP. PressActionOf() asks this as well, so the key and its press
    // action agree.
    const auto* talk = data.pData.As<DataTalking2UI>();
    return Is<&DataConnect::m_bTransfer>(data) || (talk && talk->m_bAllowTran && talk->m_eTranStatus == TRAN_SETUP);
}

static bool HasAlert(const DataLogic2UI& data)
{
    // An alert brings the OK key to the front and, through CanSwapTwoCalls(), withdraws the early
    // rows for Conference and Swap.
    return Is<&DataTalking2UI::m_bTranFailed>(data) || Is<&DataTalking2UI::m_bParkFailed>(data);
}

// With two calls the next step is to join or to swap them, except during an attended transfer.
static bool CanSwapTwoCalls(const DataLogic2UI& data)
{
    // The rows with this strict test stand early in the table and bring their keys forward. When
    // it fails, later rows that ask for m_bAllowSwap or m_bAllowConf alone can still offer the
    // same keys further back.
    const auto* talk = data.pData.As<DataTalking2UI>();
    return talk && talk->m_bAllowSwap && talk->m_eTranStatus == TRAN_NONE && !HasAlert(data);
}
static bool CanJoinTwoCalls(const DataLogic2UI& data)
{
    return Is<&DataTalking2UI::m_bAllowConf>(data) && CanSwapTwoCalls(data);
}

// Features that need the server's support are only offered if the settings enable them.
static bool IsOffered(const char* setting) { return configParser_GetConfigInt(setting) == 1; }
static bool MayPark(const DataLogic2UI& data) { return IsCall(data) && IsOffered("CallParkSwitch"); }
static bool MayParkForGroup(const DataLogic2UI& data) { return IsCall(data) && IsOffered("GroupCallParkSwitch"); }
static bool MayPickUp(const DataLogic2UI& data) { return DialsACall(data) && IsOffered("DPickupSwitch"); }
static bool MayPickUpForGroup(const DataLogic2UI& data) { return DialsACall(data) && IsOffered("GPickupSwitch"); }

// Not offered if the user has chosen the soft keys himself.
static bool MaySave(const DataLogic2UI& data)
{
    if (IsOffered("CustomSoftkeySwitch"))
        return false;
    const auto* talk = data.pData.As<DataTalking2UI>();
    // talk is read only after IsCall() has shown that it and its m_pCallInfo are not null. The
    // contacts are searched last, and only for a known number that is not on hold.
    const std::string number = IsCall(data) ? talk->m_pCallInfo->m_tRemoteInfo.m_strNumber : "";
    return !number.empty() && !IsOnHold(data) && Directory_GetContactNameByNumber(number.c_str()).empty();
}

// ---- The keys of each dialog

struct KeyRow {
    const char* dialog;
    // Also identifies the key: TalkKeysOf() takes a type once, so the row labelled Take Back still
    // counts as Resume.
    const char* type;                           // see TalkKey
    // With TALK_ACTION_NONE the screen handles the key itself and sends nothing under this action.
    TALK_ACTION_TYPE action;
    SOFTKEY_TONE tone = SOFTKEY_PLAIN;
    bool (*isAvailable)(const DataLogic2UI&) = nullptr; // null: always
    KEY_PLACE place = PLACE_NEXT;
    const char* label = nullptr;                // null: same as the type
};

// In the order of their places. If a type has several rows, the first available one counts.
//
// Which keys users can choose and order on the web page is in the layouts in phonefiles/phone/factory/softkey.
static const KeyRow kKeys[] = {
    {"CDlgDialingUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCallBeforeInput},
    {"CDlgDialingUI", "Send", TALK_ACTION_SEND, SOFTKEY_GOOD, MaySend},
    {"CDlgDialingUI", "Forward", TALK_ACTION_SEND, SOFTKEY_GOOD, Dials<DIAL_TYPE_FORWARD>},
    {"CDlgDialingUI", "Pickup", TALK_ACTION_SEND, SOFTKEY_GOOD, Dials<DIAL_TYPE_DPICKUP>},
    {"CDlgDialingUI", "Park", TALK_ACTION_SEND, SOFTKEY_GOOD, Dials<DIAL_TYPE_PARK>},
    {"CDlgDialingUI", "Retrieve", TALK_ACTION_SEND, SOFTKEY_GOOD, Dials<DIAL_TYPE_RETRIEVE_PARK>},
    {"CDlgDialingUI", "Transfer", TALK_ACTION_TRAN, SOFTKEY_GOOD, Dials<DIAL_TYPE_TRANSFER>},
    {"CDlgDialingUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCall},
    {"CDlgDialingUI", "Call", TALK_ACTION_SEND, SOFTKEY_PLAIN, Dials<DIAL_TYPE_TRANSFER>},
    {"CDlgDialingUI", "Delete", TALK_ACTION_NONE},
    {"CDlgDialingUI", "Cancel", TALK_ACTION_CANCEL, SOFTKEY_PLAIN, nullptr, PLACE_THIRD},
    {"CDlgDialingUI", "Reject", TALK_ACTION_REJECT, SOFTKEY_PLAIN, HasIncomingCall},
    {"CDlgDialingUI", "Redial", TALK_ACTION_REDIAL, SOFTKEY_PLAIN, DialsACall},
    {"CDlgDialingUI", "Pickup", TALK_ACTION_DPICKUP, SOFTKEY_PLAIN, MayPickUp},
    {"CDlgDialingUI", "Group Pickup", TALK_ACTION_GPICKUP, SOFTKEY_PLAIN, MayPickUpForGroup},
    {"CDlgDialingUI", "Voice Mail", TALK_ACTION_VOICE_MAIL, SOFTKEY_PLAIN, DialsACall},

    {"CDlgConnectUI", "Transfer", TALK_ACTION_TRAN, SOFTKEY_PLAIN, CompletesTransfer, PLACE_RESERVED},
    {"CDlgConnectUI", "Cancel", TALK_ACTION_CANCEL, SOFTKEY_BAD, nullptr, PLACE_THIRD},
    {"CDlgConnectUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCall},
    {"CDlgConnectUI", "Reject", TALK_ACTION_REJECT, SOFTKEY_PLAIN, HasIncomingCall},

    {"CDlgRingingUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD},
    {"CDlgRingingUI", "Reject", TALK_ACTION_REJECT, SOFTKEY_BAD},
    {"CDlgRingingUI", "Silence", TALK_ACTION_IGNORE, SOFTKEY_PLAIN,
     [](const DataLogic2UI& data) { return IsNot<&DataRing::m_bRecall>(data) && IsNot<&DataRing::m_bSilence>(data); }},
    {"CDlgRingingUI", "Forward", TALK_ACTION_FORWARD, SOFTKEY_PLAIN, IsNot<&DataRing::m_bRecall>},
    {"CDlgRingingUI", "Call Info", TALK_ACTION_CALL_INFO, SOFTKEY_PLAIN, Is<&DataRing::m_bShowCallInfo>},

    {"CDlgTalkingUI", "OK", TALK_ACTION_EXIT_ALERT, SOFTKEY_PLAIN, HasAlert},
    {"CDlgTalkingUI", "Transfer", TALK_ACTION_TRAN, SOFTKEY_GOOD, CompletesTransfer},
    {"CDlgTalkingUI", "Conference", TALK_ACTION_CONF, SOFTKEY_GOOD, CompletesConference},
    {"CDlgTalkingUI", "Conference", TALK_ACTION_CONF, SOFTKEY_PLAIN, CanJoinTwoCalls},
    {"CDlgTalkingUI", "Swap", TALK_ACTION_SWAP, SOFTKEY_PLAIN, CanSwapTwoCalls},
    {"CDlgTalkingUI", "Resume", TALK_ACTION_UNHOLD, SOFTKEY_GOOD, CanBeResumed},
    {"CDlgTalkingUI", "Resume", TALK_ACTION_UNHOLD, SOFTKEY_PLAIN, IsOnHold, PLACE_NEVER_FIRST, "Take Back"},
    {"CDlgTalkingUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCall},
    {"CDlgTalkingUI", "Reject", TALK_ACTION_REJECT, SOFTKEY_BAD, HasIncomingCall},
    {"CDlgTalkingUI", "Hold", TALK_ACTION_HOLD, SOFTKEY_PLAIN, IsNotOnHold},
    {"CDlgTalkingUI", "Open Door", TALK_ACTION_OPEN_DOOR, SOFTKEY_GOOD, OpensDoor, PLACE_NEVER_FIRST},
    {"CDlgTalkingUI", "Transfer", TALK_ACTION_TRAN, SOFTKEY_PLAIN, Is<&DataTalking2UI::m_bAllowTran>},
    {"CDlgTalkingUI", "End Call", TALK_ACTION_CANCEL, SOFTKEY_BAD, nullptr, PLACE_THIRD},
    {"CDlgTalkingUI", "Conference", TALK_ACTION_CONF, SOFTKEY_PLAIN, Is<&DataTalking2UI::m_bAllowConf>},
    {"CDlgTalkingUI", "Swap", TALK_ACTION_SWAP, SOFTKEY_PLAIN, Is<&DataTalking2UI::m_bAllowSwap>},
    {"CDlgTalkingUI", "New Call", TALK_ACTION_NEWCALL, SOFTKEY_PLAIN, IsCall},
    {"CDlgTalkingUI", "Park", TALK_ACTION_PARK, SOFTKEY_PLAIN, MayPark},
    {"CDlgTalkingUI", "Gpark", TALK_ACTION_GROUP_PARK, SOFTKEY_PLAIN, MayParkForGroup, PLACE_NEXT, "Group Park"},
    {"CDlgTalkingUI", "Save", TALK_ACTION_NONE, SOFTKEY_PLAIN, MaySave, PLACE_NEXT, "Save Contact"},

    {"CDlgConferenceUI", "Resume", TALK_ACTION_UNHOLD, SOFTKEY_GOOD, IsOnHold},
    {"CDlgConferenceUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCall},
    {"CDlgConferenceUI", "Reject", TALK_ACTION_REJECT, SOFTKEY_BAD, HasIncomingCall},
    {"CDlgConferenceUI", "Hold", TALK_ACTION_HOLD, SOFTKEY_PLAIN, IsNotOnHold},
    {"CDlgConferenceUI", "Split", TALK_ACTION_SPLIT_CONF},
    {"CDlgConferenceUI", "End Call", TALK_ACTION_CANCEL, SOFTKEY_BAD, nullptr, PLACE_THIRD},
    {"CDlgConferenceUI", "Manage", TALK_ACTION_CONF_MANAGER},
    {"CDlgConferenceUI", "New Call", TALK_ACTION_NEWCALL},

    {"CDlgFinishedUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCall},
    {"CDlgFinishedUI", "Reject", TALK_ACTION_REJECT, SOFTKEY_BAD, HasIncomingCall},
    {"CDlgFinishedUI", "Cancel", TALK_ACTION_CANCEL, SOFTKEY_PLAIN, HasIncomingCall, PLACE_THIRD},
    {"CDlgFinishedUI", "Redial", TALK_ACTION_AUTO_REDIAL, SOFTKEY_GOOD, Is<&DataCallFinished::m_bAutoRedial>},
    {"CDlgFinishedUI", "New Call", TALK_ACTION_NEWCALL, SOFTKEY_PLAIN,
     [](const DataLogic2UI& data) {
         // While m_bAutoRedial is set, the green Redial key is offered and New Call is withheld.
         return Is<&DataCallFinished::m_bAllowNewCall>(data) && !Is<&DataCallFinished::m_bAutoRedial>(data);
     }},
    {"CDlgFinishedUI", "Cancel", TALK_ACTION_CANCEL},

    {"CDlgParkNotifyUI", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, HasIncomingCall},
    {"CDlgParkNotifyUI", "Retrieve", TALK_ACTION_RETRIEVE_PARK, SOFTKEY_GOOD},
    {"CDlgParkNotifyUI", "Cancel", TALK_ACTION_CANCEL},

    {"CDlgACDCallInfo", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD},
    {"CDlgACDCallInfo", "Reject", TALK_ACTION_REJECT, SOFTKEY_BAD},
    {"CDlgACDCallInfo", "Back", TALK_ACTION_CANCEL},
};

// Inserts the calls that can be transferred to, before the key that calls the entered number.
static void AddTransferTargets(std::vector<TalkKey>& keys, const DataDial& dial)
{
    // insert() invalidates the old position, so the loop goes on from the one it returns, just
    // behind the new key. That keeps the targets in list order: Transfer, Call, Delete with
    // targets A and B become Transfer, To A, To B, Call, Delete. Without a Call key they go to the
    // end. The type stays empty, and the call ID in wParam tells the targets apart.
    auto place = std::find_if(keys.begin(), keys.end(), [](const TalkKey& key) { return key.type == "Call"; });
    for (const CCallInfo* call : dial.listTranTarget)
        place = std::next(keys.insert(place, {"", "To " + call->m_tRemoteInfo.GetName(), TALK_ACTION_TRAN,
                                              SOFTKEY_GOOD, unsigned(call->m_iCallID)}));
}

// The call's state as the layout files name it
static std::string LayoutOf(const DataLogic2UI& data)
{
    static const struct { const char *id, *state; } kStates[] = {
        {"CDlgConnectUI", "Connecting.xml:Connecting"}, {"CDlgRingingUI", "Ringing.xml:Ringing"},
        {"CDlgTalkingUI", "Talking.xml:Talking"},       {"CDlgConferenceUI", "Conference.xml:Conference"},
        {"CDlgFinishedUI", "Finished.xml:Finished"},
    };
    static const struct { DIAL_TYPE id; const char* state; } kDialStates[] = {
        {DIAL_TYPE_FORWARD, "Forward"}, {DIAL_TYPE_TRANSFER, "Transfer"},       {DIAL_TYPE_DPICKUP, "Pickup"},
        {DIAL_TYPE_PARK, "Park"},       {DIAL_TYPE_RETRIEVE_PARK, "Retrieve"},
    };
    // The special cases come before the table of dialogs, which knows one state for each:
    // otherwise a held call would get the layout of Talking and a pending redial that of Finished.
    // A dial type without a row, such as DIAL_TYPE_NORMAL, gives "Dialing.xml:Dialing".
    if (const auto* dial = data.pData.As<DataDial>()) {
        const auto* row = FindRow(kDialStates, dial->eDialType);
        return std::string("Dialing.xml:") + (row ? row->state : "Dialing");
    }
    if (data.strDlgName == "CDlgTalkingUI" && IsOnHold(data))
        return "Talking.xml:Held";
    if (Is<&DataCallFinished::m_bAutoRedial>(data))
        return "Finished.xml:Redialing";
    // A dialog that is not listed, such as CDlgParkNotifyUI, gives an empty text.
    const auto* row = FindRow(kStates, data.strDlgName);
    return row ? row->state : "";
}

// Places the third key first, then the others around it. Up to three keys stay in the order that the user has chosen.
static std::vector<TalkKey> AssignPlaces(const std::vector<TalkKey>& keys)
{
    const bool isOwnOrder = keys.size() < 4 && IsOffered("CustomSoftkeySwitch");
    // The map sorts the keys by place, and lay() moves on from a taken place to the next free one.
    // For A, End Call, B and C, End Call gets place 2, A gets 0, B gets 1, and C finds 0 to 2
    // taken and gets 3. The result is A, B, End Call, C.
    std::map<size_t, TalkKey> places;
    const auto lay = [&](const TalkKey& key, size_t place) {
        while (!places.emplace(place, key).second)
            ++place;
    };
    const auto isThird = [&](const TalkKey& key) { return key.place == PLACE_THIRD && !isOwnOrder; };
    // These are laid first, or a plain key could already have taken place 2.
    for (const TalkKey& key : keys)
        if (isThird(key))
            lay(key, 2);
    // A key that must not come first starts its search at 1, so place 0 stays empty if no other
    // key takes it.
    for (const TalkKey& key : keys)
        if (!isThird(key))
            lay(key, key.place == PLACE_NEVER_FIRST ? 1 : 0);

    std::vector<TalkKey> arranged;
    // The places ascend, so resize() never cuts off a key. End Call alone, at place 2, gets two
    // blank keys before it, which ShowKeys() shows without an action.
    for (const auto& [place, key] : places) {
        arranged.resize(place);                 // places without a key
        arranged.push_back(key);
    }
    return arranged;
}

static bool HasKey(const std::vector<TalkKey>& keys, const std::string& type)
{
    return std::any_of(keys.begin(), keys.end(), [&](const TalkKey& key) { return key.type == type; });
}

static CPressAction ActionOn(int session, const std::string& does, CPressAction::Kind kind = CPressAction::ACTS)
{
    // The text names the deed and the session, such as "end 4", so the same key on another call
    // makes a different action.
    return {does + " " + std::to_string(session), kind, talkLogic_GetSince(session)};
}

CPressAction AnswerAction(int caller) { return ActionOn(caller, "answer"); }
CPressAction RejectAction(int caller) { return ActionOn(caller, "refuse", CPressAction::REJECTS_CALL); }

// A ringing call is rejected. A call that is being transferred is only released. That harms nobody, so it counts as a
// new call: otherwise the key would be ignored for 2 s, since the call with the transfer target has just ended.
CPressAction EndAction(int session, const DataLogic2UI& front)
{
    // The call to end need not be the one in front. In that case front says nothing about its
    // transfer, and it is ended like a plain call.
    const auto* talk = session == front.iSessionID ? front.pData.As<DataTalking2UI>() : nullptr;
    if (session == front.caller)
        return RejectAction(session);
    if (talk && IsTransferring(*talk))
        return {"let go " + std::to_string(session), CPressAction::ENDS_CALL, etlGetTickCount()};
    return ActionOn(session, "end", CPressAction::ENDS_CALL);
}

// Answering or rejecting a ringing call is the same action on its own screen and on another call's.
static CPressAction PressActionOf(const KeyRow& row, const DataLogic2UI& data)
{
    if (row.action == TALK_ACTION_ANSWER)
        return AnswerAction(data.caller);
    if (row.action == TALK_ACTION_REJECT)
        return RejectAction(data.caller);
    // A red cancel key ends a call. Other cancel keys, such as the one on a dial screen, must fall
    // through to the general test further down, so this one comes first.
    if (row.action == TALK_ACTION_CANCEL && row.tone == SOFTKEY_BAD)
        return EndAction(data.iSessionID, data);
    // Leaves an ended call or a dial screen. If a dial screen calls by itself, the key then ends that call, which
    // counts as the same action.
    if (row.action == TALK_ACTION_CANCEL)
        return ActionOn(data.iSessionID, MaySend(data) ? "end" : "leave", CPressAction::HARMLESS);
    // Starting and completing a transfer share one action type. The texts "Transfer 4" and "put
    // through to 4" keep them apart as two actions.
    const bool completesTransfer = row.action == TALK_ACTION_TRAN && CompletesTransfer(data);
    return ActionOn(data.iSessionID, completesTransfer ? "put through to" : row.type);
}

std::vector<TalkKey> TalkKeysOf(const DataLogic2UI& data)
{
    std::vector<TalkKey> keys;
    // The first available row of a type wins, and HasKey() passes over the later ones. In a held
    // call without a transfer, Resume comes from the green row, and the one labelled Take Back is
    // skipped.
    for (const KeyRow& row : kKeys) {
        if (data.strDlgName != row.dialog || HasKey(keys, row.type))
            continue;
        // An unavailable row with PLACE_RESERVED leaves a blank key, so the keys after it do not
        // shift when it becomes available. Transfer on the connecting screen works this way.
        if (!row.isAvailable || row.isAvailable(data))
            keys.push_back({row.type, row.label ? row.label : row.type, row.action, row.tone, 0, 0, row.place,
                            PressActionOf(row, data)});
        else if (row.place == PLACE_RESERVED)
            keys.emplace_back();
    }
    if (const auto* dial = data.pData.As<DataDial>())
        AddTransferTargets(keys, *dial);
    // The layout may change the list, so places are assigned after it. The transfer targets are
    // already included by then.
    ApplyLayout(keys, LayoutOf(data));
    return AssignPlaces(keys);
}

std::vector<TalkKey> TalkKeysOf(const TalkParty& party, int caller)
{
    const unsigned callId = unsigned(party.callId);
    const char* mute = party.muted ? "Unmute" : "Mute";
    // lParam is the wished state: 1 mutes, 0 unmutes. The press action uses the same word, so
    // "Mute 7" and "Unmute 7" are two actions. The parentheses make a string of the space and the
    // number first, because two char pointers cannot be added.
    std::vector<TalkKey> keys{{mute, mute, TALK_ACTION_FAR_MUTE, SOFTKEY_PLAIN, callId, !party.muted, PLACE_NEXT,
                               mute + (" " + std::to_string(callId))},
                              {"Remove", "Remove", TALK_ACTION_REMOVE_CONF_PARTY, SOFTKEY_PLAIN, callId},
                              {"Back", "Back", TALK_ACTION_CONF_VIEW}};
    // Added at the end, so that the first key, which OK presses in the party list, remains Mute or
    // Unmute.
    if (caller != -1)
        keys.push_back({"Answer", "Answer", TALK_ACTION_ANSWER, SOFTKEY_GOOD, 0, 0, PLACE_NEXT, AnswerAction(caller)});
    return keys;
}
