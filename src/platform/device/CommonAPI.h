// Small helpers for texts, folders and list windows that the phone's libraries share. Any thread may call.
#pragma once
#include <list>
#include <string>
enum TrimType { TRIM_START = 1, TRIM_BOTH = 3 };
enum StringConvertType { CONVERT_LOWER = 1 };
enum StringMatchType { MATCH_ANYWHERE = 1 };

[[gnu::format(printf, 1, 2)]] std::string CommonAPI_FormatString(const char* format, ...);

// Replaces every occurrence of `from`. Inserted text is not searched again, and an empty `from` changes nothing.
std::string CommonAPI_TranslateString(const std::string& text, const std::string& from, const std::string& to);
std::string CommonAPI_TrimString(const std::string& text, const std::string& chars, TrimType type);     // any of chars
std::string CommonAPI_TrimWhitespaceFromString(const std::string& text, TrimType type);
std::string CommonAPI_StringConvert(const std::string& text, StringConvertType type);       // ASCII letters only
bool CommonAPI_StringMatch(const std::string& text, const std::string& key, bool caseSensitive, StringMatchType type);
bool CommonAPI_EndsWith(const std::string& text, const std::string& ending);
// Truncates the text to `bytes`, but never inside a UTF-8 character. Names, titles and reasons from outside may have
// any length, and drawing a megabyte takes seconds: so cut them where they are received.
std::string CommonAPI_CutText(const std::string& text, size_t bytes = 2000);
bool CommonAPI_IsSearchByT9(const std::string& key);        // only keypad characters, at least one
void CommonAPI_ParseStringBySeparator(const std::string& text, char separator, std::list<std::string>& out);  // appends
std::string CommonAPI_EscapeUrl(const std::string& text);       // for a name or value inside an address
std::string CommonAPI_UnescapeUrl(const std::string& text);     // "%00" stays as it is

std::string CommonAPI_PublicUrl(const std::string& url);        // without login and query, for logs and screens

// ("line_3", "line_x") gives 3; -1 when the prefix differs or no digit follows it.
int CommonAPI_ParseIdByClickAction(const std::string& action, const std::string& form);
// "OpenPage(status_list.xml)" gives "OpenPage" and "status_list.xml"; false for any other form.
bool CommonAPI_ParseActionInfo(std::string* type, std::string* content, const std::string& action);
// The part of a list of `total` rows that a window of `count` rows from `start` on shows: from <= row < to. False if it
// is empty; then `from` and `to` are unchanged.
bool CommonAPI_GetFromAndToIndex(int* from, int* to, int start, int count, int total);

// Append names in byte order, with or without the folder in front; false when the folder cannot be read. The filter is
// a list of endings (".wav,.WAV"), "" for every file; subfolders are never searched.
bool CommonAPI_FindFilesInDirectory(std::list<std::string>* out, const std::string& folder, const std::string& filter,
                                    bool fullPath, bool subfolders);

bool CommonAPI_IsTestModePrefix(const std::string& text, int zero);     // the test-mode code or its beginning

// Generation of an exported phonebook: 0 oldest, 1 older, 2 current, -1 no phonebook.
int CommonAPI_ParseContactFileType(const char* path);
// 0 when the phonebook fits; 1 no phonebook, 4 too many groups, 5 too many contacts, 6 too many in the blacklist.
int CommonAPI_CanContactFileImported(const char* path, int maxGroups, int maxContacts, int maxBlacklisted);

void CommonAPI_ResetToFatory(int option);

// ---- Not called in this phone

bool CommonAPI_FindDirectoryInDirectory(std::list<std::string>* out, const std::string& folder, bool fullPath);
int CommonAPI_GetPhoneType();       // 52
