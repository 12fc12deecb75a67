// The message by which sipctl controls the SIP client.
#pragma once
#include <cstdint>

// S to "app_sipServer": a command of sipctl; reply: what it prints | – | – | text, its words joined by line ends
constexpr uint32_t SIP_REQ_CONTROL = 0x4FFFF;
