// Addresses on the interface and in the shared record. They come from settings and from the network, so a command is
// run only if all its values are valid.
#pragma once
#include <cstdint>
#include <string>
#include "System/SystemNetwork.h"

uint32_t ParseIPv4(const std::string& text);             // network order; kUnknownAddress if invalid
void StoreIPv6(uint8_t* field, const std::string& text); // "::" if invalid
bool IsIPv6HostText(const std::string& text);            // an address that a host can have
bool IsPrefixText(const std::string& text);              // 0 to 128

// 0 on success, any other number if a value is invalid or the program has failed.
int SetInterfaceIPv4(const std::string& name, const std::string& address, const std::string& netmask);
int ClearInterfaceIPv4(const std::string& name);
int SetIPv4Gateway(const std::string& name, const std::string& gateway); // in place of the interface's old one
int AddInterfaceIPv6(const std::string& name, const std::string& address, const std::string& prefix);
int RemoveInterfaceIPv6(const std::string& name, const std::string& address, const std::string& prefix);
int AddIPv6Gateway(const std::string& name, const std::string& gateway);

std::string GetIPv6Setting(const char* key, const char* fallback = "::");
bool IsIPv6DNSConfigured(); // static, not learnt
void StoreConfiguredIPv6DNS();

// Announces a new IPv4 address with the broadcasts that only device family 0 uses.
void BroadcastToFamily0(uint32_t address);

// Releases the phone's address: state -1, no values in the record, no address on the WAN interface.
void ReleaseIPv4Address();
void ReleaseIPv6Address();

// Takes the stored IPv6 address off the WAN interface and out of the record.
void RemoveStoredIPv6Address();

// The global IPv6 address that the WAN interface has, whoever set it.
bool FindIPv6Address(std::string& address, int& prefix);
void RemoveFoundIPv6Address();
