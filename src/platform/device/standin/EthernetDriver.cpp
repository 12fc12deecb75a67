/*
 * Sorts requests by their code: private driver requests go to AnswerDriver, VLAN requests to
 * AnswerVlan, and the rest are declined with nullopt. Both record what was asked before they
 * answer. The settings are read anew for each request, so pulling the simulated cable shows at the
 * next link query.
 */
#include "EthernetDriver.h"

#include <cctype>
#include <cstring>
#include <string>
#include <linux/if_vlan.h>
#include <linux/sockios.h>
#include <net/if.h>
#include "messageData.h"
#include "standin.h"

namespace {

enum EthCommand { SET_SPEED = 1, GET_LINK = 10, SET_WORK_MODE = 12, SET_VLAN = 14 };

const struct {
    int32_t command;
    size_t words;           // length of the block
} kEth0Blocks[] = {{SET_SPEED, 4}, {GET_LINK, 4}, {SET_WORK_MODE, 4}, {SET_VLAN, 9}};

// Copies each word out with memcpy, since the block is a char pointer and need not be aligned.
std::string JoinWords(const char* block, size_t count)
{
    std::string text;
    for (size_t i = 0; i < count; ++i) {
        int32_t word;
        memcpy(&word, block + i * sizeof word, sizeof word);
        text += " " + std::to_string(word);
    }
    return text;
}

// Blocks of the switch begin with the name of their command, all others with its number.
void RecordSwitchBlock(const std::string& device, const char* block)
{
    // A name of the full 32 bytes has no NUL, hence strnlen. Five numbers follow at byte 32,
    // however short the name is.
    const std::string command(block, strnlen(block, 32));
    standin_record("eth %s %s%s", device.c_str(), command.c_str(), JoinWords(block + 32, 5).c_str());
}

int AnswerDriver(const ifreq& request)
{
    const std::string device = textOf(request.ifr_name);
    char* block = request.ifr_data;
    // The first byte tells the two kinds apart: a letter begins a name, while the small command
    // numbers of eth0 begin with a byte that is no letter.
    if (isalpha(static_cast<unsigned char>(*block))) {
        RecordSwitchBlock(device, block);
        return 0;
    }
    int32_t command;
    memcpy(&command, block, sizeof command);
    for (const auto& known : kEth0Blocks) {
        if (device != "eth0" || command != known.command)
            continue;
        standin_record("eth %s%s", device.c_str(), JoinWords(block, known.words).c_str());
        // 1 means that the link is down, so it is given only for GET_LINK with "link = 0". The
        // other listed commands get 0.
        const int32_t answer = command == GET_LINK && standin_get("network", "link", "1") == "0";
        // The answer replaces the third word of the caller's block. It is written after the
        // recording, so the record shows the block as it was sent.
        memcpy(block + 2 * sizeof answer, &answer, sizeof answer);
        return 0;
    }
    // Other commands and devices succeed with their block unchanged, but ten words are read, so it
    // must be at least 40 bytes long.
    standin_record("eth %s%s", device.c_str(), JoinWords(block, 10).c_str());
    return 0;
}

std::optional<int> AnswerVlan(const vlan_ioctl_args& request)
{
    const std::string device = textOf(request.device1);
    // The VLAN number is recorded only when one is added; for other commands the priority field is
    // taken.
    standin_record("vlan %d %s %d", request.cmd, device.c_str(),
                   request.cmd == ADD_VLAN_CMD ? request.u.VID : request.vlan_qos);
    // Even a request that is passed on for a real change has been recorded by now.
    if (standin_get("network", "real", "0") == "1")
        return std::nullopt;
    return 0;
}

}

std::optional<int> AnswerEthernetRequest(unsigned long request, uintptr_t argument)
{
    if (request == SIOCDEVPRIVATE)
        return AnswerDriver(*reinterpret_cast<const ifreq*>(argument));
    if (request == SIOCSIFVLAN)
        return AnswerVlan(*reinterpret_cast<const vlan_ioctl_args*>(argument));
    return std::nullopt;
}
