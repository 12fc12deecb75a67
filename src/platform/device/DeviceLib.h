// Hardware and network functions for the phone's programs. Every function returns at once unless said otherwise and may
// be called from any thread.
#pragma once
#include <ctime>
#include "etlString.h"
typedef ETL_StringHelper::chReferenceStringT<char> EtlText;

int netIsNetworkReady();                // 1 when an IPv4 or IPv6 address is in use, else 0
int netIsCableConnected();              // 1 or 0
int netIsIPConflictting();              // 1 while another host uses the phone's address
int netGetNetworkSta();                 // IPv4 state: -1 released, 0 initial, 1 no address, 2 in use
int netGetIPv6Status();                 // IPv6 state, with the values of netGetNetworkSta
int netGetNetworkMode();                // 0 IPv4 only, 1 IPv6 only, 2 both
int netGetNetworkType();                // IPv4 address by 0 DHCP, 1 PPPoE, 2 static
int netGetIPv6Type();                   // IPv6 address by 0 DHCPv6, 1 static

// Each of these stores its value in the text and returns true. If the value is unknown, it only returns false.
bool netGetWanIP(EtlText& text);                    // the address in use, IPv4 before IPv6
bool netGetLocalIPv4(EtlText& text);
bool netGetWanNetmaskIPv4(EtlText& text);
bool netGetWanGatewayIPv4(EtlText& text);
bool netGetWanPrimaryDNSIPv4(EtlText& text);
bool netGetWanSecondaryDNSIPv4(EtlText& text);
bool netGetLocalIPv6(EtlText& text);                // without prefix length
bool netGetWanNetmaskIPv6(EtlText& text);           // never known
bool netGetWanPrefixIPv6(EtlText& text);            // prefix length, decimal
bool netGetWanGatewayIPv6(EtlText& text);
bool netGetWanPrimaryDNSIPv6(EtlText& text);
bool netGetWanSecondaryDNSIPv6(EtlText& text);
bool netGetLanIP(EtlText& text);                    // never known: the PC port has no address of its own

// Six pairs of capital hexadecimal digits joined by the separator, by nothing for 0; empty when unknown.
EtlText netGetMACText(char separator, int flag = 0);

bool netIsValidIP(const char* text);                // "192.168.1.5" or "192.168.1.5:5060"
bool netIsValidIPV6(const char* text);              // without brackets
int netIsIPUsed(const char* ip);                    // 1 when another host has the IPv4 address; may take a second

// Seconds of local time, to be broken down with localtime or gmtime.
time_t netGetLocalTime();
// Sets the clock. With a year below 1900, year and month are as in a tm: years since 1900, months from 0. 0, or -1.
int netSetLocalTime(int year, int month, int day, int hour, int minute, int second);

int GetPhoneType();                                 // 52
const char* dev_get_hardware_type();                // "M52"
const char* str_dev_get_hardware_version();         // "28.0.0.0"; valid for the life of the process

// 0 is success.
int dev_set_led_status(int word);                   // all LEDs at once: bit n lights LED n
int dev_set_backlight_level(int percent);           // 0 to 100
int feed_watch_dog(int interval);                   // resets the phone unless fed again within 1 to 15 s
int close_watch_dog();
int sysreboot(int mode);                            // returns to the caller
int userenv_set(const char* name, const char* value);       // variable of the boot loader

// ---- Not called in this phone

void netGetLocalIP(EtlText& text, int kind);        // 0 IPv4, 1 IPv6
