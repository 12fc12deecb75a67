#include "absent.h"

#include "PageTools.h"

bool ReplaceStrByStr(std::string& text, const std::string& from, const std::string& to)
{
    Absent(__func__);
    return {};
}

int ReplaceStr(std::string& text, const char* pattern, const char* with)
{
    Absent(__func__);
    return {};
}

void ReplaceSpecailStrs(std::string& text)
{
    Absent(__func__);
}

int restructureString(char quote, const std::string& in, std::string& out)
{
    Absent(__func__);
    return {};
}

void removeSpace(std::string& text)
{
    Absent(__func__);
}

int String2List(VNList<std::string>& list, const std::string& text, char separator)
{
    Absent(__func__);
    return {};
}

HtmlText GetStringAndReplaceChar(_HREGISTRY_* section, const char* key, const char* defaultValue)
{
    Absent(__func__);
    return HtmlText(nullptr);
}

bool RegSetString(_HREGISTRY_* section, const char* key, const char* value, bool logChange)
{
    Absent(__func__);
    return {};
}

int LocalTime2StrTime(time_t time, std::string& first, std::string& second, std::string& third, std::string& separator,
                      std::string& timeText, int dateFormat, int timeFormat)
{
    Absent(__func__);
    return {};
}

std::string GetMonth(const int& month)
{
    Absent(__func__);
    return {};
}

std::string GetWeeday(const int& day)
{
    Absent(__func__);
    return {};
}

int GetBase64Value(char c)
{
    Absent(__func__);
    return {};
}

int Base64Dec(unsigned char* out, const unsigned char* text, int length)
{
    Absent(__func__);
    return {};
}

int Base64Enc(unsigned char* out, const unsigned char* data, int length)
{
    Absent(__func__);
    return {};
}

int ReadFiles::FindFiles(std::list<std::string>* names, const std::string& folder, const std::string& ending,
                         bool fullPath, bool keepEnding)
{
    Absent(__func__);
    return {};
}

int CommandShell(const char* line)
{
    Absent(__func__);
    return {};
}

void EncryptString(const char* text, std::string& out, const char* salt)
{
    Absent(__func__);
}

void writeShareText(const char* name, const char* text, int length)
{
    Absent(__func__);
}

ETL_StringHelper::chReferenceStringT<char> readShareText(const char* name)
{
    Absent(__func__);
    return {};
}

bool IsContactNeedUpdate(int& type)
{
    Absent(__func__);
    return {};
}

int SetDefalutUpdate()
{
    Absent(__func__);
    return {};
}
