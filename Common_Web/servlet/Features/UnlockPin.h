// The PIN that unlocks the phone's keys. Two pages can set it.
#pragma once
#include <optional>
#include <string>

// What is stored of it: only a hash; none for what nobody can type on the phone.
std::optional<std::string> StoredPin(const std::optional<std::string>& pin);
std::string WhyPinRefused(const std::optional<std::string>& pin);       // "": it is not
