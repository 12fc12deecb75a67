#include <gtest/gtest.h>
#include "FetchServers.h"
#include "Md5.h"
#include "TestCertificates.h"

namespace {

struct Answer {
    int code = 0;
    std::string body;
};

Answer Read(const std::string& url, size_t most = 1 << 20, const std::string& sent = "")
{
    dl_url_info info{DL_HTTP_GET, url.c_str(), "ann", "secret", nullptr, nullptr, sent.c_str()};
    dl_http_handle* handle = nullptr;
    dl_error_info error{};
    char redirected[DL_URL_BUFFER_SIZE];
    Answer answer;
    if (dl_http_open(&handle, &info, redirected, &error) == 0) {
        std::vector<char> piece(10000);
        for (int got; answer.body.size() < most &&
                      (got = dl_http_read(handle, piece.data(), unsigned(piece.size()), &error)) > 0;)
            answer.body.append(piece.data(), size_t(got));
        dl_http_close(handle);
    }
    answer.code = error.code;
    return answer;
}

class HttpServers : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        SetNumber(DL_OPTIONS_TIMEOUT, 5);
        SetNumber(DL_OPTIONS_MAX_REDIRECT, 5);
        SetNumber(DL_OPTIONS_AUTH_TIMES, 1);
        SetNumber(DL_OPTIONS_USEIPV6, 1);
        SetNumber(DL_OPTIONS_SSL_TRUST, 0);
        mkdir("/tmp/www", 0755);
        mkdir("/tmp/www/private", 0755);
        WriteText("/tmp/www/private/file", "for ann");
        WriteText("/tmp/www/large", std::string(300000, 'x'));
    }
};

}

TEST_F(HttpServers, Downloads_from_nginx_over_HTTP_and_HTTPS)
{
    WriteText("/tmp/users", "ann:{PLAIN}secret\n");
    WriteText("/tmp/www/huge", "");
    ASSERT_EQ(truncate("/tmp/www/huge", (4ll << 30) + 7), 0);
    const TestCertificate certificate({"127.0.0.1"});
    WriteText("/tmp/nginx.pem", certificate.Pem() + certificate.Key());
    WriteText("/tmp/nginx.conf", R"(
        user root; daemon off; pid /tmp/nginx.pid; error_log /tmp/nginx.log;
        events {}
        http {
            access_log off; root /tmp/www;
            ssl_certificate /tmp/nginx.pem; ssl_certificate_key /tmp/nginx.pem;
            client_body_temp_path /tmp/n1; proxy_temp_path /tmp/n2; fastcgi_temp_path /tmp/n3;
            uwsgi_temp_path /tmp/n4; scgi_temp_path /tmp/n5;
            server {
                listen 8080; listen [::1]:8080; listen 8443 ssl; listen [::1]:8443 ssl;
                location /chunked/ { alias /tmp/www/; ssi on; ssi_types *; }
                location /leaving/ { return 302 http://127.0.0.1:8080/private/file; }
                location /moved/ { return 302 https://$host:8443/private/file; }
                location /private/ { auth_basic phones; auth_basic_user_file /tmp/users; }
            }
        })");
    const ServerProgram nginx({"nginx", "-c", "/tmp/nginx.conf"}, 8080);
    const auto visit = [](const std::string& site) {
        EXPECT_EQ(Read(site + "/large").body, std::string(300000, 'x'));
        EXPECT_EQ(Read(site + "/chunked/large").body, std::string(300000, 'x'));
        EXPECT_EQ(Read(site + "/moved/").body, "for ann");
        EXPECT_EQ(Read(site + "/none").code, 404);
        EXPECT_EQ(Read(site + "/huge").body.size(), 1050000u); // not 7, the size modulo 4 GiB
    };
    std::vector<std::thread> phones;
    for (const char* site : {"http://127.0.0.1:8080", "http://[::1]:8080", "https://127.0.0.1:8443"})
        phones.emplace_back(visit, site);
    for (std::thread& phone : phones)
        phone.join();
    EXPECT_EQ(Read("http://127.0.0.1:8080/leaving/").body, "for ann");
    EXPECT_EQ(Read("https://127.0.0.1:8443/leaving/").code, DL_ERR_AUTH); // no password in the clear
}

TEST_F(HttpServers, Answers_the_digest_challenges_of_apache_before_and_after_a_redirect)
{
    WriteText("/tmp/digest", "ann:phones:" + CMd5::Of("ann:phones:secret") + "\n");
    std::string modules;
    for (const std::string name :
         {"mpm_event", "authn_core", "authn_file", "authz_core", "authz_user", "auth_digest", "alias"})
        modules += "LoadModule " + name + "_module /servers/usr/lib/apache2/modules/mod_" + name + ".so\n";
    WriteText("/tmp/apache.conf", modules + R"(
        ServerRoot /tmp
        ServerName localhost
        Listen 8081
        PidFile /tmp/apache.pid
        ErrorLog /tmp/apache.log
        DocumentRoot /tmp/www
        <Location /private>
            AuthType Digest
            AuthName phones
            AuthUserFile /tmp/digest
            Require valid-user
        </Location>
        <Location /private/old>
            Redirect /private/old http://127.0.0.1:8081/private/file
        </Location>)");
    // Apache refuses to serve as root.
    const ServerProgram apache(
        {"unshare", "-U", "--map-user=33", "--map-group=33", "apache2", "-X", "-f", "/tmp/apache.conf"}, 8081);
    EXPECT_EQ(Read("http://127.0.0.1:8081/private/file").body, "for ann");
    EXPECT_EQ(Read("http://127.0.0.1:8081/private/old").body, "for ann");
}

TEST_F(HttpServers, A_TLS_connection_that_ends_without_close_notify_is_an_error)
{
    const TestCertificate certificate({"127.0.0.1"});
    WriteText("/tmp/tls.pem", certificate.Pem() + certificate.Key());
    const struct {
        std::string answer, goodbye;
        int code;
    } cases[] = {{"HTTP/1.1 200 OK\r\n\r\nhello", "yes", 0},
                 {"HTTP/1.1 200 OK\r\n\r\nhel", "", DL_ERR_READ},
                 {"", "", DL_ERR_SEND}};
    for (const auto& each : cases) {
        const ScriptedServer server([&](int socket) {
            const TlsContext context(SSL_CTX_new(TLS_server_method()));
            SSL_CTX_use_certificate_file(context.get(), "/tmp/tls.pem", SSL_FILETYPE_PEM);
            SSL_CTX_use_PrivateKey_file(context.get(), "/tmp/tls.pem", SSL_FILETYPE_PEM);
            const TlsSession session(SSL_new(context.get()));
            SSL_set_fd(session.get(), socket);
            SSL_accept(session.get());
            if (each.answer.empty())
                return;
            char request[4096];
            SSL_read(session.get(), request, sizeof request);
            SSL_write(session.get(), each.answer.data(), int(each.answer.size()));
            if (!each.goodbye.empty())
                SSL_shutdown(session.get());
        });
        const std::string body(each.answer.empty() ? 8 << 20 : 0, 'x');
        EXPECT_EQ(Read("https://127.0.0.1:" + std::to_string(server.Port()), 1 << 20, body).code, each.code);
    }
}

TEST_F(HttpServers, Downloads_from_lighttpd_with_a_digest_login)
{
    WriteText("/tmp/plain", "ann:secret\n");
    WriteText("/tmp/lighttpd.conf", R"(
        server.document-root = "/tmp/www"
        server.port = 8082
        server.modules = ("mod_auth", "mod_authn_file", "mod_redirect")
        auth.backend = "plain"
        auth.backend.plain.userfile = "/tmp/plain"
        auth.require = ("/private/" => ("method" => "digest", "realm" => "phones", "require" => "valid-user"))
        index-file.names = ("file")
        url.redirect = ("^/moved/" => "//127.0.0.1:8082/private/file")
    )");
    const ServerProgram lighttpd({"lighttpd", "-D", "-m", "/servers/usr/lib/lighttpd", "-f", "/tmp/lighttpd.conf"},
                                 8082);
    EXPECT_EQ(Read("http://127.0.0.1:8082/large").body, std::string(300000, 'x'));
    EXPECT_EQ(Read("http://127.0.0.1:8082/moved/").body, "for ann");
    EXPECT_EQ(Read("http://127.0.0.1:8082/private").body, "for ann"); // redirects to "/private/"
}
