#pragma once
#include <ctime>
#include "etlString.h"
typedef ETL_StringHelper::chReferenceStringT<char> EtlText;

int netIsNetworkReady();
int netIsCableConnected();
int netIsIPConflictting();
int netGetNetworkSta();
int netGetIPv6Status();
int netGetNetworkMode();
int netGetNetworkType();
int netGetIPv6Type();
bool netGetWanIP(EtlText& text);
void netGetLocalIP(EtlText& text, int kind);
bool netGetLocalIPv4(EtlText& text);
bool netGetWanNetmaskIPv4(EtlText& text);
bool netGetWanGatewayIPv4(EtlText& text);
bool netGetWanPrimaryDNSIPv4(EtlText& text);
bool netGetWanSecondaryDNSIPv4(EtlText& text);
bool netGetLocalIPv6(EtlText& text);
bool netGetWanNetmaskIPv6(EtlText& text);
bool netGetWanPrefixIPv6(EtlText& text);
bool netGetWanGatewayIPv6(EtlText& text);
bool netGetWanPrimaryDNSIPv6(EtlText& text);
bool netGetWanSecondaryDNSIPv6(EtlText& text);
bool netGetLanIP(EtlText& text);
EtlText netGetMACText(char separator, int flag = 0);
bool netIsValidIP(const char* text);
bool netIsValidIPV6(const char* text);
int netIsIPUsed(const char* ip);
time_t netGetLocalTime();
int netSetLocalTime(int year, int month, int day, int hour, int minute, int second);
int GetPhoneType();
const char* dev_get_hardware_type();
const char* str_dev_get_hardware_version();
int dev_set_led_status(int word);
int dev_set_backlight_level(int percent);
int feed_watch_dog(int interval);
int close_watch_dog();
int sysreboot(int mode);
int userenv_set(const char* name, const char* value);
