// Every setting of the phone by its key, see configuration-keys.tsv. Values lie in ini files that other programs read
// too; nothing announces a change. Any thread of any process may call.
//
// The table names the type of a setting: "text", "int", or the numbers that it may have, "1..4094". Other values
// are never stored, but one that is already in a file is returned unchecked.
#pragma once
#include <optional>
#include <string>
#include "etlString.h"
typedef ETL_StringHelper::chReferenceStringT<char> EtlText;

constexpr int SIP_LINES = 6;                    // accounts 0 to 5; account 6 is for calls to IP addresses

void configParser_Init();                                   // makes the account files that are missing
void configParser_Uninit();
int configParser_GetConfigInt(const EtlText& key);
std::string configParser_GetConfigString(const EtlText& key);

// 1 when the value differs from the one before; 0 also when it is not allowed or could not be stored.
int configParser_SetConfigInt(const EtlText& key, int value);
int configParser_SetConfigString(const EtlText& key, const EtlText& value);

// For checking a user's input. The empty text is always allowed: it stands for the default.
struct SettingRange {
    int first, last;
};
bool configParser_Allows(const EtlText& key, const EtlText& value);
std::optional<SettingRange> configParser_GetRange(const EtlText& key);     // an account's key needs no "#2" here

// The name of an account's setting, to be passed to the functions above.
std::string configParser_GetAccountConfigName(const EtlText& key, int accountId);

// Empties every secret in a copy of the configuration. 0 when a file of the copy could not be written.
int configParser_CleanPassword(const std::string& copyFolder, const std::string& configFolder);
