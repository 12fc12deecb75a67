// The real programs, with a thread of the test in place of the phone's.
#include <algorithm>
#include <arpa/inet.h>
#include <atomic>
#include <cstring>
#include <fstream>
#include <gmock/gmock.h>
#include "../sipControl.h"
#include "Descriptor.h"
#include "Peer.h"
#include "configParser.h"
#include "messageData.h"
#include "messages.h"
#include "standin.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

namespace {

using Texts = std::vector<std::string>;

// Atomic because the test changes it while PlayPhone reads it on the thread "app_phoneui". With
// 486, sipctl prints -486.
std::atomic<int> g_answer{1};                   // of the phone to an incoming call
std::atomic<bool> g_acceptsAtOnce{false};

unsigned Thread(const std::string& name) { return msgGetThreadByName(name.c_str()); }

// The three values after "ms" follow each other without a separator, so a test sees them as one
// run of digits, "1010".
void NoteVoice(const VOICE_PARAM& voice)
{
    std::ofstream("/tmp/voice") << voice.localIP << ":" << voice.audioLocalPort << " " << voice.audioRemoteIP << ":"
                                << voice.audioRemotePort << " " << voice.audioEncCodec << voice.audioEncPayload << " "
                                << voice.audioDecCodec << voice.audioDecPayload << " " << voice.audioRate << " ms "
                                << voice.dtmfPayload << voice.audioSrtpEnc << voice.videoLocalPort << std::endl;
}

// Runs on the thread "app_phoneui". It returns 0 for whatever it does not answer itself, and 1
// once it has replied to an incoming call.
int PlayPhone(msgObject& msg)
{
    const auto* voice = recordOf<VOICE_PARAM>(msg);
    if (msg.id == PHONE_MSG_CALL_ESTABLISHED && voice)
        NoteVoice(*voice);
    const auto* caller = recordOf<sipua_ext_user_info_t>(msg);
    if (msg.id != PHONE_MSG_CALL_INCOME || !caller)
        return 0;
    // The bars keep empty fields visible. The field urls holds two texts, each closed by a NUL,
    // the ring's URL and then the picture's, so the second begins one byte after the end of the
    // first.
    std::ofstream("/tmp/caller") << caller->display << "|" << caller->user << "|" << caller->server << "|"
                                 << caller->answerInfo << "|" << caller->ringInfo << "|" << caller->urlKind << "|"
                                 << caller->urls << "|" << caller->urls + strlen(caller->urls) + 1 << "|"
                                 << caller->alertText << "|" << caller->forwarderDisplay << "|"
                                 << caller->forwarderNumber << "|" << int(caller->hasPicture)
                                 << int(caller->skipForward);
    if (g_acceptsAtOnce) {                      // handled while the SIP client still waits for the phone's reply
        const unsigned line = Thread("app_sipClient0");
        msgPostMsgToThread(line, SIP_REQ_ACCEPT, msg.wParam, 0);
        // Waits until the line has dealt with the accept posted before it. Only then does the SIP
        // client get its reply, which makes the order of events certain.
        msgSendMsgToThread(line, 1, 0, 0);
    }
    msg.ReplyMessage(g_answer);
    return 1;
}

class SipClient : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        configParser_Init();
        for (const int line : {0, 1, 3}) {
            Set(line, "AccountEnable", "1");
            Set(line, "AccountSIPServerHost", "pbx");
        }
        Set(1, "AccountBLAType", "1");
        // The quotes and the ampersand check that the reason is escaped when it is put into XML.
        standin_set("sip", "line3", "3 403 \"No\" & gone");
        msgLaunchCallbackWorkThread("app_phoneui", PlayPhone);
    }
    static void Set(int line, const char* key, const char* value)
    {
        configParser_SetConfigString(configParser_GetAccountConfigName(key, line), value);
    }

    // The members are initialised before this body, so the process is already starting; the test
    // begins once its main thread can be found.
    SipClient() { EXPECT_TRUE(Eventually([] { return Thread("app_sipServer") != 0; })); }
    ~SipClient() override
    {
        msgPostMsgToThread(Thread("app_sipServer"), TM_QUIT, 0, 0);
        EXPECT_TRUE(client.Succeeded());
    }

    // The messages of the client to the phone since the previous Told().
    Texts Told(const std::string& beginning = "sip > ")
    {
        // Each line read moves m_read on, even one that does not match. A call with the default
        // beginning therefore also uses up the messages in the other direction. The beginning is
        // cut off: "sip > 0x10006 0 1" becomes "0x10006 0 1".
        std::ifstream record("/tmp/standin/record");
        record.seekg(m_read);
        Texts lines;
        for (std::string line; std::getline(record, line); m_read = record.tellg())
            if (line.rfind(beginning, 0) == 0)
                lines.push_back(line.substr(beginning.size()));
        return lines;
    }

    // The data goes out with exactly its own length, so a caller whose text needs a closing NUL
    // has to append it.
    void Ask(const char* thread, uint32_t id, int wParam, int lParam, const std::string& data = "")
    {
        msgPostMsgToThreadEx(Thread(thread), id, wParam, lParam, static_cast<int>(data.size()), data.data());
        msgSendMsgToThread(Thread(thread), 1, 0, 0);            // returns once the thread has handled the message
    }
    // Sends the words without a closing NUL, whereas sipctl includes one; the server has to cope
    // with both.
    static int Control(const std::string& words)
    {
        const int size = static_cast<int>(words.size());
        return msgSendMsgToThreadTimeoutEx(Thread("app_sipServer"), SIP_REQ_CONTROL, 0, 0, size, words.data(), 15000);
    }

    // Must stand before the client: it notes the end of the record before the process starts, so
    // that Told() also returns the first messages. Without a record tellg() gives -1, which
    // becomes 0.
    std::streamoff m_read = std::max<std::streamoff>(0, std::ifstream("/tmp/standin/record", std::ios::ate).tellg());
    Process client{{"sipclient"}};
};

// A missing file gives an empty text, so the function can be polled until the file appears.
std::string FirstLine(const char* path)
{
    std::string line;
    std::getline(std::ifstream(path), line);
    return line;
}

// The command runs in a shell, which resolves its quotes. Only standard output is caught; the exit
// status is appended, as in "1000\nstatus 0".
std::string Output(const std::string& command)
{
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int letter; (letter = fgetc(pipe)) != EOF;)
        output += static_cast<char>(letter);
    const int status = pclose(pipe);
    return output + "status " + std::to_string(WEXITSTATUS(status));
}

}

TEST_F(SipClient, Lines_register_according_to_their_settings)
{
    Control("mwi\n0\n0\n0");                    // handled once the client has started
    EXPECT_THAT(Told(), ElementsAre("0x10006 0 1", "0x10006 0 2", "0x10006 1 1", "0x10006 1 2",
                                    R"(0xA0034 1 0 "appearance-index=1;appearance-state=idle")", "0x10006 3 1",
                                    R"(0x10006 3 3 "<info failid="403" failreason="&quot;No&quot; &amp; gone"/>")",
                                    "0xA000F 0 0 [8]"));
    // A request registers the line although its account is not enabled.
    Ask("app_sipClient2", SIP_REQ_REGISTER, 2, 0);
    EXPECT_THAT(Told(), ElementsAre("0x10006 2 1", "0x10006 2 2"));

    // The account is still enabled, so neither message makes the line report anything; it does so
    // only after AccountEnable has become 0.
    Ask("app_sipClient0", BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 0);
    Ask("app_sipClient0", BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 5);
    EXPECT_THAT(Told(), IsEmpty());
    Set(0, "AccountEnable", "0");
    Ask("app_sipClient0", BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 0);
    Set(0, "AccountEnable", "1");
    EXPECT_THAT(Told(), ElementsAre("0x10006 0 0"));

    for (const char* thread : {"app_sipClient0", "app_sipClient1", "app_sipClient3"})
        Ask(thread, BROAD_MSG_BEFORE_REBOOT, 0, 0);
    EXPECT_THAT(Told(), ElementsAre("0x10006 1 4"));
}

TEST_F(SipClient, Requests_of_the_phone_are_answered)
{
    const std::string nul(1, '\0'), login = "guest" + std::string(195, '\0'), logoff(200, '\0');
    // The ids 7 and 8 as 32-bit numbers, lowest byte first. The length is given because the text
    // would otherwise end at the first zero.
    const std::string calls("\7\0\0\0\x8\0\0\0", 8);
    // The rows build on each other, so their order matters. Call 8 is answered, held and resumed,
    // then joins call 7 in conference 20, which ends both as single calls. Conference 21 announces
    // two calls but brings one byte, and is ignored. The second transfer of 20 is silent because
    // the first one has ended that call. Registering again repeats the agent's state, here 3. A
    // row with an empty setting keeps the values set before it.
    const struct {
        const char* setting;
        const char* value;
        uint32_t id;
        int wParam, lParam;
        std::string data;
        Texts told;
    } kRequests[] = {
        {"out", "ring", SIP_REQ_INVITE, 7, 1, "sip:300@pbx;appearance-index=1" + nul, {"0xA0005 7 0"}},
        {"out", "answer", SIP_REQ_INVITE, 8, 1, "sip:301@pbx" + nul, {"0xA0005 8 0", "0xA0006 8 0 [1124]"}},
        {"out", "486 Busy Here", SIP_REQ_INVITE, 9, 1, "sip:302@pbx" + nul, {"0xA0009 9 486 \"Busy Here\""}},
        {"", "", SIP_REQ_HANG_UP, 9, 0, "", {}},
        {"", "", SIP_REQ_ACCEPT, 9, 0, "", {}},
        {"", "", SIP_REQ_HOLD, 8, 1, "", {}},
        {"", "", SIP_REQ_HOLD, 8, 0, "", {"0xA0006 8 0 [1124]"}},
        {"transfer", "0", SIP_REQ_TRANSFER, 8, 7, "sip:300@pbx" + nul, {"0xA001D 8 1"}},
        {"", "", SIP_REQ_CONFERENCE, 20, 2, calls, {"0xA0006 20 0 [1124]", "0xA000E 7 0", "0xA000E 8 0"}},
        {"", "", SIP_REQ_CONFERENCE, 21, 2, "\1", {}},
        {"out", "ring", SIP_REQ_INVITE, 10, 1, "sip:*97@pbx" + nul, {"0xA0005 10 0"}},
        {"", "", SIP_REQ_CONFERENCE_ADD, 20, 10, "", {"0xA000E 10 0"}},
        {"transfer", "1", SIP_REQ_TRANSFER, 20, -1, "sip:300@pbx" + nul, {"0xA001D 20 0"}},
        {"", "", SIP_REQ_TRANSFER, 20, -1, "sip:300@pbx" + nul, {}},
        {"sms", "1", SIP_REQ_TEXT_MESSAGE, 5, 7, "hello200@pbx" + nul, {"0xA0013 0 0"}},
        {"sms", "0", SIP_REQ_TEXT_MESSAGE, 5, 7, "hello200@pbx" + nul, {"0xA0013 0 1"}},
        {"seize", "1", SIP_REQ_SEIZE_LINE, 30, 1, "appearance-index=1" + nul, {"0xA001C 30 1"}},
        {"seize", "0", SIP_REQ_SEIZE_LINE, 30, 1, "appearance-index=1" + nul, {"0xA001C 30 0"}},
        {"", "", SIP_REQ_SEIZE_LINE, 30, 0, "", {}},
        {"", "", SIP_REQ_ACD, 0, 0, login, {"0xA0026 -1 2"}},
        {"", "", SIP_REQ_ACD, 0, 1, "", {"0xA0026 -1 1"}},
        {"", "", SIP_REQ_ACD, 0, 2, "", {"0xA0026 -1 2"}},
        {"", "", SIP_REQ_ACD, 0, 4, "", {"0xA0026 -1 3"}},
        {"", "", SIP_REQ_REGISTER, 0, 0, "", {"0x10006 0 1", "0x10006 0 2", "0xA0026 -1 3"}},
        {"", "", SIP_REQ_ACD, 0, 3, "", {"0xA0026 -1 0"}},
        {"", "", SIP_REQ_ACD, 0, -1, "", {}},
        {"", "", SIP_REQ_HOTELING, 0, 0, login, {"0x9F2 0 1"}},
        {"", "", SIP_REQ_HOTELING, 0, 0, logoff, {"0x9F2 0 0"}},
        {"", "", SIP_REQ_RECORD, 7, 1, "", {}},
    };
    Control("mwi\n0\n0\n0");
    // Throws away the reports from starting, so that the first row sees only its own.
    Told();
    for (const auto& request : kRequests) {
        if (*request.setting)
            standin_set("sip", request.setting, request.value);
        Ask("app_sipClient0", request.id, request.wParam, request.lParam, request.data);
        // The comparison is exact: an empty list means that the request must cause no message at
        // all. The text names the row that failed.
        EXPECT_EQ(Told(), request.told) << std::hex << request.id << " " << request.wParam << " " << request.lParam;
    }
    Ask("app_sipServer", SIP_REQ_QUERY_KEYS, 0, 0);
    EXPECT_THAT(Told(), ElementsAre("0xA0012 0 0 [270]"));
    Ask("app_PSTN", SIP_REQ_INVITE, 40, 1, "sip:110@" + nul);
    EXPECT_THAT(Told(), ElementsAre("0xA0005 40 0"));
}

TEST_F(SipClient, Incoming_calls_can_be_simulated_with_sipctl)
{
    // Each client process numbers its simulated calls from 1000. The last word is the INFO, which
    // arrives as the caller's answerInfo.
    EXPECT_EQ(Output("sipctl in 0 200 'Bob B.' 0"), "1000\nstatus 0");
    EXPECT_EQ(FirstLine("/tmp/caller"), "Bob B.|200|pbx|0||||||||00");
    EXPECT_EQ(Output("sipctl answer last"), "1\nstatus 0");
    // The report is posted and nobody waits for the phone to handle it, so the file may appear a
    // little later than sipctl's answer.
    EXPECT_TRUE(Eventually([] {
        return FirstLine("/tmp/voice") == "127.0.0.1:20012 127.0.0.1:20000 PCMU0 PCMU0 20 ms 1010";
    }));
    g_answer = 486;
    EXPECT_EQ(Output("sipctl in 0 201"), "-486\nstatus 1");
    g_answer = 0;
    // "a=b" is no known key and therefore counts as the name. The final "11" stands for the
    // picture and for noforward=1.
    EXPECT_EQ(Output("sipctl in 0 202 a=b ring=Bellcore-dr2 ringurl=http://h/r.wav picture=http://h/p.png alert=Family "
                     "forwarder=300 forwardername=Carl noforward=1"),
              "0\nstatus 1");
    EXPECT_EQ(FirstLine("/tmp/caller"),
              "a=b|202|pbx||Bellcore-dr2|Alert-Info|http://h/r.wav|http://h/p.png|Family|Carl|300|11");
    g_answer = 1;
    // Call 1001 was refused with 486 and 1002 was answered with 0, so both are gone. "last" on the
    // next line therefore means 1000, and after that no call is left.
    EXPECT_EQ(Output("sipctl hangup 1001"), "0\nstatus 1");
    EXPECT_EQ(Output("sipctl hangup last 'Bye bye'"), "1\nstatus 0");
    EXPECT_EQ(Output("sipctl hangup last"), "0\nstatus 1");
    // The shorter beginning keeps both directions: "<" marks what the client received, ">" what it
    // sent, with the reply after "=".
    const Texts all = Told("sip ");
    EXPECT_THAT(all,
                IsSupersetOf({"< app_sipServer 0x4FFFF 0 0 \"in 0 200 Bob B. 0\"", "> 0xA000D 1000 0 [1200] = 1",
                              "> 0xA000D 1001 0 [1200] = 486", "> 0xA000E 1002 0", "> 0xA000E 1000 0 \"Bye bye\""}));
}

TEST_F(SipClient, The_phone_may_answer_while_it_is_still_being_notified_of_the_call)
{
    g_acceptsAtOnce = true;
    EXPECT_EQ(Control("in\n0\n200"), 1000);
    g_acceptsAtOnce = false;
    // The call is already established, so a second accept must not report it again; the exact
    // order below would show it.
    Ask("app_sipClient0", SIP_REQ_ACCEPT, 1000, 0);
    EXPECT_EQ(Control("hold\nlast\n1"), 1);
    const Texts told = Told();
    // Only the end counts, as the reports from starting come before it. The call is established
    // before the phone's reply to its notification is recorded.
    EXPECT_THAT(Texts(told.end() - 3, told.end()),
                ElementsAre("0xA0006 1000 0 [1124]", "0xA000D 1000 0 [1200] = 1", "0xA0008 1000 1"));
}

TEST_F(SipClient, The_simulated_far_end_follows_its_commands)
{
    // Sent by the event command that names the file with "@".
    std::ofstream("/tmp/menu.xml") << "<Menu/>";
    // The rows share one client, and calls get their ids in turn: 1000, 1001 on the PSTN line, and
    // 1002 by the transfer. Once 1002 has failed, "last" means 1001, the newest one left. Keys end
    // at 269 and their states at 255, so 270 and 256 are refused. The row that sets line0 back to
    // "2" undoes the failure for the tests after this one.
    const struct {
        std::string words;
        int reply;
        Texts told;
    } kCommands[] = {
        {"in\n0\n200", 1000, {"0xA000D 1000 0 [1200] = 1"}},
        {"in\n-2\n200", 1001, {"0xA000D 1001 -2 [1200] = 1"}},
        {"in\n7\n200", 0, {}},
        {"in\n0", 0, {}},
        {"answer\n1000", 1, {"0xA0006 1000 0 [1124]"}},
        {"refer\n1000\n300\nCarl", 1002, {"0xA000B 1000 1002 [300]", "0xA0005 1002 0"}},
        {"answer\nlast", 1, {"0xA0006 1002 0 [1124]"}},
        {"hold\n1002\n0", 1, {"0xA0008 1002 0"}},
        {"fail\n1002\n480\nGone", 1, {"0xA0009 1002 480 \"Gone\""}},
        {"fail\n1002\n480", 0, {}},
        {"hangup\nlast", 1, {"0xA000E 1001 0"}},
        {"sms\n0\n200\nhello\nBob", 1, {"0xA0010 0 9 [1209]"}},
        {"mwi\n0\n3\n4", 1, {"0xA000F 0 3 [8]"}},
        {"key\n269\n1", 1, {"0xA0012 0 0 [270]"}},
        {"key\n270\n1", 0, {}},
        {"key\n0\n256", 0, {}},
        {"event\n0xA001B\n0\n-1", 1, {"0xA001B 0 -1"}},
        {"event\n0xA0021\n0\n0\n<a>\n</a>", 1, {"0xA0021 0 0 \"<a> </a>\""}},
        {"event\n0xA0021\n0\n0\n@/tmp/menu.xml", 1, {"0xA0021 0 0 \"<Menu/>\""}},
        {"event\n0xA0021\n0\n0\n@/tmp/none", 0, {}},
        {"event\nx\n0\n0", 0, {}},
        {"set\nline0\n3 500", 1, {}},
        {"reg\n0", 1, {"0x10006 0 1", "0x10006 0 3 \"<info failid=\"500\" failreason=\"\"/>\""}},
        {"set\nline0\n2", 1, {}},
        {"reg\n-2", 0, {}},
        {"dance", 0, {}},
        {"", 0, {}},
    };
    Control("mwi\n0\n0\n0");
    Told();
    for (const auto& command : kCommands) {
        EXPECT_EQ(Control(command.words), command.reply) << command.words;
        EXPECT_EQ(Told(), command.told) << command.words;
    }
}

TEST_F(SipClient, The_simulated_far_end_can_answer_late_or_never)
{
    const std::string target = "sip:300@pbx" + std::string(1, '\0');
    EXPECT_EQ(Control("late\nall\nnever"), 1);
    Ask("app_sipClient0", SIP_REQ_INVITE, 7, 1, target);
    // From here on calls are answered after a tenth of a second, while the other requests still
    // get no answer.
    EXPECT_EQ(Control("late\ncall\n0.1"), 1);
    Ask("app_sipClient0", SIP_REQ_INVITE, 8, 1, target);
    Ask("app_sipClient0", SIP_REQ_INVITE, 9, 1, target);
    // Hung up before its answer is due: call 8 must never come into being, which the hold further
    // down checks by its reply 0.
    Ask("app_sipClient0", SIP_REQ_HANG_UP, 8, 0);
    // The far end knows call 9 only once the delay is over, so hold returns 0 until then. The
    // successful attempt also causes the message 0xA0008 expected below.
    EXPECT_TRUE(Eventually([] { return Control("hold\n9\n0") == 1; }));
    // Without this the transfer would still wait for ever under "late all never".
    EXPECT_EQ(Control("late\nall\n0"), 1);
    Ask("app_sipClient0", SIP_REQ_TRANSFER, 9, 7, target);     // to a call that the far end does not know
    EXPECT_THAT(Told(), testing::IsSupersetOf({"0xA0005 9 0", "0xA0008 9 0", "0xA001D 9 1"}));
    EXPECT_EQ(Control("hold\n8\n0"), 0);
    EXPECT_EQ(Control("late\ndance\n1"), 0);
    EXPECT_EQ(Control("late\ncall\nsoon"), 0);
}

TEST_F(SipClient, RTP_packets_are_echoed_to_the_phone)
{
    const CDescriptor phone(socket(AF_INET, SOCK_DGRAM, 0));
    sockaddr_in echo{};
    echo.sin_family = AF_INET;
    echo.sin_port = htons(20000);
    echo.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // On a UDP socket this only fixes the far address, so that send and recv need none and packets
    // from elsewhere are not received.
    ASSERT_EQ(connect(phone, reinterpret_cast<sockaddr*>(&echo), sizeof echo), 0);
    // The empty packet counts too: recv then returns 0, and the echo must send it back instead of
    // taking it for an end.
    for (const std::string packet : {"one", "", "three"}) {
        char back[16];
        ASSERT_EQ(send(phone, packet.data(), packet.size(), 0), static_cast<ssize_t>(packet.size()));
        EXPECT_EQ(std::string(back, recv(phone, back, sizeof back, 0)), packet);
    }
}

// Without the fixture no client runs here. The command redirects standard error because the hint
// is printed there, while the 0 goes to standard output.
TEST(Sipctl, Reports_that_the_SIP_client_is_not_running)
{
    EXPECT_THAT(Output("sipctl reg 0 2>&1"),
                testing::AllOf(testing::HasSubstr("sipclient"), testing::EndsWith("0\nstatus 1")));
}
