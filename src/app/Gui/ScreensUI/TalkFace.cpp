/*
 * Condenses the record that call control hands over for a session into a TalkFace, which holds
 * copies and can outlive that record. TalkFaceOf tries one Show function for each kind of record,
 * and a function runs only if the record is of its kind. These functions share helpers for the far
 * end, the hold state and the remarks on voice. The comparisons tell whether a newer face differs
 * in what they cover, and ShortForm reduces a face to a single row.
 */
#include "TalkFace.h"
#include <algorithm>
#include <tuple>
#include "AccountManager.h"
#include "BaseSession.h"
#include "CallInfo.h"
#include "CallLog.h"
#include "Language.h"
#include "Pages/PageHelp.h"
#include "StatusItems.h"
#include "TalkScreenData.h"
#include "UIKernel.h"
#include "callcore.h"
#include "contacts.h"
#include "phonekit.h"

// A failed transfer no longer counts, even if its status still says requested.
bool IsTransferring(const DataTalking2UI& talk) { return talk.m_eTranStatus == TRAN_REQUESTED && !talk.m_bTranFailed; }

static std::string Translated(const std::string& text)
{
    return GetLanguageHelper()->TranslateText(toQString(text)).toStdString();
}

static void ShowFarEnd(TalkFace& face, const CCallInfo* call)
{
    // Without a call the face keeps its defaults: no name or number, and -1 for call and account.
    if (!call)
        return;
    const SipUserInfo& party = call->m_tRemoteInfo;
    face.callId = call->m_iCallID;
    // The chosen account goes before the SIP account; with neither, the account stays -1.
    if (const CAccount* line = call->m_pChosenAccount ? call->m_pChosenAccount : call->m_pSipAccount)
        face.account = line->GetAccountId();
    // A name that only repeats the number is dropped. An empty name therefore means that just the
    // number is known, and the rows of conferences, queues and other calls rely on this.
    face.name = party.GetName() == party.m_strNumber ? "" : party.GetName();
    face.number = party.m_strNumber;
    face.picture = call->m_strRemotePhoto;
}

static std::string LineOf(const CCallInfo* call)
{
    return call && call->m_pSipAccount ? LineName(*call->m_pSipAccount) : "";
}

static std::string LineNameIfSeveral(const CCallInfo* call)     // "" when there is only one
{
    return CAccountManager::GetInstance()->GetUsableAccountCount() > 1 ? LineOf(call) : "";
}

// Texts that both fit into one line: "Muted · Sales"
static std::string JoinTexts(const std::string& one, const std::string& other)
{
    // The separator appears only between two texts, so calls can be nested and empty parts leave
    // no trace: "" and "Sales" give "Sales".
    return one + (one.empty() || other.empty() ? "" : " · ") + other;
}

static void ShowDialling(TalkFace& face, const DataDial& dial)
{
    static const std::pair<DIAL_TYPE, const char*> kTitles[] = {
        {DIAL_TYPE_FORWARD, "Forward to"},          {DIAL_TYPE_TRANSFER, "Transfer to"},
        {DIAL_TYPE_CONFERENCE, "Conference with"},  {DIAL_TYPE_DPICKUP, "Pick up a call to"},
        {DIAL_TYPE_PARK, "Park at"},                {DIAL_TYPE_RETRIEVE_PARK, "Retrieve call parked at"},
    };
    // Stays for a dial type that is not in the table.
    face.state = "Dial";
    for (const auto& [type, title] : kTitles)
        if (type == dial.eDialType)
            face.state = title;
    // Replaces the title from the table, as it can name who is being transferred.
    if (dial.pTransferred) {
        face.callId = dial.pTransferred->m_iCallID;
        face.state = "Transfer " + dial.pTransferred->m_tRemoteInfo.GetName() + " to";
    }
    // Set before the return below, so the typed number shows even without a call record.
    face.number = dial.strNumber;
    if (!dial.pCallInfo)
        return;
    // Forwarding and parking act on a call that exists, so its party is named. For the other types
    // the line matters: "From Sales" if it can call, otherwise the reason why not.
    if (dial.eDialType == DIAL_TYPE_FORWARD)
        face.info = "Call from " + dial.pCallInfo->m_tRemoteInfo.GetName();
    else if (dial.eDialType == DIAL_TYPE_PARK)
        face.info = "Call with " + dial.pCallInfo->m_tRemoteInfo.GetName();
    else if (const CAccount* line = dial.pCallInfo->m_pSipAccount)
        face.info = dial.canLineCall ? "From " + LineName(*line)
                                     : LineName(*line) + (line->IsAccountEnable() ? " is not registered" : " is off");
}

static void ShowCalling(TalkFace& face, const DataConnect& call)
{
    const bool rings = call.m_iSessionState == SESSION_RINGBACK || call.m_iSessionState == SESSION_RINGBACK_TRAN;
    ShowFarEnd(face, call.m_pCallInfo);
    face.state = "Calling";
    // The mute remark is appended to this text: "Ringing… Muted".
    face.info = rings ? "Ringing…" : "Connecting…";
    if (talkLogic_GetMuteStatus())
        face.info += " Muted";
}

static void ShowRinging(TalkFace& face, const DataRing& ring)
{
    // The forwarder's name if there is one, else the number; if both are empty, the call is not
    // shown as forwarded.
    const std::string& forwarder = ring.m_strFWDDisplay.empty() ? ring.m_strFWDNumber : ring.m_strFWDDisplay;
    const std::string line = LineOf(ring.m_pCallInfo);
    ShowFarEnd(face, ring.m_pCallInfo);
    face.state = ring.m_bRecall ? "Call came back" : "Incoming call";
    face.rank = TalkFace::RINGING;
    face.line = LineNameIfSeveral(ring.m_pCallInfo);
    // One reason is shown, in this order: silenced, forwarded, plain. The first two add the line
    // only if the phone has several; a plain call says "To Sales" even with a single line.
    if (ring.m_bSilence)
        face.info = JoinTexts("Silenced", face.line);
    else if (!forwarder.empty())
        face.info = JoinTexts((ring.m_bRecall ? "Not answered by " : "Forwarded by ") + forwarder, face.line);
    else if (!line.empty())
        face.info = "To " + line;
}

// "Connecting": the far end has not answered yet, for example to a resume.
static const char* StateOf(const DataTalking2UI& talk)
{
    const CCallInfo* call = talk.m_pCallInfo;
    // Tested before the holds, because a call being transferred is also on hold and would
    // otherwise read "On hold".
    if (IsTransferring(talk))
        return "Transferring";
    // The user's own hold goes before the far end's when both are set.
    if (call && call->m_bLocalHold)
        return "On hold";
    if (call && call->m_bRemoteHold)
        return "You are on hold";
    if (talk.m_eTranStatus == TRAN_BY_FAR_END)
        return "Transferring";
    // A page counts as talking from the start, and so does a session without a call record.
    return call && !call->m_bTalkStarted && call->m_eCallType != CALL_TYPE_PAGE ? "Connecting" : "Talking";
}

static void ShowHold(TalkFace& face, const CCallInfo* call)
{
    const bool waits = call && call->m_bLocalHold;
    face.rank = waits ? TalkFace::ON_HOLD : TalkFace::ACTIVE;
    // Ticks are milliseconds: 45500 since the hold began give 45 seconds. A call that is not held
    // gives 0.
    face.secondsOnHold = waits ? int(etlGetTickCount() - call->m_heldSince) / 1000 : 0;
}

// Also shown in a call, since other callers are rejected.
static std::string DoNotDisturb()
{
    // A missing item comes back with id 0, and its text must not be used.
    const PhoneStateData item = statusItem_Get(STATUS_DND);
    return item.id == STATUS_DND ? statusItem_Text(item).toStdString() : "";
}

// Whether the user is muted, recorded or encrypted, or why recording failed.
static void ShowVoice(TalkFace& face, const std::list<const CCallInfo*>& calls, bool encrypted)
{
    // Indexed by the call's record result: 2 gives "Still recording". 0 and values outside the
    // table count as no failure.
    static const char* const kFailures[] = {"", "Cannot record", "Still recording", "Recording did not start",
                                            "No space to record", "Recording state unknown"};
    face.tone = TalkFace::GOOD;
    bool recorded = false;
    for (const CCallInfo* call : calls) {
        recorded |= call->m_bRecording || call->m_bURLRecording;
        if (call->m_iRecordResult > 0 && call->m_iRecordResult < int(std::size(kFailures))) {
            // The first failure replaces all remarks and ends the search, so that neither "Muted"
            // nor "Recording" hides it.
            face.info = kFailures[call->m_iRecordResult];
            face.tone = TalkFace::BAD;
            return;
        }
    }
    // The remarks that hold are joined in this order, such as "Muted, Encrypted". In a conference
    // one recorded call is enough for "Recording".
    const std::pair<bool, const char*> remarks[] = {{talkLogic_GetMuteStatus(), "Muted"},
                                                    {recorded, "Recording"},
                                                    {encrypted, "Encrypted"}};
    for (const auto& [holds, remark] : remarks)
        if (holds)
            face.info += (face.info.empty() ? "" : ", ") + std::string(remark);
}

static void ShowTalk(TalkFace& face, const DataTalking2UI& talk)
{
    ShowFarEnd(face, talk.m_pCallInfo);
    ShowHold(face, talk.m_pCallInfo);
    // Must follow ShowHold, which has just ranked the call as ON_HOLD.
    if (IsTransferring(talk))
        face.rank = TalkFace::OTHER;            // on hold only for the transfer
    face.state = StateOf(talk);
    face.showsTime = true;
    // Meant for the two failures below; ShowVoice sets its own tone in the ordinary case.
    face.tone = TalkFace::BAD;
    if (talk.m_bTranFailed) {
        face.info = "Transfer failed";
    } else if (talk.m_bParkFailed) {
        const std::string reason = Translated(talk.m_strParkFailedInfo);
        face.info = reason.empty() ? "Parking failed" : reason;
    } else if (talk.m_pCallInfo) {
        ShowVoice(face, {talk.m_pCallInfo}, talk.m_bEncrypted);
        // Gives for example "Muted · Do not disturb · Sales". A recording failure takes the place
        // of the first part.
        face.info = JoinTexts(JoinTexts(face.info, DoNotDisturb()), LineNameIfSeveral(talk.m_pCallInfo));
    }
}

static void ShowConference(TalkFace& face, const DataLocalConf& conference)
{
    face.state = "Conference";
    ShowVoice(face, conference.m_callInfo, conference.m_bEncrypted);
    face.info = JoinTexts(face.info, DoNotDisturb());
    // The first party's hold stands for the whole conference; without parties it counts as active.
    ShowHold(face, conference.m_callInfo.empty() ? nullptr : conference.m_callInfo.front());
    for (const CCallInfo* call : conference.m_callInfo) {
        TalkFace party;
        ShowFarEnd(party, call);
        const char* const hold = call->m_bLocalHold ? "on hold" : call->m_bRemoteHold ? "put you on hold" : "";
        const std::string state = JoinTexts(hold, call->m_bFarMute ? "muted" : "");
        // A named party shows "200 · on hold" below the name. Without a name the number is already
        // the row's text, so only the state remains here.
        const std::string detail = JoinTexts(party.name.empty() ? "" : party.number, state);
        // The record carries the call and its mute state, so a row can be traced back to its
        // party.
        face.rows.push_back({party.name.empty() ? party.number : party.name, detail, DIRECTORY_ICON_CONTACT,
                             TalkParty{call->m_iCallID, call->m_bFarMute}});
    }
}

static void ShowEnd(TalkFace& face, const DataCallFinished& end)
{
    const AUTOREDIAL_DATA& redial = end.m_tAutoRedial;
    ShowFarEnd(face, end.m_pCallInfo);
    face.state = end.m_bFailed ? "Call failed" : "Call ended";
    face.info = Translated(end.m_strInfo);
    face.tone = end.m_bFailed ? TalkFace::BAD : TalkFace::QUIET;
    // During the countdown the seconds are passed on and the info stays as it is. In any other
    // redial state the question is added: "Busy" becomes "Busy. Call again?".
    if (end.m_bAutoRedial && redial.m_eStatus == AUTOREDIAL_COUNTDOWN)
        face.secondsLeft = redial.m_iInterval;
    else if (end.m_bAutoRedial)
        face.info += face.info.empty() ? "Call again?" : ". Call again?";
}

static void ShowParkedCall(TalkFace& face, const DataParkNotify& call)
{
    // This record is read without a call, so callId and account stay -1.
    face.state = "Parked call";
    face.name = call.m_strDisplayName;
    face.number = call.m_strNumber;
    face.info = "Waiting to be retrieved";
}

static void ShowQueue(TalkFace& face, const CallCenterInfo& queue)
{
    ShowFarEnd(face, queue.m_pCallInfo);
    face.state = "Incoming call";
    face.rank = TalkFace::RINGING;
    face.line = LineNameIfSeveral(queue.m_pCallInfo);
    // Rows are shown instead of the far end, so the caller has to be the first of them.
    face.rows = {{face.name.empty() ? face.number : face.name, face.name.empty() ? "" : face.number},
                 {"Call centre", queue.m_strCallCenterName}};
    // A negative value means unknown and leaves its row out, here and for both times below; 0 is
    // shown.
    if (queue.m_iNumCallsInQueue >= 0)
        face.rows.push_back({"Calls waiting", std::to_string(queue.m_iNumCallsInQueue)});
    if (queue.m_iWaitTime >= 0)
        face.rows.push_back({"Waiting time", Minutes(queue.m_iWaitTime)});
    if (queue.m_iLongestWaitingTime >= 0)
        face.rows.push_back({"Longest wait", Minutes(queue.m_iLongestWaitingTime)});
}

// Shows the record if it is of this kind.
template <class Record>
static void ShowRecord(TalkFace& face, const DataLogic2UI& data, void (*show)(TalkFace&, const Record&))
{
    // As gives null for a record of another kind, and the face is then left untouched.
    if (const auto* record = data.pData.As<Record>())
        show(face, *record);
}

TalkFace TalkFaceOf(const DataLogic2UI& data)
{
    // If no function below accepts the record, these defaults are returned, with an empty title
    // and the rank OTHER.
    TalkFace face;
    ShowRecord(face, data, ShowDialling);
    ShowRecord(face, data, ShowCalling);
    ShowRecord(face, data, ShowRinging);
    ShowRecord(face, data, ShowTalk);
    ShowRecord(face, data, ShowConference);
    ShowRecord(face, data, ShowEnd);
    ShowRecord(face, data, ShowParkedCall);
    ShowRecord(face, data, ShowQueue);
    return face;
}

static int CallOf(const ListRow& row)
{
    // The pointer form of any_cast gives null instead of throwing when the record has another
    // type. Rows with neither type, such as those of a queue, all yield -1 and differ only by what
    // they show.
    if (const auto* party = std::any_cast<TalkParty>(&row.record))
        return party->callId;
    const auto* other = std::any_cast<OtherCall>(&row.record);
    return other ? other->session : -1;
}

bool SameRows(const ListRows& a, const ListRows& b)
{
    // With both ends given, lists of different length are unequal and neither is read past its
    // end.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](const ListRow& one, const ListRow& other) {
        return std::tie(one.text, one.detail, one.icon) == std::tie(other.text, other.detail, other.icon) &&
               CallOf(one) == CallOf(other);
    });
}

bool operator==(const TalkFace& a, const TalkFace& b)
{
    const auto all = [](const TalkFace& face) {
        // A change in rank, line, callId, account or secondsOnHold alone leaves two faces equal,
        // so a running hold time makes no difference here. A new field takes part only if it is
        // added to this list.
        return std::tie(face.state, face.name, face.number, face.picture, face.info, face.tone, face.showsTime,
                        face.secondsLeft);
    };
    return all(a) == all(b) && SameRows(a.rows, b.rows);
}

ListRow ShortForm(const TalkFace& face)
{
    // Indexed by TalkFace::Rank, so both must keep the same order and length.
    static const Icon kIcons[] = {DIRECTORY_ICON_CONTACT, CALLLOG_ICON_RECEIVED, DIRECTORY_ICON_CONTACT, "icon/hold"};
    const std::string& name = face.name.empty() ? face.number : face.name;
    // A copy, because the cases below change it while the face's own state may still be needed as
    // the row's text.
    std::string state = face.state;
    if (face.rank == TalkFace::ON_HOLD)
        state = "On hold " + Minutes(face.secondsOnHold);
    else if (face.rank == TalkFace::RINGING)
        state = JoinTexts(state, face.line);
    else if (name.empty())
        state.clear();
    // Without name and number the state moves up to be the text, which is why it was cleared as
    // detail above. A held conference keeps both: "Conference" with "On hold 0:45".
    return {name.empty() ? face.state : name, state, kIcons[face.rank]};
}
