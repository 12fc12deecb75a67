#pragma once
#include <string>
#include "etlString.h"
typedef ETL_StringHelper::chReferenceStringT<char> EtlText;

void configParser_Init();
void configParser_Uninit();
int configParser_GetConfigInt(const EtlText& key);
std::string configParser_GetConfigString(const EtlText& key);
int configParser_SetConfigInt(const EtlText& key, int value);
int configParser_SetConfigString(const EtlText& key, const EtlText& value);
std::string configParser_GetAccountConfigName(const EtlText& key, int accountId);
int configParser_CleanPassword(const std::string& copyFolder, const std::string& configFolder);
