#include "absent.h"

#include "filePassword.h"

filePassword::filePassword(const char* path)
{
    Absent(__func__);
}

bool filePassword::IsRightUserPassword(const char* user, const char* password) const
{
    Absent(__func__);
    return {};
}

bool filePassword::SetUserPassword(const char* user, const char* password)
{
    Absent(__func__);
    return {};
}

void filePassword::RemoveUser(const char* user)
{
    Absent(__func__);
}

std::vector<std::string> filePassword::GetUsers() const
{
    Absent(__func__);
    return {};
}

bool filePassword::SaveToFile(const char* path) const
{
    Absent(__func__);
    return {};
}

std::string filePassword::GetEncryptedText(const char* text, const char* salt)
{
    Absent(__func__);
    return {};
}

void filePassword::RecordPasswordLog(const char* time, const char* source, const char* stored, const char* input)
{
    Absent(__func__);
}

bool filePassword::IsIncludeInvalidChar(const char* text)
{
    Absent(__func__);
    return {};
}
