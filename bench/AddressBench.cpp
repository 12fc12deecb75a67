// Time from plugging in the cable until an address is in use: the daemon, compared with the DHCP client alone. The
// server is dnsmasq.
#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <csignal>
#include <fstream>
#include "System/SystemNetwork.h"
#include "etlFile.h"
#include "etlIni.h"
#include "standin.h"
#include "tests/VirtualCable.h"

namespace {

bool IsInUse()
{
    return OpenNetworkInfo()->ipv4State == ADDRESS_IN_USE && GetInterfaceAddress("eth0") != kUnknownAddress;
}

bool WaitUntil(bool inUse)
{
    for (int ms = 0; ms < 30000 && IsInUse() != inUse; ++ms)
        usleep(1000);
    return IsInUse() == inUse;
}

class Cable : public VirtualCable {
public:
    Cable()
    {
        RunOnOtherHost(
            "dnsmasq -d -C /dev/null --port=0 --no-ping --interface=srv --dhcp-range=10.9.0.50,10.9.0.60,1h "
            "--dhcp-leasefile=/tmp/leases 2>/tmp/dnsmasq.log & echo $! >/tmp/dnsmasq.pid;"
            "until grep -q started /tmp/dnsmasq.log; do sleep .01; done");
    }
    ~Cable() { Run("kill $(cat /tmp/dnsmasq.pid)"); }

    void Plug(bool in) const
    {
        in ? VirtualCable::Plug() : VirtualCable::Pull();
        standin_set("network", "link", in ? "1" : "0");
    }
};

// Runs netkeeper as at boot.
class Daemon {
public:
    Daemon()
    {
        standin_set("network", "real", "1");
        pathCreateDirectory("/config/system");
        etlSetRegistryInt("/config/system/system.ini", "LLDP", "bEnableLLDP", 0);
        VirtualCable::Run(
            "mkdir -p /tmp/sbin; ln -sf /servers/usr/bin/busybox /tmp/sbin/udhcpc;"
            "mount -t overlay overlay -o lowerdir=/tmp/sbin:/usr/sbin /usr/sbin");
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        for (const int output : {STDOUT_FILENO, STDERR_FILENO})
            posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
        const char* const words[] = {"netkeeper", nullptr};
        posix_spawnp(&m_process, words[0], &files, nullptr, const_cast<char**>(words), environ);
        posix_spawn_file_actions_destroy(&files);
    }
    ~Daemon()
    {
        kill(m_process, SIGKILL);
        waitpid(m_process, nullptr, 0);
        VirtualCable::Run("killall udhcpc; umount /usr/sbin");
    }

private:
    pid_t m_process = -1;
};

void Netkeeper(benchmark::State& state)
{
    const Cable cable;
    const Daemon daemon;
    if (!WaitUntil(true))
        state.SkipWithError("no address");
    for (auto _ : state) {
        state.PauseTiming();
        cable.Plug(false);
        WaitUntil(false);
        state.ResumeTiming();
        cable.Plug(true);
        if (!WaitUntil(true))
            state.SkipWithError("no address");
    }
}

// With the daemon's options: -a takes 2 s to check that no other host has the address.
void UdhcpcAlone(benchmark::State& state)
{
    const Cable cable;
    std::ofstream("/tmp/lease.sh") << "#!/bin/sh\n[ -z \"$ip\" ] || ifconfig eth0 $ip netmask $subnet\n";
    chmod("/tmp/lease.sh", 0755);
    for (auto _ : state) {
        state.PauseTiming();
        cable.Plug(false);
        VirtualCable::Run("ip addr flush dev eth0");
        state.ResumeTiming();
        cable.Plug(true);
        if (VirtualCable::Run("udhcpc -i eth0 -a -n -q -f -s /tmp/lease.sh 2>/dev/null") != 0)
            state.SkipWithError("no address");
    }
}

}

BENCHMARK(Netkeeper)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK(UdhcpcAlone)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
