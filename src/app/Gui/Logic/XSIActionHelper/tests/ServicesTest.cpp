// All that asks the XSI server for something, against a server that wants a login, and refuses what a test says.
#include <gmock/gmock.h>
#include <map>
#include <mutex>
#include "GuiThread.h"
#include "Servers.h"
#include "configParser.h"
#include "featuresvc.h"
#include "messages.h"
#include "parking.h"
#include "roam.h"

using testing::ElementsAre, testing::HasSubstr;
using Texts = std::vector<std::string>;

int netIsNetworkReady() { return 1; }

class XsiServer {
public:
    std::map<std::string, std::string> documents;               // by what follows the user in the address
    std::string refused;                                        // requests with this in them fail

    int Port() const { return m_server.Port(); }
    Texts Requests()                                            // "PUT calls/1 BODY", since the last call
    {
        const std::lock_guard lock(m_lock);
        return std::exchange(m_requests, {});
    }

private:
    void Serve(int client)
    {
        const std::string head = ScriptedServer::Hear(client, "\r\n\r\n"), folder = "/v2.0/user/ann@pbx/";
        const size_t length = head.find("Content-Length:");
        std::string body(length == std::string::npos ? 0 : strtoul(head.c_str() + length + 15, nullptr, 10), ' ');
        if (!body.empty())
            recv(client, body.data(), body.size(), MSG_WAITALL);
        const size_t target = head.find(folder);
        const std::string asked = target == std::string::npos ? "" : head.substr(target + folder.size());
        const std::string request = head.substr(0, head.find(' ') + 1) + asked.substr(0, asked.find(' '));
        const bool knows = head.find("Basic YW5uQHBieDpzZWNyZXQ=") != std::string::npos;
        const std::lock_guard lock(m_lock);
        if (knows)
            m_requests.push_back(body.empty() ? request : request + " " + body);
        const int status = !knows ? 401 : !refused.empty() && request.find(refused) != std::string::npos ? 403 : 200;
        const std::string answer = status == 200 ? documents[asked.substr(0, asked.find(' '))] : "";
        ScriptedServer::Say(client, "HTTP/1.1 " + std::to_string(status) + " X\r\nWWW-Authenticate: Basic realm=\"xsi\"\r\n"
                                    "Content-Length: " + std::to_string(answer.size()) + "\r\n\r\n" + answer);
    }

    std::mutex m_lock;
    Texts m_requests;
    ScriptedServer m_server{[this](int client) { Serve(client); }};
};

static Texts g_notices;                         // "a14 1 0": id, wParam, lParam

class XsiServices : public testing::Test {
protected:
    XsiServices()
    {
        configParser_Init();
        const auto set = [](const char* key, const std::string& value) {
            configParser_SetConfigString(configParser_GetAccountConfigName(key, 0), value);
        };
        set("AccountBroadsoftXSIServerType", "http");
        set("AccountBroadsoftXSIHostAddr", "127.0.0.1");
        set("AccountBroadsoftXSIPort", std::to_string(m_server.Port()));
        set("AccountBroadsoftXSIUserID", "ann@pbx");
        set("AccountBroadsoftXSIPassword", "secret");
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
    m_server.documents["services/CallingLineIDDeliveryBlocking"] =
        "<CallingLineIDDeliveryBlocking><active>true</active></CallingLineIDDeliveryBlocking>";
    EXPECT_TRUE(CLID_QueryAnonymousCallState(0));
    EXPECT_TRUE(Hears("a14 1 0"));
    EXPECT_TRUE(CLID_GetAnonymousCallState(0));

    m_server.Requests();
    EXPECT_TRUE(RO_SetRemoteOffice(true, "+49 30 & 1", 0));
    EXPECT_TRUE(Hears("a1e 1 0"));
    const Texts requests = m_server.Requests();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_THAT(requests[0], HasSubstr("PUT services/RemoteOffice "));
    EXPECT_THAT(requests[0], HasSubstr("+49 30 &amp; 1"));
    SRemoteOffice office;
    EXPECT_TRUE(RO_GetRemoteOfficeInfo(office, 0) && office.active);
}

TEST_F(XsiServices, Say_when_the_server_refuses_and_keep_what_was_known)
{
    m_server.refused = "PUT";
    const bool before = CLID_GetAnonymousCallState(0);
    EXPECT_TRUE(CLID_SetAnonymousCallState(!before, 0));
    EXPECT_TRUE(GuiThread::Until([] { return !g_notices.empty(); }));
    EXPECT_THAT(g_notices, ElementsAre(HasSubstr("a17 ")));
    EXPECT_EQ(CLID_GetAnonymousCallState(0), before);
}

TEST_F(XsiServices, Locations_that_ring_too_are_found_by_any_number_that_the_user_types)
{
    m_server.documents["services/BroadWorksAnywhere"] =
        "<BroadWorksAnywhere><locations><location><phoneNumber>0123</phoneNumber><active>true</active></location>"
        "</locations></BroadWorksAnywhere>";
    AnyWhere_SetLineID(0);
    AnyWhere_RequestAllLocationList();
    EXPECT_TRUE(Hears("a08 0 0"));
    EXPECT_TRUE(AnyWhere_CheckNumberExit("0123"));
    m_server.Requests();
    AnyWhere_RequestDeleteLocation("../../calls?x");
    EXPECT_TRUE(Hears("a0b 0 0"));
    EXPECT_THAT(m_server.Requests(), ElementsAre(HasSubstr("..%2F..%2Fcalls%3Fx")));
}

TEST_F(XsiServices, The_call_with_the_same_far_end_is_parked)
{
    m_server.documents["calls"] = "<Calls><call><callId>c1</callId></call><call><callId>c2</callId></call></Calls>";
    m_server.documents["calls/c1"] = "<Call><callId>c1</callId><remoteParty><userDN>tel:+49305</userDN></remoteParty></Call>";
    m_server.documents["calls/c2"] = "<Call><callId>c2</callId><remoteParty><userDN>tel:+49204</userDN></remoteParty></Call>";
    callPark_Init();
    callPark_CallPark(7, "5#1", "204", 0);
    Texts requests;
    EXPECT_TRUE(GuiThread::Until([&] {
        for (const std::string& request : m_server.Requests())
            requests.push_back(request);
        return !requests.empty() && requests.back().compare(0, 3, "PUT") == 0;
    }));
    EXPECT_EQ(requests.back().substr(0, 34), "PUT calls/c2/Park?address=5%231");

    m_server.documents["calls"] = "<Calls/>";
    callPark_CallPark(7, "", "204", 0);
    EXPECT_TRUE(Hears("a00 7 0"));
}
