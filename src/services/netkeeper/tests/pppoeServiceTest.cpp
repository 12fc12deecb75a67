#include <gmock/gmock.h>
#include <sys/stat.h>
#include <fstream>
#include "Addresses/pppoeService.h"
#include "NewPhone.h"
#include "PasswordStore.h"
#include "RecordedCommands.h"
#include "Servers.h"
#include "System/SystemNetwork.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

constexpr const char *kDial = "/boot/bin/adsl-connect (in the background)", *kSecrets = "/etc/ppp/chap-secrets";

class Pppoe : public NewPhone {
protected:
    Pppoe()
    {
        for (const char* folder : {"/config/user", "/etc/ppp"})
            pathCreateDirectory(folder);
        std::ofstream("/etc/ppp/pppoe.conf") << "ETH='eth0'\nUSER='old'\n";
        std::ofstream("/etc/ppp/options") << "# name nobody\nlock\n";
        std::ofstream(kSecrets) << "old";
        chmod(kSecrets, 0644);
        info->link = 1;
        info->wanType = WAN_PPPOE;
    }
    ~Pppoe() override
    {
        info->wanType = WAN_DHCP;
        info->ipv4State = ADDRESS_INITIAL;
        unlink(layoutTable::userFile);
    }
    void Login(const char* user, const char* password)
    {
        Configure("Network", "strPPPoEUser", user);
        Configure("Network", "strPPPoEPin", password);
    }

    const RecordedCommands commands;
    NetworkInfo* const info = OpenNetworkInfo();
    pppoeService service;
};
}

TEST_F(Pppoe, Writes_the_login_to_the_PPP_files_and_dials)
{
    Login("bob@isp", "secret");
    service.CreateService();
    EXPECT_THAT(commands.Take(),
                ElementsAre("killall -9 pptpd", "killall -9 pppoe", "killall -9 pppd", "/sbin/iptables -t nat -F",
                            "/sbin/ifconfig ppp0 down", "/sbin/ifconfig ppp0 0.0.0.0", kDial));
    EXPECT_EQ(ReadText("/etc/ppp/pap-secrets"), "\"bob@isp\" * \"secret\" *");
    EXPECT_EQ(ReadText("/etc/ppp/pppoe.conf"), "ETH='eth0'\nUSER='bob@isp'\n");
    EXPECT_EQ(ReadText("/etc/ppp/options"), "# name nobody\nlock\nname \"bob@isp\"\n");
    struct stat secrets;
    ASSERT_EQ(stat(kSecrets, &secrets), 0);
    EXPECT_EQ(secrets.st_mode & 0777, 0600u);
    EXPECT_EQ(info->ipv4State, ADDRESS_PENDING);

    service.OnCableConnected(0);
    EXPECT_THAT(commands.Take(), Contains(kDial)) << "the release has ended the first connection";
}

TEST_F(Pppoe, Special_characters_in_the_login_are_escaped_for_pppd_and_the_shell)
{
    Login("a'b; touch /tmp/run $(id)", "x \"#\\ y");
    service.CreateService();
    EXPECT_EQ(ReadText(kSecrets), "\"a'b; touch /tmp/run $(id)\" * \"x \\\"#\\\\ y\" *");
    EXPECT_EQ(system("test \"$(. /etc/ppp/pppoe.conf; echo \"$USER\")\" = \"a'b; touch /tmp/run \\$(id)\""), 0);
    EXPECT_FALSE(pathFileExist("/tmp/run"));
}

TEST_F(Pppoe, Decrypts_the_stored_password)
{
    char stored[256];
    ASSERT_EQ(pw_data_encrypt("line\nend", stored), 1);
    etlSetRegistryInt(layoutTable::userFile, "PhoneSetting", "EnLock", 1);
    Login("bob", stored);
    service.CreateService();
    EXPECT_THAT(commands.Take(), Not(Contains(kDial))) << "a line end would begin another entry";

    ASSERT_EQ(pw_data_encrypt(std::string(160, 'x').c_str(), stored), 1);
    Login("bob", stored);
    service.CreateService();
    EXPECT_EQ(ReadText(kSecrets), "\"bob\" * \"" + std::string(159, 'x') + "\" *");

    Login("bob", "typed since");
    ASSERT_EQ(system("rm -r /etc/ppp"), 0);
    service.CreateService();
    EXPECT_EQ(ReadText(kSecrets), "\"bob\" * \"typed since\" *");
}

TEST_F(Pppoe, Does_not_dial_without_a_cable)
{
    info->link = 0;
    service.CreateService();
    EXPECT_THAT(commands.Take(), Not(Contains(kDial)));
    EXPECT_EQ(ReadText(kSecrets), "old");
}
