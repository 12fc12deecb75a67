/*
 * Decides whether new values of settings may be stored, and words the refusal for the user.
 * CheckRange looks at one value alone, while CheckConflicts first tests the chosen addresses and
 * then the settings as they would be after the change, returning the first reason it finds.
 * ResultingSettings lays the chosen values over the stored ones for this. Its rules speak up only
 * when a setting they concern is among the chosen, so that an old conflict does not block an
 * unrelated change.
 */
#include "SettingRules.h"
#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include "AddressText.h"
#include "AwaySettings.h"
#include "DeviceLib.h"
#include "PhoneNumber.h"

// CheckConflicts and SwitchOffVlans share this list, so a switch added here is both refused with
// PPPoE and switched off for it.
static constexpr const char* kVlans[] = {"VlanWanSwitch", "VlanPcSwitch", "VlanDhcpSwitch"};
// Choosing any one of these makes HasUnorderedDelays compare the delays again.
static constexpr const char* kDelays[] = {"JitterAdaptive", "JitterMin", "JitterNominal", "JitterMax"};

std::string CheckRange(const std::string& setting, const std::string& value, const std::string& label)
{
    if (configParser_Allows(setting, value))
        return "";
    // A setting with a range from 1 to 10 and the label Volume gives "Volume" is 1 to 10. Without
    // a range the text ends in "is a number."
    const auto range = configParser_GetRange(setting);
    return "\"" + label + "\" is " +
           (range ? std::to_string(range->first) + " to " + std::to_string(range->last) : "a number") + ".";
}

namespace {

bool IsHostOrNone(const char* text) { return IsHostAddress(text) || ReadIPv4(text) == INADDR_ANY; }

// The addresses that are checked, since an invalid one would leave the phone without network after its next start.
constexpr struct {
    const char* setting;
    bool (*isRight)(const char* text);
} kAddresses[] = {
    {"NetworkWanStaticIp",          IsHostOrNone},
    {"NetworkWanStaticMask",        IsNetmask},
    {"NetworkWanStaticGateWay",     IsHostOrNone},
    {"NetworkWanStaticPriDns",      IsIPv4},
    {"NetworkWanStaticSecDns",      IsIPv4},
    {"NetworkIPv6WanIP",            netIsValidIPV6},
    {"NetworkIPv6WanGateway",       netIsValidIPV6},
    {"NetworkIPv6WanPrimaryDNS",    netIsValidIPV6},
    {"NetworkIPv6WanSecondaryDNS",  netIsValidIPV6},
};

// The settings as they will be after the change.
class ResultingSettings {
public:
    explicit ResultingSettings(const SettingValues& chosen) : m_chosen(chosen) {}

    // Being among the chosen counts as changed, even if the value equals the stored one.
    bool IsChanged(const std::string& setting) const { return m_chosen.count(setting) > 0; }
    std::string Of(const std::string& setting) const
    {
        const auto chosen = m_chosen.find(setting);
        return chosen == m_chosen.end() ? configParser_GetConfigString(setting) : chosen->second;
    }

    // True if `setting` has this value although `needed` is empty. False unless one of them is changed.
    bool LacksRequired(const std::string& setting, const char* value, const std::string& needed) const
    {
        if ((!IsChanged(setting) && !IsChanged(needed)) || Of(setting) != value)
            return false;
        const std::string text = Of(needed);
        // Both are the unspecified address, of IPv4 and of IPv6, and count as empty.
        return text.empty() || text == "0.0.0.0" || text == "::";
    }

    bool HasUnorderedDelays() const             // of an adaptive jitter buffer
    {
        const auto isChanged = [this](const char* setting) { return IsChanged(setting); };
        if (std::none_of(std::begin(kDelays), std::end(kDelays), isChanged) || Of("JitterAdaptive") != "1")
            return false;
        // Equal delays are in order: 50, 50, 50 passes, but a minimum of 60 with a nominal delay
        // of 50 does not. Text without a number counts as 0.
        const int usual = atoi(Of("JitterNominal").c_str());
        return atoi(Of("JitterMin").c_str()) > usual || usual > atoi(Of("JitterMax").c_str());
    }

    std::string CheckSnmp() const
    {
        const std::string on = "NetworksnmpSwitch", host = "NetworksnmpTrustedAddress", word = "NetworksnmpCommunity";
        // With SNMP off, host and community may hold anything; they are judged once it is switched
        // on.
        if ((!IsChanged(on) && !IsChanged(host) && !IsChanged(word)) || Of(on) != "1")
            return "";
        if (!IsSnmpManager(Of(host)))
            return "SNMP needs the address of the host that may ask.";
        return IsSnmpCommunity(Of(word)) ? "" : "SNMP needs a community: one word, without quotes.";
    }

    bool HasReversedPorts() const
    {
        const std::string first = "NetworkMinRTPPort", last = "NetworkMaxRTPPort";
        // A range of one port is allowed, since only a first port above the last counts as
        // reversed.
        return (IsChanged(first) || IsChanged(last)) && atoi(Of(first).c_str()) > atoi(Of(last).c_str());
    }

    std::string CheckAutoLock() const           // why the phone cannot lock automatically
    {
        const bool isChanged = IsChanged("LockEnable") || IsChanged("PhoneLock") || IsChanged("LockTimeout");
        if (!isChanged || Of("LockEnable") != "1")
            return "";
        if (atoi(Of("PhoneLock").c_str()) == 0) // no lock: may be set while "LockEnable" stays 1
            return IsChanged("LockEnable") ? "First choose what to lock." : "";
        return atoi(Of("LockTimeout").c_str()) == 0 ? "Enter the seconds until it locks." : "";
    }

private:
    // Held by reference, so the map must outlive this object.
    const SettingValues& m_chosen;
};

}

std::string CheckConflicts(const SettingValues& chosen)
{
    // Only chosen addresses are tested. An empty one passes, because whether it is needed depends
    // on the type of network, which is checked next.
    for (const auto& [setting, isRight] : kAddresses) {
        const auto text = chosen.find(setting);
        if (text != chosen.end() && !text->second.empty() && !isRight(text->second.c_str()))
            return "\"" + text->second + "\" cannot be used there.";
    }
    const ResultingSettings resulting(chosen);
    if (resulting.LacksRequired("NetworkWanType", "2", "NetworkWanStaticIp") ||
        resulting.LacksRequired("NetworkIPv6WANType", "1", "NetworkIPv6WanIP"))
        return "Enter an IP address.";
    // Only switching a VLAN on is refused. Choosing PPPoE while a stored VLAN switch is 1 passes
    // here, and SwitchOffVlans exists for that case.
    const bool isPppoe = resulting.Of("NetworkWanType") == std::to_string(WAN_PPPOE);
    for (const char* vlan : kVlans)
        if (isPppoe && resulting.IsChanged(vlan) && resulting.Of(vlan) == "1")
            return "VLAN unsupported in PPPoE!";
    if (resulting.HasUnorderedDelays())
        return "The usual delay must be between the shortest and the longest.";
    if (resulting.HasReversedPorts())
        return "The first port cannot be above the last.";
    if (const std::string reason = resulting.CheckSnmp(); !reason.empty())
        return reason;
    if (const std::string reason = resulting.CheckAutoLock(); !reason.empty())
        return reason;
    // Runs from -1 to SIP_LINES - 1, one round more than there are lines.
    for (int account = -1; account < SIP_LINES; ++account)
        for (const ForwardSettings& kind : kForwardSettings) {
            const std::string on = AwaySettingOf(account, kind.on), target = AwaySettingOf(account, kind.target);
            if (resulting.LacksRequired(on, "1", target))
                return "Enter the number to forward to.";
            // Stored forwarding that is not touched by this change is not judged again, even if
            // the rule about calls abroad has become stricter since.
            const bool isUsed = (resulting.IsChanged(on) || resulting.IsChanged(target)) && resulting.Of(on) == "1";
            if (isUsed && !MayForwardTo(resulting.Of(target)))
                return "Calls cannot be forwarded abroad.";
            // Also while forwarding is off: the "Forward" key could switch it on later.
            if ((isUsed || resulting.IsChanged(target)) && IsAlwaysEmergency(resulting.Of(target)))
                return "Calls cannot be forwarded to an emergency number.";
        }
    return "";
}

// Reads the mask like the SNMP agent: one that does not begin with 1 to 9 allows every address.
bool IsSnmpManager(const std::string& host)
{
    const size_t mask = host.find('/');
    const bool isEverybody = host == "default" || host == "0.0.0.0" ||
                             (mask != std::string::npos && (host[mask + 1] < '1' || host[mask + 1] > '9'));
    // Letters are taken as unsigned char because isalnum is undefined for negative values, which
    // bytes above 127 could have.
    return !host.empty() && !isEverybody && std::all_of(host.begin(), host.end(), [](unsigned char letter) {
        return isalnum(letter) || strchr(".-:_/", letter);
    });
}

// In the agent's configuration, quotes and backslashes would join it with the next word.
bool IsSnmpCommunity(const std::string& word)
{
    // White space would end the word early, and a line break would begin a new line of the
    // configuration.
    return !word.empty() && std::none_of(word.begin(), word.end(), [](unsigned char letter) {
        return isspace(letter) || iscntrl(letter) || strchr("\"'\\", letter);
    });
}

bool MayForwardTo(const std::string& number)
{
    // With the prefix 00 and international calls off, 0049301 is refused and 0301 is allowed.
    // Without the test for an empty prefix, the comparison would match each number and forbid them
    // all.
    const std::string prefix = configParser_GetConfigString("ForwardInternationalNumber");
    return prefix.empty() || configParser_GetConfigInt("ForwardInternationalEnable") != 0 ||
           number.compare(0, prefix.size(), prefix) != 0;
}

bool AsksBeforeRemoteControl()
{
    // Both settings must be on; if either is 0, nobody is asked.
    return configParser_GetConfigInt("ShowActionURIOption") != 0 &&
           configParser_GetConfigInt("AURIShowMsgBoxEnable") != 0;
}

void SwitchOffVlans()
{
    for (const char* vlan : kVlans)
        configParser_SetConfigInt(vlan, 0);
}
