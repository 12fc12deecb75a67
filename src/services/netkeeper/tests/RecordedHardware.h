// Records, while the object exists, all requests to programs, files and drivers in order, in place of running them:
//   /sbin/ifconfig eth0 up               a program
//   1 > /proc/emac/eth1_down             a file
//   vlan add eth0 100                    the kernel's VLANs
//   eth1 0:3 8:1 32:200                  a driver: each word of its block that is not 0, with its offset in bytes
//   esw0 eswitch_config 32:100 36:2      a named block of the switch: the value at 32, then single bytes
#pragma once
#include <fcntl.h>
#include <linux/if_vlan.h>
#include <linux/sockios.h>
#include <net/if.h>
#include <cerrno>
#include <cstring>
#include <map>
#include "RecordedCommands.h"
#include "kdev.h"

class RecordedHardware : public RecordedCommands {
public:
    RecordedHardware()
    {
        answer.clear();
        failing.clear();
        g_machine.shell = [](const char* line) { return Add(std::string("shell ") + line); };
        g_kdev.open = [](const char* path, int) {
            s_path = path;
            return open("/dev/null", O_WRONLY);
        };
        g_kdev.write = [](int, const void* data, size_t size) {
            Add(std::string(static_cast<const char*>(data), size) + " > " + s_path);
            return static_cast<ssize_t>(size);
        };
        g_kdev.ioctl = [](int, unsigned long request, uintptr_t argument) {
            return request == SIOCSIFVLAN ? Add(VlanLine(*reinterpret_cast<const vlan_ioctl_args*>(argument)))
                                          : AskDriver(*reinterpret_cast<const ifreq*>(argument));
        };
    }
    ~RecordedHardware()
    {
        g_machine.shell = m_shell;
        g_kdev = m_kdev;
    }

    static inline std::map<int, int32_t> answer;      // by its offset in the block
    static inline std::string failing;                // requests whose line begins with it fail with EEXIST

private:
    static int Add(const std::string& line)
    {
        s_lines.push_back(line);
        errno = EEXIST;
        return failing.empty() || line.rfind(failing, 0) != 0 ? 0 : -1;
    }

    static std::string VlanLine(const vlan_ioctl_args& request)
    {
        return request.cmd == ADD_VLAN_CMD
                   ? "vlan add " + std::string(request.device1) + " " + std::to_string(request.u.VID)
                   : "vlan priority " + std::string(request.device1) + " " + std::to_string(request.vlan_qos);
    }

    static int AskDriver(const ifreq& request)
    {
        char* const block = request.ifr_data;
        const int result = Add(std::string(request.ifr_name) + (isalpha(*block) ? SwitchText(block) : WordText(block)));
        answer.emplace(8, 0);
        for (const auto& [offset, word] : answer)
            memcpy(block + offset, &word, sizeof word);
        return result;
    }

    template <class Value>
    static std::string Values(const char* block, int first, int end)
    {
        std::string text;
        for (int offset = first; offset < end; offset += sizeof(Value)) {
            Value value;
            memcpy(&value, block + offset, sizeof value);
            if (value)
                text += " " + std::to_string(offset) + ":" + std::to_string(value);
        }
        return text;
    }
    static std::string WordText(const char* block) { return Values<int32_t>(block, 0, 92); }
    static std::string SwitchText(const char* block)
    {
        const std::string name = block;
        const bool bytes = name == "eswitch_prio_map";
        return " " + name + (bytes ? Values<uint8_t>(block, 32, 36) : Values<int32_t>(block, 32, 36)) +
               Values<uint8_t>(block, 36, 52);
    }

    static inline std::string s_path;
    int (*const m_shell)(const char*) = g_machine.shell;
    const KernelDevices m_kdev = g_kdev;
};
