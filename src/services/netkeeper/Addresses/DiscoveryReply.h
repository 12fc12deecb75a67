// Management tools on the link ask by ARP which phones there are; each answers with its versions.
#pragma once
#include <string>
#include "ArpLink.h"

inline constexpr int kDiscoveryAnswer = 4;      // ARP operation

// 0, or 1 when it could not be sent. Nothing is sent without socket, interface or target address.
int SendDiscoveryReply(int socket, int operation, const std::string& interfaceName, uint32_t sender,
                       const MacAddress& targetMac, uint32_t target, const MacAddress& destination);
const std::string& GetFirmwareVersionText();
