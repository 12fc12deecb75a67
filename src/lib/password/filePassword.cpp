#include "filePassword.h"
#include <crypt.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <memory>
#include "WholeFile.h"

// An unreadable file does not count as missing: nobody can log in then, not even with the passwords of a new phone.
static bool IsMissing(const char* path) { return access(path, F_OK) != 0 && errno == ENOENT; }

filePassword::filePassword() : filePassword(IsMissing(kPhoneUsers) ? "/phone/factory/data/htpasswd" : kPhoneUsers) {}

filePassword::filePassword(const char* path)
{
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (m_users.empty() && line.compare(0, 3, "\xEF\xBB\xBF") == 0)        // byte order mark of an editor
            line.erase(0, 3);
        line.erase(line.find_last_not_of('\r') + 1);
        const size_t colon = line.find(':');
        if (colon != std::string::npos)
            m_users.push_back({line.substr(0, colon), line.substr(colon + 1)});
    }
}

bool filePassword::IsRightUserPassword(const char* user, const char* password) const
{
    return password && IsEncryptedAs(password, GetEncrypted(user));
}

bool filePassword::IsEncryptedAs(const char* text, const std::string& encrypted)
{
    return !encrypted.empty() && GetEncryptedText(text, encrypted.c_str()) == encrypted;
}

// A truncated hash may still begin with its salt, but is shorter than a complete one.
bool filePassword::HasPassword(const char* user) const
{
    const std::string encrypted = GetEncrypted(user);
    return !encrypted.empty() && GetEncryptedText("", encrypted.c_str()).size() == encrypted.size();
}

bool filePassword::SetUserPassword(const char* user, const char* password)
{
    if (!user || !*user || strpbrk(user, ":\r\n") || !password)
        return false;
    const std::string encrypted = GetEncryptedText(password);
    if (encrypted.empty())
        return false;
    for (User& known : m_users)
        if (known.name == user) {
            known.encrypted = encrypted;
            return true;
        }
    m_users.push_back({user, encrypted});
    return true;
}

void filePassword::RemoveUser(const char* user)
{
    const auto isUser = [user](const User& known) { return user && known.name == user; };
    m_users.erase(std::remove_if(m_users.begin(), m_users.end(), isUser), m_users.end());
}

std::vector<std::string> filePassword::GetUsers() const
{
    std::vector<std::string> names;
    for (const User& user : m_users)
        names.push_back(user.name);
    return names;
}

std::string filePassword::GetEncrypted(const char* user) const
{
    for (const User& known : m_users)
        if (user && known.name == user)
            return known.encrypted;
    return {};
}

std::string filePassword::GetNameInFile(const std::string& loginName, const std::string& oldName) const
{
    constexpr const char* kOldNames[] = {"admin", "var", "user"};          // their lines stay with the original users
    const bool isTaken = std::find(std::begin(kOldNames), std::end(kOldNames), loginName) != std::end(kOldNames);
    const bool hasLine = std::any_of(m_users.begin(), m_users.end(), [&](const User& user) {
        return user.name == loginName;
    });
    return hasLine && !isTaken ? loginName : oldName;
}

bool filePassword::MoveToOldName(const std::string& loginName, const std::string& oldName)
{
    if (GetNameInFile(loginName, oldName) == oldName)
        return false;
    RemoveUser(oldName.c_str());
    for (User& user : m_users)
        if (user.name == loginName)
            user.name = oldName;
    return true;
}

bool filePassword::SaveToFile(const char* path) const
{
    std::string text;
    for (const User& user : m_users)
        text += user.name + ':' + user.encrypted + '\n';
    chmod(path, 0600);                          // older versions may have let others read it
    return ReplaceFile(path, text);
}

// SHA-512, which uses the whole password
static std::string NewSalt()
{
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    if (!crypt_gensalt_rn("$6$", 0, nullptr, 0, salt, sizeof salt))
        abort();                                // no random bytes for the salt
    return salt;
}

std::string filePassword::GetEncryptedText(const char* text, const char* salt)
{
    if (!text)
        return {};
    const auto room = std::make_unique<crypt_data>();       // 32 kB
    const char* encrypted = crypt_r(text, salt ? salt : NewSalt().c_str(), room.get());
    return encrypted && *encrypted != '*' ? encrypted : "";         // "*0" is crypt's failure
}

void filePassword::RecordPasswordLog(const char* time, const char* source, const char* input)
{
    for (const char* text : {time, source, input})
        if (IsIncludeInvalidChar(text))
            return;
    const std::string line = std::string(time) + ": source[" + source + "],input[" + input + "]\n";
    const int log = open("/config/webrecord.log", O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (log < 0)
        return;
    if (write(log, line.data(), line.size()) == ssize_t(line.size()))
        fdatasync(log);
    close(log);
}

bool filePassword::IsIncludeInvalidChar(const char* text)
{
    return !text ||
           std::any_of(text, text + strlen(text), [](unsigned char c) { return c < ' ' || strchr("[]\x7f", c); });
}
