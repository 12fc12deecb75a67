#include "Features/UnlockPin.h"
#include "PageTools.h"
#include "filePassword.h"

std::optional<std::string> StoredPin(const std::optional<std::string>& pin)
{
    if (!pin || pin->empty())                   // empty: removes the PIN
        return pin;
    const std::string hash = CanBeTyped(*pin) ? filePassword::GetEncryptedText(pin->c_str()) : "";
    return hash.empty() ? std::nullopt : std::optional<std::string>(hash);
}

std::string WhyPinRefused(const std::optional<std::string>& pin)
{
    return !pin || pin->empty() || CanBeTyped(*pin) ? "" : "The PIN must be one that can be typed on the phone.";
}
