#pragma once
#include <list>
#include <string>
enum TrimType { TRIM_START = 1, TRIM_BOTH = 3 };
enum StringConvertType { CONVERT_LOWER = 1 };
enum StringMatchType { MATCH_ANYWHERE = 1 };

std::string CommonAPI_FormatString(const char* format, ...);
std::string CommonAPI_TranslateString(const std::string& text, const std::string& from, const std::string& to);
std::string CommonAPI_TrimString(const std::string& text, const std::string& chars, TrimType type);
std::string CommonAPI_TrimWhitespaceFromString(const std::string& text, TrimType type);
std::string CommonAPI_StringConvert(const std::string& text, StringConvertType type);
bool CommonAPI_StringMatch(const std::string& text, const std::string& key, bool caseSensitive, StringMatchType type);
bool CommonAPI_IsSearchByT9(const std::string& key);
void CommonAPI_ParseStringBySeparator(const std::string& text, char separator, std::list<std::string>& out);
int CommonAPI_ParseIdByClickAction(const std::string& action, const std::string& form);
bool CommonAPI_ParseActionInfo(std::string* type, std::string* content, const std::string& action);
bool CommonAPI_GetFromAndToIndex(int* from, int* to, int start, int count, int total);
bool CommonAPI_FindFilesInDirectory(std::list<std::string>* out, const std::string& folder, const std::string& filter, bool fullPath, bool subfolders);
bool CommonAPI_FindDirectoryInDirectory(std::list<std::string>* out, const std::string& folder, bool fullPath);
bool CommonAPI_IsTestModePrefix(const std::string& text, int zero);
int CommonAPI_ParseContactFileType(const char* path);
int CommonAPI_CanContactFileImported(const char* path, int maxGroups, int maxContacts, int maxBlacklisted);
void CommonAPI_ResetToFatory(int option);
int CommonAPI_GetPhoneType();
