// All features that use the XSI server, with a server that requires a login and refuses what a test tells it to refuse.
#include <cstring>
#include <gmock/gmock.h>
#include <list>
#include "DeviceLib.h"
#include "GuiThread.h"
#include "MessageText.h"
#include "TalkUI.h"
#include "XsiServer.h"
#include "callcore.h"
#include "configParser.h"
#include "featuresvc.h"
#include "parking.h"
#include "roam.h"

using testing::ElementsAre, testing::HasSubstr;
using Texts = std::vector<std::string>;

// With 0 here, DoAction would end the requests with XSI_NO_NETWORK before they reach the test
// server.
int netIsNetworkReady() { return 1; }

static std::list<std::string> g_farEnds;        // of the phone's other calls
static bool g_callEnds = false;                 // the call to be parked has just ended
bool talkLogic_IsExistThisCall(int) { return !g_callEnds; }
std::list<std::string> talkLogic_GetFarEndsBeside(int) { return g_farEnds; }

static Texts g_notices;                         // "remote office(1,0)", or what the user reads
void talkUI_Tell(const std::string& news) { g_notices.push_back(news); }

class XsiServices : public testing::Test {
protected:
    XsiServices()
    {
        configParser_Init();
        m_server.SetAccount();
        g_notices.clear();
    }
    static int Note(msgObject& msg)
    {
        g_notices.push_back(MessageText(msg.id, msg.wParam, msg.lParam));
        return 0;
    }
    // Waits for the newest notice only, so an earlier one with the same text does not count once
    // another has followed.
    static bool Hears(const std::string& notice)
    {
        return GuiThread::Until([&] { return !g_notices.empty() && g_notices.back() == notice; });
    }

    // Declared first, so it exists before the handlers and the server and is destroyed after them.
    const GuiThread m_gui;
    // One entry spans the messages from CALLPARK_FAILED to XSI_REMOTE_OFFICE_FAILED, so Note
    // records the outcome of parking as well as of the services.
    const CMessageHandlers m_messages{{CALLPARK_FAILED, XSI_REMOTE_OFFICE_FAILED, Note}};
    XsiServer m_server;
};

TEST_F(XsiServices, Services_show_the_servers_state_and_change_it_there)
{
    m_server.SetDocument("services/CallingLineIDDeliveryBlocking",
                         "<CallingLineIDDeliveryBlocking><active>true</active></CallingLineIDDeliveryBlocking>");
    EXPECT_TRUE(CLID_QueryAnonymousCallState(0));
    EXPECT_TRUE(Hears("caller id blocking(1,0)"));
    EXPECT_TRUE(CLID_GetAnonymousCallState(0));

    // The ampersand shows that the number is escaped in the XML body, where it has to arrive as
    // "&amp;".
    EXPECT_TRUE(RO_SetRemoteOffice(true, "+49 30 & 1", 0));
    EXPECT_TRUE(Hears("remote office(1,0)"));
    // Changes() hands out what came since it was last asked, which is why later checks again
    // expect a single request.
    const Texts requests = m_server.Changes();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_THAT(requests[0], HasSubstr("PUT services/RemoteOffice "));
    EXPECT_THAT(requests[0], HasSubstr("+49 30 &amp; 1"));
    SRemoteOffice office;
    EXPECT_TRUE(RO_GetRemoteOfficeInfo(office, 0) && office.active);

    configParser_SetConfigString(configParser_GetAccountConfigName("AccountBroadsoftXSIUserID", 0), "carl@pbx");
    // DoAction reads the new user from the configuration, finds the service still owned by the
    // previous one and fails before anything is sent.
    EXPECT_FALSE(RO_SetRemoteOffice(true, "555", 0)) << "that was on Ann's page";
    // This read makes Carl the owner of the service. The account is then set back, and retrieving
    // a parked call still goes through although Carl was the last reader.
    EXPECT_TRUE(RO_QueryRemoteOffice(0));
    m_server.SetAccount();
    callPark_RetrieveCallPark("701", 0);
    EXPECT_TRUE(GuiThread::Until([&] { return m_server.Changes().size() == 1; })) << "a call is on nobody's page";
}

TEST_F(XsiServices, A_refused_change_is_reported_and_keeps_the_known_state)
{
    m_server.Refuse("PUT", 403);
    // The state can be left over from an earlier test, so the test flips whatever it finds and
    // expects that same value afterwards.
    const bool before = CLID_GetAnonymousCallState(0);
    // True only means that the request has started; the refusal arrives later as a notice.
    EXPECT_TRUE(CLID_SetAnonymousCallState(!before, 0));
    EXPECT_TRUE(GuiThread::Until([] { return !g_notices.empty(); }));
    // Exactly one notice is allowed; the error number after the bracket is left open.
    EXPECT_THAT(g_notices, ElementsAre(HasSubstr("anonymous calls failed(")));
    EXPECT_EQ(CLID_GetAnonymousCallState(0), before);
}

TEST_F(XsiServices, Locations_are_addressed_by_number_which_is_escaped_in_the_URL)
{
    m_server.SetDocument("services/BroadWorksAnywhere",
                         "<BroadWorksAnywhere><locations><location><phoneNumber>0123</phoneNumber>"
                         "<active>true</active></location></locations></BroadWorksAnywhere>");
    // The requests below take no line, so it has to be chosen first.
    AnyWhere_SetLineID(0);
    AnyWhere_RequestAllLocationList();
    EXPECT_TRUE(Hears("numbers(0,0)"));
    EXPECT_TRUE(AnyWhere_CheckNumberExit("0123"));
    // Unescaped, this number would climb out of the services path and address the calls instead;
    // each slash has to arrive as %2F and the question mark as %3F.
    AnyWhere_RequestDeleteLocation("../../calls?x");
    EXPECT_TRUE(Hears("number deleted(0,0)"));
    EXPECT_THAT(m_server.Changes(), ElementsAre(HasSubstr("..%2F..%2Fcalls%3Fx")));
}

TEST_F(XsiServices, The_call_with_the_same_remote_party_is_parked)
{
    m_server.SetDocument("calls", "<Calls><call><callId>c1</callId></call><call><callId>c2</callId></call></Calls>");
    // Only c2 has a number ending in the "204" that is parked below, so c1 must stay untouched.
    for (const auto& [id, number] : {std::pair("c1", "49305"), std::pair("c2", "49204")})
        m_server.SetDocument("calls/" + std::string(id), "<Call><callId>" + std::string(id) +
                                                             "</callId><remoteParty><userDN>tel:+" + number +
                                                             "</userDN></remoteParty></Call>");
    callPark_Init();
    callPark_CallPark(7, "5#1", "204", 0);
    std::string request;
    // Since Changes() empties its list, the text is collected across the polls; otherwise a
    // request seen in one poll would be gone in the next.
    EXPECT_TRUE(GuiThread::Until([&] {
        for (const std::string& change : m_server.Changes())
            request += change;
        return !request.empty();
    }));
    // The 31 characters are the whole expected text, with the # of the address "5#1" escaped as
    // %23.
    EXPECT_EQ(request.substr(0, 31), "PUT calls/c2/Park?address=5%231");
    EXPECT_TRUE(Hears("Parked at 5#1"));

    m_server.SetDocument("calls", "<Calls/>");
    callPark_CallPark(7, "", "204", 0);
    EXPECT_TRUE(Hears("park failed(7,0)"));
}

TEST_F(XsiServices, A_call_is_parked_only_if_it_can_be_identified)
{
    const std::string held = "<call><callId>held</callId></call>", talk = "<call><callId>talk</callId></call>";
    const auto setCall = [&](const std::string& id, const std::string& number) {
        m_server.SetDocument("calls/" + id, "<Call><callId>" + id + "</callId><remoteParty><userDN>" + number +
                                                "</userDN></remoteParty></Call>");
    };
    callPark_Init();
    // One row is one situation: the calls listed by the server, the server's numbers for the held
    // and the talking call, the number the phone shows, whether the call ends meanwhile, and the
    // start of the expected request, empty if none may be sent. In the first row both numbers end
    // in 202 and the talking call must still be found; in the second it has no number and can only
    // be told by ruling out the held one.
    const struct {
        std::string calls, other, number, onPhone;
        bool ends;
        const char* parked;
        std::string otherOnPhone{};             // as dialled, if the server writes it in another way
    } kRows[] = {
        {held + talk, "202", "+49301234202", "0301234202", false, "PUT calls/talk/Park"},
        {held + talk, "202", "", "anonymous", false, "PUT calls/talk/Park"},
        {held + talk, "", "", "anonymous", false, ""},          // both calls on the server fit
        {held + talk, "+49301234202", "+49301234202", "+49301234202", false, ""},       // two calls from one company
        {held + talk, "+49301234202", "+49301234202", "+49301234202", false, "", "0301234202"},
        {held, "202", "", "0301234202", false, ""},             // the far end has just hung up
        {held + talk, "202", "+49301234202", "0301234202", true, ""},
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.calls + row.other + row.number);
        // What the phone knows of the other call: "anonymous" without a number, the dialled form
        // if the row gives one, else the server's number.
        g_farEnds = {row.other.empty() ? "anonymous" : row.otherOnPhone.empty() ? row.other : row.otherOnPhone};
        setCall("held", row.other);
        m_server.SetDocument("calls", "<Calls>" + row.calls + "</Calls>");
        setCall("talk", row.number);
        g_callEnds = row.ends;
        g_notices.clear();
        // Static because the handler below captures nothing and so cannot reach a local variable;
        // it therefore has to be reset for each row.
        static bool isDone;
        isDone = false;
        const CMessageHandlers end{
            {CALLPARK_HELPER_DONE, CALLPARK_HELPER_DONE, [](msgObject&) { isDone = true; return 0; }}};
        callPark_CallPark(7, "", row.onPhone, 0);
        // Waiting for the end of the search makes the absence of a request meaningful; rows that
        // park also wait for their notice.
        EXPECT_TRUE(GuiThread::Until([&] { return isDone && (!*row.parked || !g_notices.empty()); }));
        const Texts changes = m_server.Changes();
        // Compares only as many characters as the row gives. For an empty expectation this holds
        // for any request, so the count in the next check is what decides.
        EXPECT_EQ(changes.empty() ? "" : changes[0].substr(0, strlen(row.parked)), row.parked);
        EXPECT_EQ(changes.size(), *row.parked ? 1u : 0u);
    }
    // These are globals, so they are put back for whichever test runs next.
    g_farEnds.clear();
    g_callEnds = false;
}
