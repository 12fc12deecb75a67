// Digits may be a PIN, so no log shows the lParam of these messages.
#pragma once
#include "messages.h"

constexpr bool IsDigitMessage(uint32_t id) { return id == SEND_REMOTE_DTMF || id == PLAY_LOCAL_DTMF; }
