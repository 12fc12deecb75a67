// Why settings are refused. The phone's pages, the wizard and the web pages ask here before they store, so that one
// rule holds for all three. An empty answer means that they are allowed.
#pragma once
#include <map>
#include <string>

// Checks one value by the table of settings; the label is what the user calls it.
std::string CheckRange(const std::string& setting, const std::string& value, const std::string& label);

// Checks rules over more than one setting. `chosen` is about to be stored; all others keep their values.
using SettingValues = std::map<std::string, std::string>;
std::string CheckConflicts(const SettingValues& chosen);

// The SNMP agent only runs if both are valid: otherwise everybody could change the phone.
bool IsSnmpManager(const std::string& host);
bool IsSnmpCommunity(const std::string& word);

bool MayForwardTo(const std::string& number);   // international numbers may be forbidden

bool AsksBeforeRemoteControl();                 // true until the phone's user has allowed remote control

// PPPoE works without VLANs only, so choosing it switches them off.
constexpr int WAN_PPPOE = 1;                    // of "NetworkWanType"
void SwitchOffVlans();
