// Addresses on the interface and in the shared record. They come from settings and from the network: a command is run
// only when each of its values is what it should be.
#pragma once
#include <cstdint>
#include <string>
#include "System/SystemNetwork.h"

uint32_t ParseIPv4(const std::string& text);             // network order; kUnknownAddress when it is none
void StoreIPv6(uint8_t* field, const std::string& text); // "::" when it is none
bool IsIPv6HostText(const std::string& text);            // an address that a host can have
bool IsPrefixText(const std::string& text);              // 0 to 128

// 0, or a number that tells nothing: the values are no addresses, or the program has failed.
int SetInterfaceIPv4(const std::string& name, const std::string& address, const std::string& netmask);
int ClearInterfaceIPv4(const std::string& name);
int SetIPv4Gateway(const std::string& name, const std::string& gateway); // in place of the interface's old one
int AddInterfaceIPv6(const std::string& name, const std::string& address, const std::string& prefix);
int RemoveInterfaceIPv6(const std::string& name, const std::string& address, const std::string& prefix);
int AddIPv6Gateway(const std::string& name, const std::string& gateway);

std::string GetIPv6Setting(const char* key, const char* fallback = "::");
bool IsIPv6DNSConfigured(); // rather than learnt
void StoreConfiguredIPv6DNS();

// The broadcasts of a new IPv4 address that only device family 0 knows.
void BroadcastToFamily0(uint32_t address);

// The phone gives its address up: state -1, nothing known, nothing on the WAN interface.
void ReleaseIPv4Address();
void ReleaseIPv6Address();

// Takes the stored IPv6 address off the WAN interface and out of the record.
void RemoveStoredIPv6Address();

// The global IPv6 address that the WAN interface has, whoever set it.
bool FindIPv6Address(std::string& address, int& prefix);
void RemoveFoundIPv6Address();
