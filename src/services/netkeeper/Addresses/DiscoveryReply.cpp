#include "DiscoveryReply.h"
#include <cstdio>
#include <cstring>
#include "Devices/DeviceFamily.h"
#include "NetSettings.h"
#include "etlIni.h"
#include "netkeeperLog.h"

namespace {

struct DiscoveryFrame {
    ether_arp arp;
    char firmware[18];
    char hardwareMark[3];
    char hardware[60];
    char end;
};
static_assert(sizeof(DiscoveryFrame) == 110);

ether_arp Header(int operation, uint32_t sender, const MacAddress& targetMac, uint32_t target)
{
    ether_arp arp{};
    arp.arp_hrd = htons(ARPHRD_ETHER);
    arp.arp_pro = htons(ETH_P_IP);
    arp.arp_hln = sizeof arp.arp_sha;
    arp.arp_pln = sizeof arp.arp_spa;
    arp.arp_op = htons(static_cast<uint16_t>(operation));
    memcpy(arp.arp_sha, OpenNetworkInfo()->mac, sizeof arp.arp_sha);
    memcpy(arp.arp_spa, &sender, sizeof sender);
    memcpy(arp.arp_tha, targetMac.data(), targetMac.size());
    memcpy(arp.arp_tpa, &target, sizeof target);
    return arp;
}

}

int SendDiscoveryReply(int socket, int operation, const std::string& interfaceName, uint32_t sender,
                       const MacAddress& targetMac, uint32_t target, const MacAddress& destination)
{
    if (socket < 0 || interfaceName.empty() || target == 0)
        return 0;
    DiscoveryFrame frame{};
    frame.arp = Header(operation, sender, targetMac, target);
    GetFirmwareVersionText().copy(frame.firmware, sizeof frame.firmware);
    memcpy(frame.hardwareMark, "HW_", sizeof frame.hardwareMark);
    GetHardwareVersionText().copy(frame.hardware, sizeof frame.hardware);
    NKPR_INFO(" Send ARP_PACKET_DISCOVERY !\n");
    if (SendArpFrame(socket, interfaceName, destination, &frame, sizeof frame) == 0)
        return 0;
    perror("send err");
    return 1;
}

const std::string& GetFirmwareVersionText()
{
    static const std::string text = [] {
        const std::string version(
            etlGetRegistryString(layoutTable::versionFile, "version", "FIRMWARE_VERSION", "0.0.0.0"));
        NKPR_INFO("acd: get FirmwareVer [%s]\n", version.c_str());
        return ("FW_" + version).substr(0, 19);
    }();
    return text;
}
