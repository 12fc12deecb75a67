#pragma once
#include <cstdint>

// S to "app_sipServer": a command of sipctl | – | – | text, its words joined by line ends. Reply: what sipctl prints.
constexpr uint32_t SIP_REQ_CONTROL = 0x4FFFF;
