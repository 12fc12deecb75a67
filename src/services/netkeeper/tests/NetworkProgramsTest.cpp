// The programs that a phone starts besides those for its address. Debian's real ones are used.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <fstream>
#include "Devices/netDeviceObject.h"
#include "NewPhone.h"
#include "Peer.h"
#include "RealPrograms.h"
#include "Servers.h"
#include "VirtualCable.h"

using testing::HasSubstr;

namespace {

class NetworkPrograms : public NewPhone {
protected:
    const RealPrograms programs;
    const std::unique_ptr<netDeviceObject> phone = CreateNetDevice();
};

std::string Tlv(char tag, const std::string& body)
{
    return std::string{tag, static_cast<char>(body.size())} + body;
}

// Queries the agent's location as a manager does; empty if no agent runs. One that is being killed does not answer.
std::string AskLocation(const std::string& community, uint16_t port)
{
    using namespace std::string_literals;
    const std::string location = Tlv(6, "\x2b\x06\x01\x02\x01\x01\x06\0"s) + Tlv(5, "");
    const std::string number = Tlv(2, "\0"s);
    const std::string request = Tlv(0x30, number + Tlv(4, community) +
                                          Tlv('\xa0', number + number + number + Tlv(0x30, Tlv(0x30, location))));
    const int manager = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const sockaddr_in agent{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
    const timeval patience{0, 100000};
    setsockopt(manager, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    EXPECT_EQ(connect(manager, reinterpret_cast<const sockaddr*>(&agent), sizeof agent), 0);
    char answer[500];
    ssize_t length = -1;
    errno = EAGAIN;
    for (int i = 0; i < 100 && length < 0 && errno == EAGAIN; ++i)
        if (send(manager, request.data(), request.size(), 0) > 0)
            length = recv(manager, answer, sizeof answer, 0);
    close(manager);
    return length < 0 ? "" : std::string(answer, static_cast<size_t>(length));
}
}

TEST_F(NetworkPrograms, The_SNMP_agent_runs_only_with_a_valid_community_and_manager)
{
    Configure("SNMP", "bEnable", "1");
    Configure("SNMP", "nPort", "16a");
    Configure("SNMP", "strServerName", "127.0.0.1");
    Configure("SNMP", "strCommunity", "public");
    phone->SetSnmp();
    EXPECT_THAT(AskLocation("public", 161), HasSubstr("Server Room"));
    const std::string file = ReadText("/etc/snmpd.conf");
    struct stat attributes;
    ASSERT_EQ(stat("/etc/snmpd.conf", &attributes), 0);
    EXPECT_EQ(attributes.st_mode & 0777, 0600u);

    const std::string tooLong(200, 'x');
    for (const char* community : {"two words", "\"x", "x\\", "", tooLong.c_str()}) {
        Configure("SNMP", "strCommunity", community);
        phone->SetSnmp();
        EXPECT_EQ(AskLocation("public", 161), "") << community;
        EXPECT_EQ(ReadText("/etc/snmpd.conf"), file) << community;
    }

    Configure("SNMP", "strCommunity", "public");
    for (const char* manager : {"", "0.0.0.0", "default", "0.0.0.0/0", "any host"}) {
        Configure("SNMP", "strServerName", manager);
        phone->SetSnmp();
        EXPECT_EQ(AskLocation("public", 161), "") << manager;
    }

    Configure("SNMP", "strServerName", "127.0.0.1");
    Configure("SNMP", "nPort", "1161");
    phone->SetSnmp();
    EXPECT_THAT(AskLocation("public", 1161), HasSubstr("Server Room"));
    Configure("SNMP", "bEnable", "0");
    phone->SetSnmp();
    EXPECT_EQ(AskLocation("public", 1161), "");
}

TEST_F(NetworkPrograms, The_VPN_client_connects)
{
    pathCreateDirectory("/config/openvpn");
    std::ofstream("/config/openvpn/vpn.cnf") << "dev null\nremote 127.0.0.1 1195\nlport 1194\nlog /tmp/vpn.log\n"
                                                "writepid /tmp/vpn.pid\n";
    const Process server({"openvpn", "--dev", "null", "--ping", "1", "--remote", "127.0.0.1", "1194", "--lport", "1195",
                          "--log", "/tmp/server.log"});
    pathCreateDirectory("/config/user");
    etlSetRegistryInt(layoutTable::userFile, "Settings", "VpnSwitch", 1);
    phone->SetVPN();
    EXPECT_TRUE(Eventually([] { return ReadText("/tmp/vpn.log").find("Sequence Completed") != std::string::npos; }))
        << ReadText("/tmp/vpn.log");
    EXPECT_EQ(system("kill $(cat /tmp/vpn.pid); rm -r /config/openvpn"), 0);
}

// The phone's client reads the phone's settings; here a script converts them for Debian's client.
TEST_F(NetworkPrograms, The_802_1X_client_logs_in)
{
    const VirtualCable cable;
    Configure("802.1X", "Network802_1XIdentity", "phone");
    Configure("802.1X", "Network802_1XMD5Passwd", "secret");
    std::ofstream("/tmp/eap_users") << "\"phone\" MD5 \"secret\"\n";
    std::ofstream("/tmp/hostapd.conf") << "interface=srv\ndriver=wired\nieee8021x=1\neap_server=1\n"
                                          "eap_user_file=/tmp/eap_users\nuse_pae_group_addr=1\n";
    cable.RunOnOtherHost("hostapd -B -P /tmp/hostapd.pid -f /tmp/hostapd.log /tmp/hostapd.conf");

    ASSERT_EQ(system("rm /boot/bin; mkdir /boot/bin"), 0);
    std::ofstream("/boot/bin/dot1x.exe") << R"sh(#!/bin/sh
value() { sed -n "s/^ *$1 *= *//p" "$file"; }
file=$5
printf 'ap_scan=0\nnetwork={\nkey_mgmt=IEEE8021X\neap=MD5\nidentity="%s"\npassword="%s"\neapol_flags=0\n}\n' \
    "$(value Network802_1XIdentity)" "$(value Network802_1XMD5Passwd)" >/tmp/client.conf
exec wpa_supplicant -D wired -P /tmp/client.pid "$1" "$2" "$3" "$4" /tmp/client.conf
)sh";
    ASSERT_EQ(chmod("/boot/bin/dot1x.exe", 0755), 0);
    phone->Set802dot1x();
    EXPECT_TRUE(Eventually([] { return ReadText("/tmp/hostapd.log").find("EAP-SUCCESS") != std::string::npos; }))
        << ReadText("/tmp/hostapd.log");
    EXPECT_EQ(system("kill $(cat /tmp/hostapd.pid /tmp/client.pid); rm -r /boot/bin; ln -s /phone/bin /boot/bin"), 0);
}
