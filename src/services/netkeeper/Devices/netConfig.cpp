/*
 * Sends requests to the Ethernet and switch drivers by private ioctls, and to the kernel for
 * 802.1Q interfaces. RunPortCommand looks a command up in kPortCommands, lets Fill check and pack
 * the values, and passes the block to AskDriver. The functions for the m5x use AskEth0 with
 * command numbers of their own, and named switch commands go through AskSwitch. A VLAN needs both
 * sides, the kernel interface and the driver: SetSwitchVlan does the kernel first,
 * m5x_net_set_vlan the driver first.
 */
#include "netConfig.h"
#include <linux/if_vlan.h>
#include <linux/sockios.h>
#include <net/if.h>
#include <sys/ioctl.h>
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include "FindRow.h"
#include "etlSocket.h"
#include "kdev.h"
#include "netkeeperLog.h"

namespace {

// Ids out of range are refused, priorities are cut to three bits, and a NUMBER passes unchecked.
enum FIELD_KIND { NUMBER, PRIORITY, VLAN_ID, VLAN_ID_OR_NONE };
struct Field {
    // Must be a multiple of 4, as Fill divides it by 4: 12 is words[3], and 56, the largest in the
    // table, is words[14], the last.
    size_t offset;      // bytes
    FIELD_KIND kind;
};

// One row for each command that RunPortCommand accepts. The order of the fields is the order in
// which callers must give the values.
const struct PortCommand {
    int id;
    bool tellsPort, takesMac;
    // 12 means that the answer is in words[3] to words[6], 24 that it is in words[6] to words[9].
    size_t answers;      // offset of the four words of its answer; 0: none
    int failure;         // its number in the log; 0: the caller logs it
    std::vector<Field> fields;
} kPortCommands[] = {
    { 1, true,  false,  0,  0, {{12, NUMBER}, {16, NUMBER}, {20, NUMBER}}},                   // link mode
    { 2, true,  false, 12,  0, {}},                                                           // status
    { 3, true,  false,  0,  0, {{12, NUMBER}, {32, NUMBER}, {36, NUMBER}, {40, NUMBER}}},     // VLAN
    { 9, true,  false,  0,  7, {}},
    {10, true,  false,  0,  8, {{12, NUMBER}, {28, NUMBER}}},                                 // QoS
    {11, false, false,  0,  9, {{12, NUMBER}}},                                               // 802.1X
    {12, false, true,   0, 10, {{12, VLAN_ID_OR_NONE}, {24, PRIORITY}, {40, NUMBER}, {52, PRIORITY}}},
    {13, true,  true,   0, 11, {{12, VLAN_ID_OR_NONE}, {44, NUMBER}, {48, NUMBER}, {56, NUMBER}}},
    {15, false, true,   0, 12, {{12, VLAN_ID_OR_NONE}}},
    {17, false, false,  0, 13, {{12, VLAN_ID}, {24, PRIORITY}, {28, PRIORITY}, {32, PRIORITY}, {36, PRIORITY}}},
    {18, false, false,  0, 14, {{12, VLAN_ID}}},
    {19, false, false, 24, 15, {{12, VLAN_ID}}},
    {20, false, false,  0, 16, {{24, PRIORITY}, {28, PRIORITY}, {32, PRIORITY}, {36, PRIORITY}}},
    {21, true,  false,  0, 17, {}},
};

// What the drivers read: a command, its port, and what the command needs. "eth0" of the m5x reads the first words only.
struct DriverBlock {
    // The command is in words[0]. RunPortCommand puts the port in words[2], the functions for the
    // m5x in words[1].
    int32_t words[15];
    uint8_t mac[6];
    uint8_t reserved[26];
};
// The drivers read this memory by offset, so the layout is fixed: 15 words of 4 bytes, 6 bytes of
// address and 26 spare ones make 92.
static_assert(sizeof(DriverBlock) == 92 && offsetof(DriverBlock, mac) == 60);

// Not 0, so that callers which test the answer against 0 treat a failed ioctl as a refusal.
constexpr int kNoAnswer = -EFAULT;
// A separate numbering: 12 sets the work mode here but is a different command in kPortCommands.
enum ETH0_COMMAND { ETH0_SPEED = 1, ETH0_LINK = 10, ETH0_WORK_MODE = 12, ETH0_VLAN = 14 };

int AskDriver(int socket, const std::string& name, void* block)
{
    ifreq request{};
    // The copy adds no terminating zero; the zeroed request and the byte left free provide it.
    // Longer names are cut.
    name.copy(request.ifr_name, sizeof request.ifr_name - 1);
    // Only the pointer is handed over. The driver writes its answer into the caller's block, which
    // must stay alive during the call.
    request.ifr_data = static_cast<char*>(block);
    return g_kdev.ioctl(socket, SIOCDEVPRIVATE, reinterpret_cast<uintptr_t>(&request));
}

// The driver of the m5x returns its answer in the third word.
int AskEth0(int socket, DriverBlock block)
{
    // The block is this function's own copy, so the caller sees nothing but the third word.
    return AskDriver(socket, "eth0", &block) < 0 ? kNoAnswer : block.words[2];
}

// The socket only gives the ioctls something to act on; no data is sent through it.
bool Open(chSocket& socket)
{
    const bool open = socket.CreateSocket(AF_INET, SOCK_DGRAM, 0);
    if (!open)
        NKPR_ERROR("Can't open the socket.\n");
    return open;
}

int PortIndex(const std::string& name)
{
    // The position is also the number that the driver gets, with "esw0" as 2, so the order must
    // not change.
    const std::array names{"eth0", "eth1", "esw0"};
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

bool IsAllowed(FIELD_KIND kind, int value)
{
    switch (kind) {
        case VLAN_ID: return value >= 1 && value <= 4094;
        case VLAN_ID_OR_NONE: return value >= 0 && value <= 4094;
        default: return true;
    }
}

bool Fill(DriverBlock& block, const PortCommand& command, const std::vector<int>& values, const MacAddress* mac)
{
    // The number of values must match the row exactly. A missing address matters only if the
    // command takes one.
    if (values.size() != command.fields.size() || (command.takesMac && !mac))
        return false;
    for (size_t i = 0; i < values.size(); ++i) {
        const Field& field = command.fields[i];
        if (!IsAllowed(field.kind, values[i]))
            return false;
        // The cut differs from IsValidVlan: a priority of 9 becomes 1 here, not 0. If a later
        // value is refused, earlier ones are already in the block, so it must be dropped after
        // false.
        block.words[field.offset / 4] = field.kind == PRIORITY ? values[i] & 7 : values[i];
    }
    if (command.takesMac)
        std::copy(mac->begin(), mac->end(), block.mac);
    return true;
}

// Runs before the first request, so that a bad argument can't leave a VLAN half set up.
bool IsVlanRequest(const std::string& name, int id, int priority, int cfi)
{
    const bool valid = !name.empty() && id >= 1 && id <= 4095 && priority >= 0 && priority <= 7 && cfi >= 0 && cfi <= 1;
    if (!valid)
        NKPR_ERROR("Invalid arguments!\n");
    return valid;
}

bool RequestVlan(int socket, int command, const std::string& device, int id, int priority)
{
    vlan_ioctl_args request{};
    request.cmd = command;
    device.copy(request.device1, sizeof request.device1 - 1);
    // This field is in a union. ADD_VLAN_CMD reads it as the VLAN id, SET_VLAN_EGRESS_PRIORITY_CMD
    // as the socket priority to be mapped, which is why SetVlanPriority passes 0 for it.
    request.u.VID = static_cast<unsigned>(id);
    request.vlan_qos = static_cast<short>(priority);
    return g_kdev.ioctl(socket, SIOCSIFVLAN, reinterpret_cast<uintptr_t>(&request)) >= 0;
}

bool AddVlan(int socket, const std::string& name, int id)
{
    // An interface that already exists is as good as a new one, so setting the same VLAN again
    // succeeds. The error number has to be read before another call can change it.
    if (RequestVlan(socket, ADD_VLAN_CMD, name, id, 0) || errno == EEXIST)
        return true;
    NKPR_ERROR("Add vlan vid=%d to %s failed.\n", id, name.c_str());
    return false;
}

// Sets the priority of frames that leave through the VLAN with socket priority 0, as all do.
bool SetVlanPriority(int socket, const std::string& name, int id, int priority)
{
    // The device is the VLAN interface itself, such as "eth0.100", so AddVlan must have run
    // before.
    if (RequestVlan(socket, SET_VLAN_EGRESS_PRIORITY_CMD, name + "." + std::to_string(id), 0, priority))
        return true;
    NKPR_ERROR("Set vlan priority=%d to %s.%d failed.\n", priority, name.c_str(), id);
    return false;
}

// Turns 100 with full duplex into 3 and with half duplex into 4. Speed 0 gives 0 for both, and a
// speed without a row gives -1.
int WorkMode(int speed, bool fullDuplex)
{
    const struct { int id, full, half; } modes[] = {{0, 0, 0}, {10, 1, 2}, {100, 3, 4}, {1000, 5, 6}};
    const auto* mode = FindRow(modes, speed);
    return !mode ? -1 : fullDuplex ? mode->full : mode->half;
}

}

int RunPortCommand(const std::string& name, int command, const std::vector<int>& values, const MacAddress* mac,
                   PortAnswer* answer)
{
    const PortCommand* known = FindRow(kPortCommands, command);
    const int port = PortIndex(name);
    if (port < 0) {
        NKPR_ERROR("Err: Unkown netdev interface.\n");
        return -1;
    }
    DriverBlock block{};
    // An unknown command is caught first, so the row is used only if there is one.
    if (!known || !Fill(block, *known, values, mac)) {
        NKPR_ERROR("Invalid arguments!\n");
        return -1;
    }
    block.words[0] = command;
    // Fill can't have used this word, because the fields in the table start at words[3].
    block.words[2] = known->tellsPort ? port : 0;
    chSocket socket;
    if (!Open(socket))
        return -1;
    if (AskDriver(socket, name, &block) < 0) {
        // Commands 1 to 3 have no number here, so their failure is left to the caller to report.
        if (known->failure)
            NKPR_ERROR("get net interface:%s  %dwork mode failed.\n", name.c_str(), known->failure);
        return -1;
    }
    // Ask for an answer only with commands 2 and 19. In the other rows the offset is 0, and the
    // copy would start with the request's own words.
    if (answer)
        std::copy_n(block.words + known->answers / 4, answer->size(), answer->begin());
    return 0;
}

int GetPortStatus(const std::string& name, int* status1, int* status2, int* link, int* status0)
{
    PortAnswer answer;
    if (RunPortCommand(name, 2, {}, nullptr, &answer) != 0)
        return -1;
    // The order of the driver's words, which is not the order of the parameters: status0 comes
    // first and the link last.
    int* const outputs[] = {status0, status1, status2, link};
    for (size_t i = 0; i < answer.size(); ++i)
        if (outputs[i])
            *outputs[i] = answer[i];
    return 0;
}

bool IsPortLinkUp(const std::string& name)
{
    int link = 0;
    return GetPortStatus(name, nullptr, nullptr, &link, nullptr) == 0 && link == 1;
}

int SetPortLinkMode(const std::string& name, int speed, bool fullDuplex)
{
    // The first value tells a fixed speed from automatic, and the second is rounded down to a
    // multiple of ten: 100 sends {1, 100, duplex}, 0 sends {0, 0, duplex}.
    if (RunPortCommand(name, 1, {speed != 0, speed / 10 * 10, fullDuplex}) == 0)
        return 0;
    NKPR_ERROR("set net interface:%s work mode failed1.\n", name.c_str());
    return -1;
}

// A value of 46 is sent as {1, 46}, and 0 as {0, 0}.
int SetPortQoS(const std::string& name, int value) { return RunPortCommand(name, 10, {value != 0, value}); }
int SetPort8021x(const std::string& name, bool enable) { return RunPortCommand(name, 11, {enable}); }

int SetSwitchVlan(const std::string& name, int id, int priority, int cfi)
{
    if (!IsVlanRequest(name, id, priority, cfi))
        return -1;
    if (PortIndex(name) < 0) {
        NKPR_ERROR("Err: Unkown netdev interface: %s.\n", name.c_str());
        return -1;
    }
    chSocket socket;
    // The order matters: the priority is set on the interface that AddVlan makes. If a later step
    // fails, that interface remains.
    if (!Open(socket) || !AddVlan(socket, name, id) || !SetVlanPriority(socket, name, id, priority))
        return -1;
    if (RunPortCommand(name, 3, {1, id, priority, cfi}) == 0)
        return 0;
    NKPR_ERROR("set net interface:%s vlan failed.\n", name.c_str());
    return -1;
}

// An error gives -1, which is true as a condition, so compare the result with 1.
int IsInterfaceRunning(const std::string& name)
{
    chSocket socket;
    if (!socket.CreateSocket(AF_INET, SOCK_DGRAM, 0)) {
        perror("socket");
        return -1;
    }
    ifreq request{};
    name.copy(request.ifr_name, sizeof request.ifr_name - 1);
    if (ioctl(socket, SIOCGIFFLAGS, &request) != 0) {
        perror("ioctl");
        return -1;
    }
    return (request.ifr_flags & IFF_RUNNING) != 0;
}

// The answer is written into the caller's block. The socket belongs to the caller too.
bool AskSwitch(int socket, SwitchBlock& block) { return AskDriver(socket, "esw0", &block) >= 0; }

int GetSwitchPortLink(int port)
{
    chSocket socket;
    if (!socket.CreateSocket(AF_INET, SOCK_DGRAM, 0)) {
        NKPR_ERROR("open socket unsuccessfully\n");
        return -1;
    }
    if (port != 1 && port != 2) {
        NKPR_ERROR("port num of esw0 only can be 1 or 2\n");
        return -1;
    }
    SwitchBlock block{"eswitch_config"};
    block.ports = static_cast<uint8_t>(port);
    if (!AskSwitch(socket, block)) {
        NKPR_ERROR("ioctl error\n");
        return -1;
    }
    // A status of 0 for both ports together is an error and not "link down", so the result is -1
    // here.
    if (block.status == 0) {
        NKPR_ERROR("phy is down \n");
        return -1;
    }
    // Bit 7 of a port's byte is its link. With a status of 0x8000, port 2 gives 0x80 after the
    // shift by 8 and so 1, while port 1 gives 0.
    return (block.status >> 8 * (port - 1) & 0x80) != 0;      // one byte for each port
}

int GetEthLinkState(const std::string& name, int* state)
{
    const int port = PortIndex(name);
    if (port < 0) {
        NKPR_ERROR("Err: Unkown netdev interface.\n");
        return -1;
    }
    if (!state)
        return kNoAnswer;
    chSocket socket;
    if (!Open(socket))
        return -1;
    *state = AskEth0(socket, {{ETH0_LINK, port}, {}, {}});
    // The driver reports 0 for a link that is up. Other answers stay in state for the caller, and
    // so does kNoAnswer if the ioctl failed.
    return *state == 0 ? 0 : -1;
}

int set_linkMode(int speed, int fullDuplex, int port)
{
    NKPR_DEBUG("set_linkMode duplex = %d\n", fullDuplex);
    const int mode = WorkMode(speed, fullDuplex);
    if (mode < 0) {
        NKPR_ERROR("Err:  Unknow speed argument.\n");
        return -1;
    }
    chSocket socket;
    if (!Open(socket))
        return -1;
    NKPR_DEBUG("set_linkMode sockfd = %d, Mode = %d\n", static_cast<int>(socket), mode);
    // The mode goes first and the speed level second, in two requests. If the second fails, the
    // first stays in force.
    if (AskEth0(socket, {{ETH0_WORK_MODE, port, mode}, {}, {}}) != 0) {
        NKPR_ERROR("set net interface: work mode failed1.\n");
        return -1;
    }
    // Automatic has no level of its own, so 100 is sent for it.
    const int level = speed ? speed : 100;
    NKPR_DEBUG("set_linkMode speed = %d, port = %d\n", level, port);
    if (AskEth0(socket, {{ETH0_SPEED, port, 4, level}, {}, {}}) != 0) {
        NKPR_ERROR("set net interface: bsw level failed.\n");
        return -1;
    }
    return 0;
}

int m5x_net_set_vlan(const std::string& name, int enable, int id, int priority, int cfi, int mode, int port)
{
    NKPR_DEBUG("m5x_net_set_vlan vid = %d, pri = %d, cfi = %d\n", id, priority, cfi);
    chSocket socket;
    if (!IsVlanRequest(name, id, priority, cfi) || !Open(socket))
        return -1;
    // After the command and the port come enable, a zero, enable again, then id, priority, CFI and
    // mode in words[5] to words[8]. If the driver refuses, no kernel interface is made.
    if (AskEth0(socket, {{ETH0_VLAN, port, enable, 0, enable, id, priority, cfi, mode}, {}, {}}) != 0) {
        NKPR_ERROR("set net interface:%s vlan failed.\n", name.c_str());
        return -1;
    }
    NKPR_DEBUG("m5x_net_set_vlan add vlan to 802.1Q\n");
    if (!AddVlan(socket, name, id))
        return -1;
    NKPR_DEBUG("m5x_net_set_vlan set vlan priority\n");
    return SetVlanPriority(socket, name, id, priority) ? 0 : -1;
}

bool IsQ4xLinkUp(int socket)
{
    DriverBlock block{{3}, {}, {}};
    // The return value of the ioctl is itself the answer; the block is not read back.
    return AskDriver(socket, "eth0", &block) != 0;
}
