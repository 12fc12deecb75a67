// The phone's "eth0" with a real cable. Its other end is "srv", 10.9.0.1, on another host: a network namespace of its
// own. Duplicate IPv6 addresses are not detected, since this would take seconds.
#pragma once
#include <fcntl.h>
#include <sched.h>
#include <unistd.h>
#include <cstdlib>
#include <functional>
#include <string>
#include <thread>

class VirtualCable {
public:
    VirtualCable()
    {
        std::thread([this] {
            if (unshare(CLONE_NEWNET) == 0)
                m_other = open("/proc/thread-self/ns/net", O_RDONLY | O_CLOEXEC);
        }).join();
        const std::string other = "/proc/" + std::to_string(getpid()) + "/fd/" + std::to_string(m_other);
        Run("ip link add eth0 type veth peer name srv netns " + other + " && " + Up("eth0"));
        RunOnOtherHost("ip link set lo up; " + Up("srv") + "; ip addr add 10.9.0.1/24 dev srv");
    }

    ~VirtualCable()
    {
        Run("ip link del eth0");
        close(m_other);
    }

    static int Run(const std::string& command) { return system(command.c_str()); }
    int RunOnOtherHost(const std::string& command) const
    {
        int status = -1;
        OnOtherHost([&] { status = Run(command); });
        return status;
    }

    // Serves names, addresses and router advertisements from the other host. Its process is in "/tmp/dnsmasq.pid".
    void StartDnsmasq(const std::string& options) const
    {
        RunOnOtherHost("rm -f /tmp/dnsmasq.log; dnsmasq -d -C /dev/null " + options +
                       " 2>/tmp/dnsmasq.log & echo $! >/tmp/dnsmasq.pid;"
                       "until grep -qs started /tmp/dnsmasq.log; do sleep .01; done");
    }

    // Runs the function on a thread in the other host's network.
    void OnOtherHost(const std::function<void()>& call) const
    {
        std::thread([&] {
            if (setns(m_other, CLONE_NEWNET) == 0)
                call();
        }).join();
    }

    void Pull() const { RunOnOtherHost("ip link set srv down"); }
    void Plug() const { RunOnOtherHost("ip link set srv up"); }

private:
    static std::string Up(const std::string& name)
    {
        return "echo 0 >/proc/sys/net/ipv6/conf/" + name + "/accept_dad; ip link set " + name + " up";
    }

    int m_other = -1;
};
