// The settings of forwarding and do-not-disturb. The phone has one set of them and each account another, under the same
// names with "Account" before them: "DndStatus" and "AccountDndStatus".
#pragma once
#include <algorithm>
#include <string>
#include "configParser.h"

enum ForwardType : int {                        // bits: a mask where the parameter is an int
    FORWARD_ANY = 0, FORWARD_ALWAYS = 1, FORWARD_BUSY = 2, FORWARD_NO_ANSWER = 4, FORWARD_ALL = 7
};

struct ForwardSettings {                        // of one kind of forwarding
    ForwardType id;
    const char *on, *target, *onCode, *offCode;
    const char* rings = nullptr;                // FORWARD_NO_ANSWER only: how many before the call is forwarded
};
constexpr ForwardSettings kForwardSettings[] = {
    {FORWARD_ALWAYS, "AlwaysForwardSwitch", "AlwaysForwardTarget", "AlwaysForwardOnCode", "AlwaysForwardOffCode"},
    {FORWARD_BUSY, "BusyForwardSwitch", "BusyForwardTarget", "BusyForwardOnCode", "BusyForwardOffCode"},
    {FORWARD_NO_ANSWER, "NoAnswerForwardSwitch", "NoAnswerForwardTarget", "NoAnswerForwardOnCode",
     "NoAnswerForwardOffCode", "NoAnswerForwardDelayTime"},
};

// The full name of one of these settings, for configParser.h; account -1: the phone's.
inline std::string AwaySettingOf(int account, const char* setting)
{
    return account == -1 ? setting : configParser_GetAccountConfigName(std::string("Account") + setting, account);
}

constexpr int kRingSeconds = 6;                 // of one ring

constexpr int SecondsBeforeForward(int rings)
{
    constexpr int kLongest = 116;               // s; before most servers give up
    return std::min(rings * kRingSeconds, kLongest);
}
