#include <gtest/gtest.h>
#include <string>
#include "NetworkFileActionDownloadHelper.h"
#include "Servers.h"
#include "jobrunner.h"

using namespace NS_TA;

TEST(Urls, Are_split_and_lose_their_login)
{
    const struct { const char *url, *expected; } cases[] = {
        {"ftp://ann:s:cret@host:2121/a/b@c", "ann|s:cret|host|2121|a/b@c"},
        {"tftp://[fe80::1]:6900/x", "||fe80::1|6900|x"},
        {"ftp://host", "||host|21|"},
        {"host/a@b:c", "||host|21|a@b:c"},
    };
    for (const auto& c : cases) {
        UrlParts p;
        EXPECT_TRUE(ParserURLPath(c.url, "21", p));
        EXPECT_EQ(p.user + "|" + p.password + "|" + p.host + "|" + p.port + "|" + p.path, c.expected);
    }
    CNetworkFileActionDownloadHelper helper;
    helper.remotePath = "http://ann:secret@host/a@b";
    EXPECT_TRUE(helper.ParseUserInfoFromURL());
    EXPECT_EQ(helper.remotePath + helper.user + helper.password, "http://host/a@bannsecret");
    helper.remotePath = "http://host/a:b@c";
    EXPECT_FALSE(helper.ParseUserInfoFromURL());
}

// Runs the action in place: its error type, and the content.
static std::string Ran(CNetworkFileAction& action)
{
    TaskAction_ExecAction(&action);
    return std::to_string(action.GetTaskActionErrorType()) + " " + action.GetFileContent();
}

TEST(NetworkActions, Replace_the_saved_file_only_by_a_whole_one)
{
    ScriptedServer server([](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        const bool whole = request.find("/whole") != std::string::npos;
        const bool empty = request.find("/empty") != std::string::npos;
        ScriptedServer::Say(client, std::string("HTTP/1.1 200 OK\r\nContent-Length: ") + (empty ? "0" : "5") +
                                        "\r\n\r\n" + (whole ? "fresh" : empty ? "" : "fr"));
    });
    WriteText("/tmp/saved", "old");
    CNetworkFileAction broken("/tmp/saved", server.Url("/broken")), whole("/tmp/saved", server.Url("/whole")),
        empty("/tmp/saved", server.Url("/empty")), other("/tmp/saved", "sftp://host/file");
    EXPECT_EQ(Ran(broken), "80 ");
    EXPECT_EQ(ReadText("/tmp/saved"), "old");
    EXPECT_EQ(Ran(whole), "0 fresh");
    EXPECT_EQ(Ran(empty), "45 ");
    EXPECT_EQ(ReadText("/tmp/saved"), "");
    EXPECT_EQ(Ran(other), "22 ");
    EXPECT_FALSE(Exists("/tmp/saved.part"));
}

TEST(NetworkActions, Post_what_they_announce_and_keep_the_login_out_of_the_address)
{
    std::string request;
    std::mutex lock;
    ScriptedServer server([&](int client) {
        std::lock_guard guard(lock);
        request = ScriptedServer::Hear(client, "\r\n\r\n") + ScriptedServer::Hear(client, "end");
        ScriptedServer::Say(client, "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    });
    WriteText("/tmp/body", std::string("the end\0of text", 15));
    const std::string path = "/" + std::string(600, 'p');
    std::string url = server.Url(path);
    url.insert(7, "ann:secret@");
    CNetworkFileAction action("/tmp/body", url);
    action.SetRead(false);
    action.SetPut(true);
    EXPECT_EQ(Ran(action), "404 ");
    EXPECT_EQ(action.GetUserName(), "ann");
    std::lock_guard guard(lock);
    EXPECT_EQ(request.find("PUT " + path + " HTTP/1.1\r\n"), 0u) << request;
    EXPECT_NE(request.find("Content-Length:7\r\n"), std::string::npos) << request;
    EXPECT_EQ(request.find("secret"), std::string::npos);
}

TEST(UrlCheck, Tells_OK_from_everything_else)
{
    const auto check = [](const std::string& answer, std::string url = "") {
        ScriptedServer server([=](int client) {
            ScriptedServer::Hear(client, "\r\n\r\n");
            ScriptedServer::Say(client, answer);
        });
        CNetworkFileAction action("/tmp/none", url.empty() ? server.Url() : url);
        action.SetCheckUrl(true);
        EXPECT_TRUE(TaskAction_ExecAction(&action));
        return static_cast<int>(action.GetTaskActionErrorType());
    };
    const std::string good = "HTTP/1.0 200 OK\r\n";
    EXPECT_EQ(check(good + "Content-Length: 5\r\n\r\n\xEF\xBB\xBFOK"), TA_SUCCESS);
    EXPECT_EQ(check(good + "content-length:3\r\n\r\nNOK"), TA_URL_NOT_OK);
    EXPECT_EQ(check(good + "Content-Length: 3\r\n\r\nOK\n"), TA_URL_OTHER_ANSWER);
    EXPECT_EQ(check(good + "Content-Length: 999999999\r\n\r\nOK"), TA_URL_NO_ANSWER);
    EXPECT_EQ(check(good + "Content-Type: " + std::string(9000, 'x')), TA_URL_NO_ANSWER);
    EXPECT_EQ(check("garbage\r\n"), TA_URL_NO_ANSWER);
    EXPECT_EQ(check("", "HTTP://127.0.0.1/"), TA_URL_NO_ANSWER);
}
