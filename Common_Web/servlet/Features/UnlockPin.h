// The PIN that unlocks the phone's keys. Two pages can set it.
#pragma once
#include <optional>
#include <string>

// The hash to store; none for a PIN that cannot be typed on the phone.
std::optional<std::string> StoredPin(const std::optional<std::string>& pin);
std::string WhyPinRefused(const std::optional<std::string>& pin);       // "": accepted
