// For tests of programmable keys: a key manager for each test, two working lines, a manual clock, and lamps and labels
// as last sent to the screens.
#pragma once
#include <gmock/gmock.h>
#include <map>
#include <string>
#include "DssKeyManager.h"

class KeyTest : public testing::Test {
protected:
    KeyTest();

    // "TYPE|LINE|VALUE|LABEL|EXTENSION" for each key; what is missing at the end is empty.
    static void WriteKeys(const std::string& file, const std::vector<std::string>& keys);
    void LoadKeys(const std::vector<std::string>& own);         // of the phone
    static std::vector<std::string> ReadKeys(const std::string& file);
    static void Set(const std::string& key, const std::string& value);      // a setting, for this test only
    void Pass(int ms);                          // lets the time pass: timers run

    CDssKey* Key(int flatNumber) const { return keys.GetDsskeyInfoByKeyIndex(flatNumber); }

    std::map<int, std::string>& lamps;          // by flat number: "", "green", "red flash 4"
    std::map<int, std::string>& labels;
    std::map<int, int>& states;                 // iStatus, as the screens last got it
    std::vector<int>& typed;                    // keys
    bool &inCall, &doNotDisturb, &forwards;
    CDssKeyManager keys;
};
