#include "Features/UnlockPin.h"
#include "PageTools.h"
#include "configParser.h"
#include "filePassword.h"

std::optional<std::string> StoredPin(const std::optional<std::string>& pin)
{
    if (!pin || pin->empty())                   // empty: there shall be none
        return pin;
    const std::string stored = configParser_GetConfigString("UnlockPIN");
    const std::string hash =
        CanBeTyped(*pin) ? filePassword::GetEncryptedText(pin->c_str(), stored.empty() ? nullptr : stored.c_str()) : "";
    return hash.empty() ? std::nullopt : std::optional<std::string>(hash);
}
