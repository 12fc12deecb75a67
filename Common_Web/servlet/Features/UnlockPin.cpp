#include "Features/UnlockPin.h"
#include <cstring>
#include "PageSettings.h"
#include "PageTools.h"
#include "PageUser.h"
#include "PhoneNotices.h"
#include "etlIni.h"
#include "filePassword.h"

void StoreUnlockPin(HttpRequest* request, const char* level)
{
    constexpr char kFile[] = "/config/user/user.ini", kSection[] = "Phone_Lock", kKey[] = "Unlock_PIN";
    const char* pin = ChangedField(request, "UnlockPIN");
    if (!pin || strcmp(pin, kMask) == 0 || !CanBeTyped(pin) || !PageUser(request).MayChange(level))
        return;
    const std::string stored(etlGetProfileString(kFile, kSection, kKey, ""));
    const std::string hash = *pin ? filePassword::GetEncryptedText(pin, stored.empty() ? nullptr : stored.c_str()) : "";
    const bool isUsable = !*pin || !hash.empty();
    if (!isUsable || hash == stored)
        return;
    etlSetProfileString(kFile, kSection, kKey, hash.c_str());
    ToPhone(ST_PHONELOCK).Send();
}
