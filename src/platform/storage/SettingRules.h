// Why settings are refused. The phone's pages, the wizard and the web pages ask here before they store, so that one
// rule holds for all three. An answer of "" is a yes.
#pragma once
#include <map>
#include <string>

// By the table of settings; the label is what the user calls it.
std::string CheckRange(const std::string& setting, const std::string& value, const std::string& label);

// By rules over more than one setting. These are about to be stored, all others count as they are.
using SettingValues = std::map<std::string, std::string>;
std::string CheckConflicts(const SettingValues& chosen);

// Without these no SNMP agent runs: everybody could change the phone.
bool IsSnmpManager(const std::string& host);
bool IsSnmpCommunity(const std::string& word);

bool MayForwardTo(const std::string& number);   // international numbers may be forbidden

bool AsksBeforeRemoteControl();                 // the phone's user has not yet allowed it

// PPPoE has no VLAN: who chooses it gives up the VLANs.
constexpr int WAN_PPPOE = 1;                    // of "NetworkWanType"
void SwitchOffVlans();
