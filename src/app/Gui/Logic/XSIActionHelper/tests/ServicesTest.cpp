// All that asks the XSI server for something, against a server that wants a login, and refuses what a test says.
#include <gmock/gmock.h>
#include "GuiThread.h"
#include "TalkUI.h"
#include "XsiServer.h"
#include "configParser.h"
#include "featuresvc.h"
#include "messages.h"
#include "parking.h"
#include "roam.h"

using testing::ElementsAre, testing::HasSubstr;
using Texts = std::vector<std::string>;

int netIsNetworkReady() { return 1; }

static Texts g_notices;                         // "a14 1 0": id, wParam, lParam; or what the user reads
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
        char text[64];
        snprintf(text, sizeof text, "%x %d %d", msg.id, int(msg.wParam), int(msg.lParam));
        g_notices.push_back(text);
        return 0;
    }
    static bool Hears(const std::string& notice)
    {
        return GuiThread::Until([&] { return !g_notices.empty() && g_notices.back() == notice; });
    }

    const GuiThread m_gui;
    const CMessageHandlers m_messages{{CALLPARK_FAILED, XSI_REMOTE_OFFICE_FAILED, Note}};
    XsiServer m_server;
};

TEST_F(XsiServices, Show_what_the_server_has_and_change_it_there)
{
    m_server.SetDocument("services/CallingLineIDDeliveryBlocking",
                         "<CallingLineIDDeliveryBlocking><active>true</active></CallingLineIDDeliveryBlocking>");
    EXPECT_TRUE(CLID_QueryAnonymousCallState(0));
    EXPECT_TRUE(Hears("a14 1 0"));
    EXPECT_TRUE(CLID_GetAnonymousCallState(0));

    EXPECT_TRUE(RO_SetRemoteOffice(true, "+49 30 & 1", 0));
    EXPECT_TRUE(Hears("a1e 1 0"));
    const Texts requests = m_server.Changes();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_THAT(requests[0], HasSubstr("PUT services/RemoteOffice "));
    EXPECT_THAT(requests[0], HasSubstr("+49 30 &amp; 1"));
    SRemoteOffice office;
    EXPECT_TRUE(RO_GetRemoteOfficeInfo(office, 0) && office.active);

    configParser_SetConfigString(configParser_GetAccountConfigName("AccountBroadsoftXSIUserID", 0), "carl@pbx");
    EXPECT_FALSE(RO_SetRemoteOffice(true, "555", 0)) << "that was on Ann's page";
    EXPECT_TRUE(RO_QueryRemoteOffice(0));
    m_server.SetAccount();
    callPark_RetrieveCallPark("701", 0);
    EXPECT_TRUE(GuiThread::Until([&] { return m_server.Changes().size() == 1; })) << "a call is on nobody's page";
}

TEST_F(XsiServices, Say_when_the_server_refuses_and_keep_what_was_known)
{
    m_server.Refuse("PUT", 403);
    const bool before = CLID_GetAnonymousCallState(0);
    EXPECT_TRUE(CLID_SetAnonymousCallState(!before, 0));
    EXPECT_TRUE(GuiThread::Until([] { return !g_notices.empty(); }));
    EXPECT_THAT(g_notices, ElementsAre(HasSubstr("a17 ")));
    EXPECT_EQ(CLID_GetAnonymousCallState(0), before);
}

TEST_F(XsiServices, Locations_that_ring_too_are_found_by_any_number_that_the_user_types)
{
    m_server.SetDocument("services/BroadWorksAnywhere",
                         "<BroadWorksAnywhere><locations><location><phoneNumber>0123</phoneNumber>"
                         "<active>true</active></location></locations></BroadWorksAnywhere>");
    AnyWhere_SetLineID(0);
    AnyWhere_RequestAllLocationList();
    EXPECT_TRUE(Hears("a08 0 0"));
    EXPECT_TRUE(AnyWhere_CheckNumberExit("0123"));
    AnyWhere_RequestDeleteLocation("../../calls?x");
    EXPECT_TRUE(Hears("a0b 0 0"));
    EXPECT_THAT(m_server.Changes(), ElementsAre(HasSubstr("..%2F..%2Fcalls%3Fx")));
}

TEST_F(XsiServices, The_call_with_the_same_far_end_is_parked)
{
    m_server.SetDocument("calls", "<Calls><call><callId>c1</callId></call><call><callId>c2</callId></call></Calls>");
    for (const auto& [id, number] : {std::pair("c1", "49305"), std::pair("c2", "49204")})
        m_server.SetDocument("calls/" + std::string(id), "<Call><callId>" + std::string(id) +
                                                             "</callId><remoteParty><userDN>tel:+" + number +
                                                             "</userDN></remoteParty></Call>");
    callPark_Init();
    callPark_CallPark(7, "5#1", "204", 0);
    std::string request;
    EXPECT_TRUE(GuiThread::Until([&] {
        for (const std::string& change : m_server.Changes())
            request += change;
        return !request.empty();
    }));
    EXPECT_EQ(request.substr(0, 31), "PUT calls/c2/Park?address=5%231");
    EXPECT_TRUE(Hears("Parked at 5#1"));

    m_server.SetDocument("calls", "<Calls/>");
    callPark_CallPark(7, "", "204", 0);
    EXPECT_TRUE(Hears("a00 7 0"));
}
