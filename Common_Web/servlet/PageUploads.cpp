#include "PageUploads.h"
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <utility>
#include "PageText.h"
#include "PhoneNotices.h"
#include "WholeFile.h"
#include "messageData.h"
#include "trace.h"

namespace fs = std::filesystem;

bool IsPlainFileName(const std::string& name)
{
    const auto isPartOfPath = [](unsigned char c) { return c < ' ' || c == '/' || c == '\\'; };
    return !name.empty() && name != "." && name != ".." && std::none_of(name.begin(), name.end(), isPartOfPath);
}

// Accepts only a path that the server has made, since a text field of this name could hold any path.
UploadedFile::UploadedFile(HttpRequest* request, const char* field, const std::string& pattern)
{
    const size_t fixed = pattern.rfind("XXXXXX");
    if (request->saveUploadFiles(pattern.c_str()) < 1)
        return;
    const char** values = request->getParameterValues(field);
    if (!values || !values[0] || !values[1])
        return;
    const std::string path = values[0];
    if (path.size() != pattern.size() || path.compare(0, fixed, pattern, 0, fixed) != 0 ||
        !IsPlainFileName(path.substr(fixed)))
        return;
    m_path = path;
    GetSimpleUpdateFileName(values[1], m_name);
    if (!IsPlainFileName(m_name))
        m_name.clear();
}

bool UploadedFile::MoveTo(const std::string& target) const
{
    return Exists() && RenameUploadFile(m_path.c_str(), target.c_str()) == 1;
}

int ShowUploadResult(HttpResponse* response, const char* result, const std::string& forbidden)
{
    return response->render("/phone/www/WEB-INFO/template/upload-result.htm",
                            SetVariables(nullptr, {{"result", result}, {"forbidden", forbidden}}));
}

int RenameUploadFile(const char* from, const char* to)
{
    if (PutInPlace(from, to))
        return 1;
    const std::optional<std::string> content = ReadWholeFile(from);         // rename fails across file systems
    if (!content || !ReplaceFile(to, *content))
        return 0;
    unlink(from);
    return 1;
}

int GetSimpleUpdateFileName(const char* path, std::string& name)
{
    if (!path)
        return 0;
    const std::string text = path;
    name = text.substr(text.find_last_of("/\\") + 1);
    return 1;
}

int CheckUploadFile(HttpRequest* request, const char* partition, const char* folder, std::string& message,
                    bool uploadOnly, long maxTotal, long leastFree)
{
    std::error_code error;
    if (!fs::is_directory(folder, error)) {
        message = "Error:The destination folder does not exist!";
        return 0;
    }
    const long length = request->getContentLength();
    const long total = uploadOnly ? length : GetDirSize(folder) + length + 1;
    const long free = GetPartionFreeSize(partition);
    log_log(MODULE_WEB, 6, "ContentLength = %ld, TotleSize = %ld, partion_free_size = %ld, iLeastSize=%ld\n", length,
            total, free, leastFree);
    if (total <= maxTotal && free - leastFree >= length)
        return 1;
    message = "No space left!";
    return 0;
}

int CheckConfigFreeSize(HttpRequest* request, HttpResponse* response, const char* path, bool isFolder)
{
    constexpr long kKept = 5119;
    if (!request || !response)
        return 0;
    const long replaced = isFolder ? GetDirSize(path) : std::max(0L, GetFileSize(path));
    if (request->getContentLength() < GetPartionFreeSize("/config/") - kKept + replaced)
        return 1;
    SetNoticePage(response, false, "notice", "Error:No space left!");
    return 0;
}

// Writes a test file, since a changed settings file is complete before the old one is deleted.
bool CanStoreSettings()
{
    constexpr char kTestFile[] = "/config/user/trial";
    const std::string text(16384, ' ');
    const bool stored = bool((std::ofstream(kTestFile) << text).flush());
    remove(kTestFile);
    return stored;
}

long GetFileSize(const char* path)
{
    struct stat file;
    return stat(path, &file) == 0 ? long(file.st_size) : -1;
}

long GetDirSize(const char* path)
{
    struct stat entry;
    if (lstat(path, &entry) != 0) {
        log_log(MODULE_WEB, 4, "filename : %s, error info : %s\n", path, strerror(errno));
        return 0;
    }
    long size = entry.st_size;
    std::error_code error;
    for (const fs::directory_entry& child :
         S_ISDIR(entry.st_mode) ? fs::directory_iterator(path, error) : fs::directory_iterator())
        size += GetDirSize(child.path().c_str());
    return size;
}

long GetPartionFreeSize(const char* path)
{
    constexpr long kJffs2 = 0x72B6, kReservedByJffs2 = 65536, kUnlimited = 1L << 40;
    struct statfs system;
    if (statfs(path, &system) != 0)
        return 0;
    if (system.f_blocks == 0)                   // a file system without a size limit
        return kUnlimited;
    return long(system.f_bfree) * system.f_bsize - (system.f_type == kJffs2 ? kReservedByJffs2 : 0);
}

// Tar archives

struct TarHeader {
    char name[100], mode[8], uid[8], gid[8], size[12], time[12], checksum[8], type, link[100], magic[6], version[2],
        user[32], group[32], major[8], minor[8], prefix[155], rest[12];
};
static_assert(sizeof(TarHeader) == 512);

static bool IsChecksumValid(const TarHeader& header)
{
    unsigned sum = 8 * ' ';
    const auto* bytes = reinterpret_cast<const unsigned char*>(&header);
    for (size_t i = 0; i < sizeof header; ++i)
        if (i < offsetof(TarHeader, checksum) || i >= offsetof(TarHeader, type))
            sum += bytes[i];
    return strtoul(textOf(header.checksum).c_str(), nullptr, 8) == sum;
}

// Where the entry belongs, "" when that is outside the folder.
static fs::path PlaceOf(const std::string& name, const fs::path& folder)
{
    const fs::path place = fs::path(name).lexically_normal();
    if (place.is_absolute() || place.empty() || *place.begin() == "..")
        return {};
    return folder / place;
}

static bool CopyOut(std::istream& archive, uint64_t size, const fs::path& place)
{
    std::ofstream file;
    if (!place.empty()) {
        std::error_code error;
        fs::create_directories(place.parent_path(), error);
        file.open(place, std::ios::binary | std::ios::trunc);
    }
    char block[512];
    for (uint64_t left = (size + 511) / 512 * 512; left > 0; left -= sizeof block) {
        if (!archive.read(block, sizeof block))
            return false;
        const uint64_t unread = left - ((size + 511) / 512 * 512 - size);
        if (!place.empty())
            file.write(block, std::streamsize(std::min<uint64_t>(sizeof block, unread)));
    }
    return place.empty() || file.flush();
}

bool UnpackArchive(const std::string& archive, const std::string& folder)
{
    std::ifstream file(archive, std::ios::binary);
    TarHeader header;
    std::string longName;
    int count = 0;
    while (file.read(reinterpret_cast<char*>(&header), sizeof header)) {
        if (!header.name[0])
            return count > 0;                   // the end mark
        if (!IsChecksumValid(header))
            return false;
        const uint64_t size = strtoull(textOf(header.size).c_str(), nullptr, 8);
        if (header.type == 'L') {               // the name of the next entry
            const uint64_t room = (size + 511) / 512 * 512;
            std::string padded(room > 8192 ? 0 : room, 0);
            if (padded.empty() || !file.read(padded.data(), std::streamsize(padded.size())))
                return false;
            longName = padded.c_str();
            continue;
        }
        const std::string prefix = strncmp(header.magic, "ustar", 6) == 0 ? textOf(header.prefix) : "";
        const std::string name = !longName.empty() ? std::exchange(longName, "")
                                 : prefix.empty()  ? textOf(header.name)
                                                   : prefix + "/" + textOf(header.name);
        const fs::path place = PlaceOf(name, folder);
        const bool isFile = header.type == '0' || header.type == 0;
        std::error_code error;
        if (header.type == '5' && !place.empty())
            fs::create_directories(place, error);
        if (error || !CopyOut(file, size, isFile ? place : fs::path()))
            return false;
        ++count;
    }
    return false;                               // truncated
}
