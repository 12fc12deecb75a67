#include <gtest/gtest.h>
#include <string>
#include "DeviceLib.h"
#include "NetworkFileActionDownloadHelper.h"
#include "Peer.h"
#include "RunningAction.h"
#include "Servers.h"
#include "TaskActionThreadManager.h"
#include "configParser.h"
#include "etlIni.h"
#include "etlMsgHandler.h"
#include "fetch.h"
#include "jobrunner.h"
#include "messages.h"

using namespace NS_TA;

TEST(Urls, URLs_are_split_and_their_login_is_removed)
{
    const struct { const char *url, *expected; } cases[] = {
        {"ftp://ann@host:2121/a/b@c", "host 2121 a/b@c"},
        {"tftp://[fe80::1]:6900/x", "fe80::1 6900 x"},
        {"ftp://[fe80::1]", "fe80::1 21 "},
        {"host/a@b:c", "host 21 a@b:c"},
        {"http://host?a@b", "host 21 ?a@b"},
    };
    for (const auto& c : cases) {
        const UrlParts parts = ParserURLPath(c.url, 21);
        EXPECT_EQ(parts.host + " " + std::to_string(parts.port) + " " + parts.path, c.expected);
    }
    const struct { const char *url, *expected; } logins[] = {
        {"http://ann:s:cr@t@host/a@b", "http://host/a@b ann s:cr@t"},
        {"http://ann%40home:s%2Fcr%3At@host", "http://host ann@home s/cr:t"},
        {"http://host/a:b@c", "http://host/a:b@c - -"},
        {"http://host?a:b@c", "http://host?a:b@c - -"},
    };
    for (const auto& c : logins) {
        std::string url = c.url, user = "-", password = "-";
        EXPECT_EQ(TakeLogin(url, user, password), user != "-");
        EXPECT_EQ(url + " " + user + " " + password, c.expected);
    }
}

// Runs the action synchronously. Returns its error type and the content.
static std::string Ran(CNetworkFileAction& action)
{
    TaskAction_ExecAction(&action);
    return std::to_string(action.GetTaskActionErrorType()) + " " + action.GetFileContent();
}

static void Serve(int client, const std::string& body)
{
    ScriptedServer::Hear(client, "\r\n\r\n");
    const std::string length = std::to_string(body.size());
    ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: " + length + "\r\n\r\n" + body);
}

TEST(NetworkActions, Only_a_complete_download_replaces_the_saved_file)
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
        empty("/tmp/saved", server.Url("/empty")), other("/tmp/saved", "sftp://host/file"),
        large("/tmp/saved", server.Url("/whole"));
    EXPECT_EQ(Ran(broken), "80 ");
    EXPECT_EQ(ReadText("/tmp/saved"), "old");
    EXPECT_EQ(Ran(whole), "0 fresh");
    EXPECT_EQ(Ran(empty), "45 ");
    EXPECT_EQ(ReadText("/tmp/saved"), "");
    EXPECT_EQ(Ran(other), "22 ");
    large.SetLargestFile(4);
    EXPECT_EQ(Ran(large), "24 ");
    EXPECT_NE(system("ls /tmp/saved.*"), 0);            // no temporary file is left
}

TEST(NetworkActions, Transfers_are_aborted_when_the_workers_shut_down)
{
    std::atomic<bool> asked{false};
    ScriptedServer server([&](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        asked = true;
        ScriptedServer::WaitForClose(client);
    });
    const SilentNameServer names;
    const auto load = [](const std::string& url) {
        auto* action = CreateObject<CNetworkFileAction>("/tmp/none", url);
        action->SetSync(false);
        EXPECT_TRUE(TaskAction_ExecAction(action));
        return action;
    };
    CNetworkFileAction* const actions[] = {load(server.Url()), load("http://nowhere.test/")};
    ASSERT_TRUE(Eventually([&] { return asked && names.IsAsked(); }));
    const auto start = std::chrono::steady_clock::now();
    CTaskActionThreadManager::RemoveInstance();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));      // less than the time-out
    for (CNetworkFileAction* action : actions) {
        EXPECT_FALSE(action->IsOperationSucceed());
        action->Release();
    }
}

TEST(NetworkActions, Cancelled_transfers_free_their_workers_at_once)
{
    std::atomic<bool> asked{false}, othersCome{false};
    ScriptedServer server([&](int client) {
        if (ScriptedServer::Hear(client, "\r\n\r\n").find("/other") != std::string::npos) {
            othersCome = true;
            return;
        }
        asked = true;
        ScriptedServer::WaitForClose(client);
    });
    const auto load = [&](const char* path) {
        return StartAction(CreateObject<CNetworkFileAction>("/tmp/none", server.Url(path)), nullptr);
    };
    std::vector<RunningAction<CNetworkFileAction>> actions;
    for (int worker = 0; worker < 5; ++worker)
        actions.push_back(load("/slow"));
    ASSERT_TRUE(Eventually([&] { return asked.load(); }));
    const auto start = std::chrono::steady_clock::now();
    actions.clear();
    const auto other = load("/other");
    EXPECT_TRUE(Eventually([&] { return othersCome.load(); }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));      // less than the time-out
}

TEST(NetworkActions, Parallel_downloads_to_the_same_file_do_not_mix)
{
    const std::string big(400000, 'b'), small(1000, 's');
    const ScriptedServer servers[] = {ScriptedServer([&](int client) { Serve(client, big); }),
                                      ScriptedServer([&](int client) { Serve(client, small); })};
    std::vector<std::thread> phones;
    for (const ScriptedServer& server : servers)
        phones.emplace_back([&server] {
            for (int i = 0; i < 50; ++i) {
                CNetworkFileAction action("/tmp/shared", server.Url());
                EXPECT_TRUE(TaskAction_ExecAction(&action));
            }
        });
    for (std::thread& phone : phones)
        phone.join();
    const std::string last = ReadText("/tmp/shared");
    EXPECT_TRUE(last == big || last == small);
}

TEST(NetworkActions, Files_can_be_transferred_with_HTTP_FTP_and_TFTP_servers)
{
    for (const char* folder : {"/tmp/www", "/tmp/www/upload"})
        mkdir(folder, 0777);
    WriteText("/tmp/www/file", "text");
    WriteText("/tmp/www/a file", "text");
    WriteText("/tmp/body", "sent");
    ASSERT_EQ(system("cd /tmp && openssl req -x509 -nodes -newkey ec -pkeyopt ec_paramgen_curve:P-256 "
                     "-subj /CN=127.0.0.1 -keyout key.pem -out own.pem 2>openssl.log"), 0);
    WriteText("/tmp/nginx.conf", R"(
        user root; daemon off; pid /tmp/nginx.pid; error_log /tmp/nginx.log;
        events {}
        http {
            access_log off; root /tmp/www; client_body_temp_path /tmp/n1; proxy_temp_path /tmp/n2;
            fastcgi_temp_path /tmp/n3; uwsgi_temp_path /tmp/n4; scgi_temp_path /tmp/n5;
            ssl_certificate /tmp/own.pem; ssl_certificate_key /tmp/key.pem;
            server {
                listen 8080; listen 8443 ssl;
                location /upload { dav_methods PUT DELETE; }
                location /moved { return 302 ftp://ann:secret@127.0.0.1:2121/file; }
            }
        })");
    const ServerProgram nginx({"nginx", "-c", "/tmp/nginx.conf"}, 8080);
    const ServerProgram ftp({"env", "PYTHONPATH=/servers/usr/lib/python3/dist-packages", "python3", "-m", "pyftpdlib",
                             "-d", "/tmp/www", "-u", "ann", "-P", "secret"}, 2121);
    const ServerProgram tftp({"dnsmasq", "-d", "-C", "/dev/null", "--port=0", "--enable-tftp",
                              "--tftp-root=/tmp/www"}, 69, ServerProgram::UDP);
    const auto load = [](const std::string& url) {
        CNetworkFileAction action("/tmp/received", url);
        return Ran(action);
    };
    EXPECT_EQ(load("http://127.0.0.1:8080/file"), "0 text");
    EXPECT_EQ(load("http://127.0.0.1:8080/none"), "404 ");
    EXPECT_EQ(load("FTP://ann:secret@127.0.0.1:2121/a%20file"), "0 text");
    EXPECT_EQ(load("ftp://ann:wrong@127.0.0.1:2121/file"), "401 ");
    EXPECT_EQ(load("tftp://127.0.0.1/a%20file"), "0 text");

    CNetworkFileAction moved("/tmp/received", "http://127.0.0.1:8080/moved");
    EXPECT_EQ(Ran(moved), "302 ");
    std::string target;
    moved.GetRedirectURL(target);
    EXPECT_EQ(target, "ftp://ann:secret@127.0.0.1:2121/file");

    EXPECT_EQ(load("https://127.0.0.1:8443/file"), "23 ");      // signed by an unknown authority
    ASSERT_EQ(dl_install_ca("/tmp/own.pem"), 0);
    EXPECT_EQ(load("https://127.0.0.1:8443/file"), "0 text");
    EXPECT_EQ(load("https://localhost:8443/file"), "23 ");      // not the name in the certificate
    configParser_SetConfigInt("HTTPSTrustCertificates", 0);
    EXPECT_EQ(load("https://localhost:8443/file"), "0 text");
    configParser_SetConfigInt("HTTPSTrustCertificates", 1);

    CNetworkFileAction upload("/tmp/body", "https://127.0.0.1:8443/upload/file");
    upload.SetRead(false);
    upload.SetPut(true);
    EXPECT_EQ(Ran(upload), "0 ");
    EXPECT_EQ(ReadText("/tmp/www/upload/file"), "sent");
    upload.SetDelete(true);
    EXPECT_EQ(Ran(upload), "0 ");
    EXPECT_FALSE(Exists("/tmp/www/upload/file"));
}

TEST(NetworkActions, An_upload_sends_exactly_the_announced_bytes_and_no_login_in_the_URL)
{
    WriteText("/tmp/body", std::string("the end\0of text", 15));
    const std::string path = "/" + std::string(600, 'p');
    std::string request;
    {
        ScriptedServer server([&](int client) {
            request = ScriptedServer::Hear(client, "\r\n\r\n") + ScriptedServer::Hear(client, "end");
            ScriptedServer::Say(client, "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
        });
        std::string url = server.Url(path);
        url.insert(7, "ann:secret@");
        CNetworkFileAction action("/tmp/body", url);
        action.SetRead(false);
        action.SetPut(true);
        EXPECT_EQ(Ran(action), "404 ");
        EXPECT_EQ(action.GetUserName(), "ann");
    }
    EXPECT_EQ(request.find("PUT " + path + " HTTP/1.1\r\n"), 0u) << request;
    EXPECT_NE(request.find("Content-Length:7\r\n"), std::string::npos) << request;
    EXPECT_EQ(request.find("secret"), std::string::npos);
}

TEST(NetworkActions, User_agent_and_alert_ringtones_follow_the_settings)
{
    configParser_SetConfigString("HttpUserAgent", "$MAC_NO_COLON $MAC $MAC");
    CTaskActionThreadManager::RemoveInstance();         // the next instance reads the setting
    std::string request;
    {
        ScriptedServer server([&](int client) { request = ScriptedServer::Hear(client, "\r\n\r\n"); });
        CNetworkFileAction action("/tmp/none", server.Url());
        EXPECT_EQ(Ran(action), "80 ");
    }
    const std::string agent = std::string(netGetMACText(0)) + " " + std::string(netGetMACText(':')) + " $MAC\r\n";
    EXPECT_NE(request.find("User-Agent: " + agent), std::string::npos) << request;

    const auto ring = [] {
        CRingFileAction alert("");
        alert.SetExtraInfo("Friends");
        TaskAction_ExecAction(&alert);
        return alert.GetRingIndex();
    };
    EXPECT_EQ(ring(), -1);
    etlSetRegistryString("/config/user/user.ini", "AlertInfo9", "Text", "friends");
    etlSetRegistryInt("/config/user/user.ini", "AlertInfo9", "Ringer", 4);
    msgObject other(BROAD_MSG_CONFIG_CHANGE, ST_RING, 0), changed(BROAD_MSG_CONFIG_CHANGE, ST_DISTINCTIVE_RING, 0);
    EXPECT_EQ(EtlMsgHandler_GuiThread()->TryThreadMessage(other), 0);      // not consumed
    EXPECT_EQ(ring(), -1);
    EtlMsgHandler_GuiThread()->TryThreadMessage(changed);
    EXPECT_EQ(ring(), 4);
}

TEST(UrlCheck, A_URL_passes_the_check_only_if_the_server_answers_OK)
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

    std::string request;
    {
        ScriptedServer server([&](int client) { request = ScriptedServer::Hear(client, "\r\n\r\n"); });
        check("", server.Url("/a b\r\nX: y"));
    }
    EXPECT_EQ(request.find("GET /a%20b%0D%0AX:%20y HTTP/1.0\r\n"), 0u) << request;
}
