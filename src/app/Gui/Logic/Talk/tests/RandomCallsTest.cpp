// Thousands of events in random order: the sanitizers detect any use of an ended call. For a soak test, set "SEEDS" in
// the environment to the number of runs.
#include <functional>
#include <memory>
#include <random>
#include "CallTest.h"
#include "DssKeyBLF.h"
#include "DssKeyLine.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "Sessions/MulticastPage.h"
#include "messageData.h"

// The fixture owns four keys and a listening paging module, and turns each kind of event into a
// method without parameters. Each method draws its own arguments from the one generator below, so
// seeding that generator fixes the choices of a run.
class RandomCalls : public CallTest {
protected:
    RandomCalls()
    {
        // Must be set before InitListenInfo() is called. Page() uses the same group and port, so
        // its pages are for a group the phone listens to.
        Set("ListenAddress1IPAddress", "224.1.1.1:10001");
        core.Paging().InitListenInfo();
        AddKey<CDssKeyLine>(DSSKEY_LINE, "", 0);
        AddKey<CDssKeyLine>(DSSKEY_LINE, "", 1);
        AddKey<CDssKeyBLF>(DSSKEY_BLF, "400", 1);
        AddKey<CDssKeyIntercom>(DSSKEY_INTERCOM, "500", 0);
    }

    // Key must derive from CDssKeyBindSession, because the pointers are kept as that type.
    template <class Key> void AddKey(DssKey_Type type, const char* number, int line)
    {
        DssKeyLogicData record;
        // The size is read before the push_back below, so the four keys get the positions 0, 1, 2
        // and 3.
        record.dsskeyInfo = DSSKEYINFO(DMT_LINEKEY_MODULE, static_cast<int>(keys.size()), -1);
        record.eDKType = type;
        record.strValue = number;
        record.iLineIndex = line;
        keys.push_back(std::make_unique<Key>());
        keys.back()->InitDssKeyImpl(record);
    }

    // Gives 0 to count - 1. The count must be above zero, or the remainder divides by zero.
    int Any(int count) { return static_cast<int>(random() % count); }
    // Returns a copy, and steps through the list with std::next, so arrays, vectors and std::list
    // all work. An empty list is not allowed: Any(0) would be called.
    template <class List> auto OneOf(const List& list)
    {
        return *std::next(std::begin(list), Any(static_cast<int>(std::size(list))));
    }

    CBaseSession* AnySession()
    {
        const auto& sessions = core.Sessions().GetSessionList();
        if (sessions.empty())
            return nullptr;
        // Two times out of three the focused session is taken, otherwise one drawn from the list,
        // which may be hidden.
        CBaseSession* session = Any(3) ? core.Sessions().GetFocusedSession() : OneOf(sessions);
        return session && !session->IsHide() ? session : nullptr;      // none has the focus while all are hidden
    }
    int AnyCall()
    {
        // The first entry keeps the list from being empty when no session has call info, and lets
        // messages arrive for an unknown call.
        std::vector<int> ids{7};                // 7 is no call
        for (CBaseSession* session : core.Sessions().GetSessionList())
            if (const CCallInfo* info = session->GetCallInfoAsSub())
                ids.push_back(info->m_iCallID);
        return OneOf(ids);
    }

    template <class Record> void Receive(uint32_t id, int wParam, intptr_t lParam, const Record& record)
    {
        // One message in ten is cut to a random length from 0 to one byte less than the record. At
        // length 0 the data pointer is null too, so handlers meet short and absent payloads.
        const int size = Any(10) ? sizeof record : Any(sizeof record);
        msgObject msg(id, wParam, lParam, size, size ? &record : nullptr);
        core.OnSIPMsg(msg);
    }
    void AboutCall()
    {
        VOICE_PARAM media{};
        media.audioRemotePort = 5000 + Any(3);
        // PHONE_MSG_CALL_ESTABLISHED is listed twice, so it comes up in 2 of 11 draws and more
        // calls reach the talking state. The same media record goes with whatever message is
        // drawn.
        Receive(OneOf(std::vector<uint32_t>{
                    PHONE_MSG_CALL_ESTABLISHED_PREVIEW, PHONE_MSG_CALL_RINGBACK, PHONE_MSG_CALL_ESTABLISHED,
                    PHONE_MSG_CALL_ESTABLISHED, PHONE_MSG_CALL_SESSION_PROGRESS, PHONE_MSG_CALL_REMOTE_HOLD,
                    PHONE_MSG_CALL_FAIL, PHONE_MSG_CALL_FINISHED, PHONE_MSG_CLICK_TO_DIAL, PHONE_MSG_BLA_SEIZE_LINE,
                    PHONE_MSG_TRANSFER_RESULT}),
                AnyCall(), Any(3), media);
    }
    void AboutFarEnd()
    {
        sipua_ext_user_info_t party{};
        setText(party.user, std::to_string(200 + Any(3)));
        // The second and third texts ask for auto-answer, so a later Pass() can answer the call
        // without User().
        setText(party.answerInfo, OneOf(std::vector<std::string>{"", "0", "3;force"}));
        const int callId = AnyCall(), newId = 1000 + Any(100000);
        // Cases 2 and 3 both fall to the default, so half of these messages are new incoming
        // calls.
        switch (Any(4)) {
            case 0: return Receive(PHONE_MSG_CALL_BE_TRANSFERED, callId, newId, party);
            case 1: return Receive(PHONE_MSG_CALL_REPLACED, callId, callId, party);
            default: return Receive(PHONE_MSG_CALL_INCOME, newId, Any(2), party);
        }
    }
    void User()
    {
        CBaseSession* session = AnySession();
        if (!session)
            return;
        // The action carries just a pointer to these, so they are static and outlive the call to
        // ProcessAction().
        static const std::string number = "200";
        static const DialTarget target{number, "Bob"};
        // Any() starts at 0, so adding 1 gives the range from 1 up to and including
        // TALK_ACTION_TRAN_TO_SESSION.
        const auto action = static_cast<TALK_ACTION_TYPE>(1 + Any(TALK_ACTION_TRAN_TO_SESSION));
        const int key = OneOf(std::vector<int>{
            '1', '#', PHONE_KEY_ON_HOOK, PHONE_KEY_OFF_HOOK, PHONE_KEY_HANDFREE, PHONE_KEY_HOLD, PHONE_KEY_TRANSFER,
            PHONE_KEY_CONFERENCE, PHONE_KEY_REDIAL, PHONE_KEY_CANCEL, PHONE_KEY_MUTE, PHONE_KEY_OK});
        // The list has an entry here, because AnySession() has just found one in it.
        const int other = OneOf(core.Sessions().GetSessionList())->GetSessionID();
        // A key press needs a key code. The other actions get a small number, a call id or a
        // session id, whether or not that suits them.
        const unsigned wParam = action == TALK_ACTION_KEYPRESS ? key : OneOf(std::vector<int>{0, 2, AnyCall(), other});
        neighbours.input = Any(2) ? number : "";
        DataUI2Logic sent{action, wParam, Any(2), nullptr};
        // pData has no type of its own, so a text change must get a string and the other actions a
        // dial target or null.
        if (action == TALK_ACTION_TEXT_CHANGE)
            sent.pData = &number;
        else if (Any(2))
            sent.pData = &target;
        core.ProcessAction(session->GetSessionID(), sent);
    }
    void Key()
    {
        CDssKeyBindSession* key = keys[Any(static_cast<int>(keys.size()))].get();
        // The branches below depend on this pair. The missing focus is tested first because the
        // next branch calls the focused session; a bound key goes to its own session, by a
        // different method if that one is in the background.
        CBaseSession *focused = core.Sessions().GetFocusedSession(), *bound = core.Keys().GetSessionByDsskey(key);
        if (!focused)
            core.CallOutByDsskey(key, false, "");
        else if (!bound)
            focused->ProcessNoBindDsskey(key);
        else if (bound == focused)
            bound->ProcessFocusSessionInDsskey(key);
        else
            bound->ProcessUnFocusSessionInDsskey(key);
    }
    void Page()
    {
        PAGING_PARAM_T page{};
        page.remotePort = 10001;
        setText(page.remoteIP, "224.1.1.1");
        setText(page.senderIP, "10.9.8.7");
        msgObject msg(PHONE_MSG_LISTEN_MULTICAST, Any(2), 0, sizeof page, &page);
        core.Paging().OnListenMsg(msg);
    }
    void Others()
    {
        switch (Any(6)) {
            // Any(3) - 1 gives the line indexes -1, 0 and 1.
            case 0: core.EnterCallOut({"200", "", Any(3) - 1}, Any(2), nullptr); break;
            case 1: core.EnterDialUI("", Any(3) - 1, CALLOUT_NORMAL); break;
            case 2: core.EnterPredialUI('1', -1); break;
            case 3: core.Paging().CallPageOut("All", "224.1.1.2:5000", nullptr); break;
            case 4: {
                // The length 3 counts the two digits and the terminating NUL.
                msgObject msg(CALLPARK_NOTIFY, 0, Any(2), 3, "12");
                core.ProcessCallParkNotifyMsg(msg);
                break;
        }
        // The network stays down until this case is drawn again, so the events in between run
        // without it.
        default: neighbours.network = Any(10) > 0;
        }
    }

    // Runs once per seed, before the first event, so these settings stay the same for a whole run.
    // The values go up to 2.
    void ChangeSettings()
    {
        for (const char* key : {"BusytoneDelay", "AutoRedialSwitch", "ResumeAfterTran", "OnhookBlindTranSwitch",
                                "OnhookAttendTranSwitch", "TransferModeViaDsskey", "BeChangeSec183to180"})
            Set(key, std::to_string(Any(3)));
        SetLine("AccountBLAType", 0, std::to_string(Any(2)));
        SetLine("AccountConfType", 0, std::to_string(Any(3)));
    }

    std::mt19937 random;
    // Held by pointer, so a key keeps its address when the vector grows.
    std::vector<std::unique_ptr<CDssKeyBindSession>> keys;
};

TEST_F(RandomCalls, After_any_events_a_visible_call_has_the_focus_and_all_calls_can_end)
{
    // The repetitions are weights: of ten entries three are call messages and two are user
    // actions. Time usually moves by less than 400 ms, but in a third of the draws by up to 20 s,
    // enough for the longer timers to expire.
    const std::function<void()> kEvents[] = {
        [&] { AboutCall(); }, [&] { AboutCall(); }, [&] { AboutCall(); }, [&] { AboutFarEnd(); },
        [&] { User(); },      [&] { User(); },      [&] { Key(); },       [&] { Page(); },
        [&] { Others(); },    [&] { Pass(Any(3) ? Any(400) : Any(20000)); },
    };
    const char* seeds = getenv("SEEDS");
    // atoi gives 0 for a text that is no number, and then no run takes place.
    for (int seed = 0; seed < (seeds ? atoi(seeds) : 8); ++seed) {
        random.seed(seed);
        ChangeSettings();
        for (int step = 0; step < 200; ++step) {
            OneOf(kEvents)();
            const CSessionManager& sessions = core.Sessions();
            // Holds in both directions: without a visible session there must be no focused one
            // either. The seed and step in the message tell where to stop when a failure is
            // repeated.
            ASSERT_EQ(sessions.Has(sessions.GetFocusedSession()), sessions.GetSessionListSize(true) > 0)
                << "seed " << seed << " step " << step;
        }
        // Paging and calls are shut down after each seed, and the network and the listening are
        // then restored, so the next run starts without sessions. The last Told() discards the
        // record of this run.
        core.Paging().OnNetworkChange(false);
        core.Sessions().ExitAllSession();
        ASSERT_TRUE(core.Sessions().GetSessionList().empty());
        neighbours.network = true;
        core.Paging().InitListenInfo();
        Told();
    }
}
