// Simulates the drivers of the Ethernet ports.
#pragma once
#include <cstdint>
#include <optional>

// Answers the requests that the Ethernet and VLAN drivers get through an ordinary socket; nothing for others.
std::optional<int> AnswerEthernetRequest(unsigned long request, uintptr_t argument);
