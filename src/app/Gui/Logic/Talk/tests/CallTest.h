// Fixture for tests of calls: two lines, a new call control for each test, a clock that the test advances, and doubles
// of the other libraries ("neighbours"), which CallTest.cpp defines for all tests.
#pragma once
#include <gmock/gmock.h>
#include <map>
#include <memory>
#include <string>
#include <vector>
#include "DssKeyBLF.h"
#include "DssKeyLine.h"
#include "Routines/BaseRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "TaskAction.h"
#include "configParser.h"

class CallTest : public testing::Test {
public:
    // What the SIP client, the media engine and others were asked to do since the last call of Told. With `kinds`,
    // only what begins with one of them: "sip", "voice", "tone", "ring", "channel", "screen", "url", "lamp", "log",
    // "key", "listen", "page", "news", "browser" (whether pages of servers may come up), "headset" (its radio link
    // follows the call). "sip0 hang up(100,0)" is a request of line 0 about call 100 (MessageText.h).
    using List = std::vector<std::string>;
    static List Told(const List& kinds = {});
    static void Tell(const std::string& text);
    // The calls with a voice stream in the media engine: "100 101". "(100)": receive only, "[100]": send only.
    static std::string Heard();

    struct Neighbours {
        bool blacklisted = false;               // every caller
        bool doNotDisturb = false, serverRefuses = false;       // serverRefuses: the server rejects the calls
        int forward = 0;                        // the active ForwardType: to "3-00"; FORWARD_NO_ANSWER: after two rings
        std::string contactRing{};
        std::vector<std::shared_ptr<CDssKey>> keys{};
        std::map<std::string, std::string> parties{};           // numbers that keys call, and the keys' labels
        bool workerTakes = true;                // accepts downloads; the test has to end them
        NS_TA::CTaskAction* download = nullptr;
        bool network = true;
        bool lifted = false;                    // the handset
        bool rings = false;                     // the speaker
        bool page = false;                      // a page covers the talk screen
        std::string input{};                    // the input line of the dial screen
        DialTarget marked{};                    // the contact selected below it
    };
    static Neighbours neighbours;               // each test begins with these answers

protected:
    CallTest();
    ~CallTest() override;

    void Pass(int ms);                          // lets the time pass: timers run

    // A call in this state, in focus. Its call id is 100 + its place in the list.
    CSingleSession* Call(ROUTINE_STATE state, const RoutineData& data = nullptr);
    CSingleSession* InFocus() const { return dynamic_cast<CSingleSession*>(core.Sessions().GetFocusedSession()); }

    // Sends a message of the SIP client about this call.
    bool Sip(uint32_t id, const CSingleSession* call, intptr_t lParam = 0, const std::string& data = "");
    template <class Record> bool Sip(uint32_t id, const CSingleSession* call, intptr_t lParam, const Record& record)
    {
        return Sip(id, call, lParam, std::string(reinterpret_cast<const char*>(&record), sizeof record));
    }
    bool Sip(uint32_t id, const CSingleSession* call, intptr_t lParam, VOICE_PARAM media);        // adds an address
    bool Act(CSingleSession* call, TALK_ACTION_TYPE action, unsigned wParam = 0, TalkActionData data = nullptr);

    static void Set(const std::string& key, const std::string& value);      // a setting, for this test only
    static void SetLine(const char* key, int account, const std::string& value);

    CTalklogicManager core;
};

inline ROUTINE_STATE StateOf(const CSingleSession* call)
{
    return call->GetRoutine() ? call->GetRoutine()->GetRoutineState() : ROUTINE_UNKNOWN;
}

template <class Key, DssKey_Type Type>
class KeyOf : public Key {
public:
    explicit KeyOf(const std::string& value = "", int line = -1)
    {
        DssKeyLogicData record;
        record.eDKType = Type;
        record.strValue = value;
        record.iLineIndex = line;
        this->InitDssKeyImpl(record);
    }
};
using BLFKey = KeyOf<CDssKeyBLF, DSSKEY_BLF>;                   // calls a party, and monitors it
using LineKey = KeyOf<CDssKeyLine, DSSKEY_LINE>;
