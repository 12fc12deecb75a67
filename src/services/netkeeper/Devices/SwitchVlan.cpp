#include "SwitchVlan.h"
#include <sys/socket.h>
#include <cstdio>
#include "etlSocket.h"
#include "etlString.h"
#include "machine.h"
#include "netConfig.h"

using ETL_StringHelper::fmtString;

namespace {

enum SWITCH_PORT { OUTWARD = 1, PC = 2, PHONE = 3 };
constexpr int kAllPorts = 7;

int Mask(SWITCH_PORT port) { return 1 << (port - 1); }

class Switch {
public:
    bool Open() { return m_socket.CreateSocket(AF_INET, SOCK_DGRAM, 0); }

    void SpanToPC(uint8_t value)
    {
        printf("configswitch span to pc = %d\n", value);
        SwitchBlock block{"eswitch_span_to_pc"};
        block.command = value;
        Ask(block, "SPAN_TO_PC");
    }

    void AddVlan(int id, int members, int untagged)
    {
        printf("configswitch addvlan %d memberports %d untagports %d\n", id, members, untagged);
        SwitchBlock block{"eswitch_vlan_config", id};
        block.ports = static_cast<uint8_t>(members);
        block.untaggedPorts = static_cast<uint8_t>(untagged);
        block.command = 1;
        Ask(block, "VLAN ADD");
    }

    void SetPortVlan(SWITCH_PORT port, int id)
    {
        printf("configswitch port %d PVID %d\n", port, id);
        SwitchBlock block{"eswitch_config", id};
        block.ports = port;
        block.command = 4;
        Ask(block, "VLAN PORT");
    }

    // Frames that come in with priority 0 leave with this one. The value holds three bytes: port, old and new priority.
    void MapPriority(SWITCH_PORT port, uint8_t priority)
    {
        printf("configtitanswitch port <%d> inprio <0> outprio <%d>\n", port, priority);
        SwitchBlock block{"eswitch_prio_map", port | priority << 16};
        Ask(block, "VLAN PORT");
    }

private:
    void Ask(SwitchBlock& block, const char* what)
    {
        if (!AskSwitch(m_socket, block))
            printf("the command is failed, %s\n", what);
    }

    chSocket m_socket;
};

void RunShell(const char* line)
{
    puts(line);
    g_machine.shell(line);
}

void BringUpPhone(const SwitchVlans& vlans)
{
    const char* name = vlans.bridgeMode ? "esw0" : "eth0";
    RunShell(fmtString("/sbin/ifconfig %s 0.0.0.0 up", name));
    if (!vlans.wanEnable || vlans.bridgeMode)
        return;
    RunShell(fmtString("/sbin/vconfig add %s %d", name, vlans.wanId));
    RunShell(fmtString("/sbin/vconfig set_egress_map %s.%d 0 %d", name, vlans.wanId, vlans.wanPriority));
}

// Puts the port on a VLAN with the outward port, where its frames are tagged.
void JoinVlan(Switch& esw, SWITCH_PORT port, int id, uint8_t priority)
{
    esw.AddVlan(id, Mask(OUTWARD) | Mask(port), Mask(port));
    esw.SetPortVlan(port, id);
    esw.MapPriority(port, priority);
}

void LeaveUntagged(Switch& esw, SWITCH_PORT port, int spare)
{
    esw.AddVlan(spare, Mask(OUTWARD) | Mask(port), Mask(OUTWARD) | Mask(port));
}

void JoinCommonVlan(Switch& esw, const SwitchVlans& vlans)
{
    esw.AddVlan(vlans.wanId, kAllPorts, Mask(PC) | Mask(PHONE));
    esw.SetPortVlan(PC, vlans.wanId);
    esw.SetPortVlan(PHONE, vlans.wanId);
    esw.MapPriority(PC, vlans.pcPriority);
    esw.MapPriority(PHONE, vlans.wanPriority);
}

void JoinOwnVlans(Switch& esw, const SwitchVlans& vlans, int spare)
{
    if (vlans.pcEnable)
        JoinVlan(esw, PC, vlans.pcId, vlans.pcPriority);
    if (!vlans.wanEnable)
        LeaveUntagged(esw, PHONE, spare);
    if (vlans.wanEnable)
        JoinVlan(esw, PHONE, vlans.wanId, vlans.wanPriority);
    if (!vlans.pcEnable)
        LeaveUntagged(esw, PC, spare);
}

}

int SpareVlanId(int wanId, int pcId)
{
    int id = 4094;
    while (id == wanId || id == pcId)
        --id;
    return id;
}

int SetUpSwitchVlans(const SwitchVlans& vlans)
{
    BringUpPhone(vlans);
    if (!vlans.bridgeMode) {
        puts("Router mode configed OK!");
        return vlans.wanEnable ? vlans.wanId : 0;
    }
    Switch esw;
    if (!esw.Open()) {
        puts("Can't open the socket");
        return 0;
    }
    esw.SpanToPC(vlans.spanToPCPort);
    if (!vlans.wanEnable && !vlans.pcEnable)
        return 0;

    const int spare = SpareVlanId(vlans.wanId, vlans.pcId);
    for (SWITCH_PORT port : {PC, OUTWARD, PHONE})
        esw.SetPortVlan(port, spare);
    if (vlans.wanEnable && vlans.pcEnable && vlans.wanId == vlans.pcId)
        JoinCommonVlan(esw, vlans);
    else
        JoinOwnVlans(esw, vlans, spare);
    if (vlans.addDefaultVlan)
        esw.AddVlan(spare, kAllPorts, kAllPorts);
    return 0;
}
