#include "VpnFile.h"
#include <gtest/gtest.h>
#include <filesystem>
#include "Files.h"

TEST(VpnFile, Options_that_run_programs_or_open_other_files_are_forbidden)
{
    std::filesystem::create_directory("/tmp/tunnel");
    const struct { std::string text, forbidden; } kFiles[] = {
        {"\xEF\xBB\xBF" "client\r\n; up x.sh\r\nremote vpn.test 1194\r\nsetenv opt block-outside-dns\r\n"
         "<ca>\r\nplugin\r\n</ca>\r\n", ""},
        {"client\n  --up x.sh\n", "up"},
        {"\xEF\xBB\xBF" "plugin x.so\n", "plugin"},
        {"setenv opt plugin x.so\n", "plugin"},
        {"setenv LD_PRELOAD x.so\n", "setenv"},
        {"setenv FORWARD_COMPATIBLE 1\nscript-security 1\nscript-security 2\n", "script-security"},
        {"setenv opt script-security\n", "script-security"},
        {"\"up\" x.sh\n", "\"up\""},
        {"log /config/data/htpasswd\n", "log"},
        {"cd /config/openvpn/\nauth-user-pass keys/login.txt\nca /etc/ssl/certs/ca-certificates.crt\n", ""},
        {"auth-user-pass \"/config/data/htpasswd\"\n", "auth-user-pass"},
        {"http-proxy proxy.test 80 keys/../../data/htpasswd basic\n", "http-proxy"},
        {"cd /config/data\nauth-user-pass htpasswd\n", "cd"},
        {"<connection>\nup x.sh\n</connection>\n", "<connection>"},
        {"<ca>\n" + std::string(255, ' ') + "</ca>\nup x.sh\n</ca>\n", std::string(20, ' ')},    // two lines to OpenVPN
    };
    for (const auto& file : kFiles) {
        WriteText("/tmp/tunnel/vpn.cnf", file.text);
        EXPECT_EQ(ForbiddenInVpn("/tmp/tunnel"), file.forbidden) << file.text;
    }
}

TEST(VpnFile, An_uploaded_file_must_not_prompt_for_a_password)
{
    std::filesystem::create_directory("/tmp/tunnel");
    for (const auto& [text, forbidden] : {std::pair("client\nauth-user-pass # login\n", "auth-user-pass"),
                                          {"askpass", "askpass"}, {"auth-user-pass login.txt\nask", "ask"}}) {
        WriteText("/tmp/tunnel/vpn.cnf", text);
        EXPECT_EQ(ForbiddenInVpn("/tmp/tunnel", true), forbidden) << text;
    }
}
