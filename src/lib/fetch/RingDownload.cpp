#include <fcntl.h>
#include <strings.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <charconv>
#include <cstring>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>
#include "Md5.h"
#include "TransferFile.h"
#include "TransferResult.h"
#include "TransferSettings.h"

namespace fs = std::filesystem;

// In a server's URL, these hosts mean a built-in ring of the phone, not a file.
static const char* const kHostsWithoutFile[] = {"127.0.0.1", "example.com"};
static const char* const kRingPrefixes[] = {"ringtone-", "Bellcore-dr", "MyMelody"};

static const char kCacheFolder[] = "/tmp";
static const size_t kMaxCached = 20;
static const uint32_t kLargestRing = 200 * 1024;

// Every ring has this format at this position: mu-law, one channel, 8000 bytes a second.
static const size_t kFormatPosition = 8;
static const std::string kFormat("WAVEfmt \x12\0\0\0\x07\0\x01\0\x40\x1f\0\0\x40\x1f\0\0\x01\0", 26);

// --- rings of the phone

static bool StartsWith(const std::string& text, const char* prefix)
{
    return strncasecmp(text.c_str(), prefix, strlen(prefix)) == 0;
}

static int FindRing(const std::string& text, int& ring)
{
    if (text.empty())
        return 0;
    for (const char* prefix : kRingPrefixes) {
        if (StartsWith(text, prefix)) {
            uint16_t number;
            if (std::from_chars(text.data() + strlen(prefix), text.data() + text.size(), number).ec == std::errc())
                ring = number;
            return 1;
        }
    }
    for (const dl_ring_cfg& entry : CurrentSettings().rings) {
        if (strcasecmp(entry.text, text.c_str()) == 0) {
            ring = entry.ring;
            return 1;
        }
    }
    return 0;
}

// --- rings from a server

static void DropOldRings()
{
    std::vector<std::pair<fs::file_time_type, fs::path>> rings;
    std::error_code error;
    for (fs::directory_iterator entry(kCacheFolder, error), end; !error && entry != end; entry.increment(error)) {
        const std::string name = entry->path().filename();
        if (name.find_first_not_of("0123456789abcdef") == 32 && name.substr(32) == ".wav")
            rings.emplace_back(entry->last_write_time(error), entry->path());
    }
    std::sort(rings.rbegin(), rings.rend());
    for (size_t i = kMaxCached; i < rings.size(); i++)
        unlink(rings[i].second.c_str());
}

static bool IsTooLong(dl_http_handle* handle)
{
    const char name[] = "content-length:";
    const char* line = dl_http_find_header_by_name(handle, name);
    return line && StartsWith(line, name) && strtoull(line + strlen(name), nullptr, 10) > kLargestRing;
}

static bool Store(dl_http_handle* handle, const std::string& path)
{
    if (IsTooLong(handle))
        return Refuse(LIBD_HTTP, false, "File size exceeded\n");
    dl_error_info error{};
    std::string start(512, '\0');
    const int got = dl_http_read(handle, start.data(), unsigned(start.size()), &error);
    if (got <= 0)
        return Refuse(LIBD_HTTP, false, "read error\n");
    start.resize(size_t(got));
    if (start.size() < kFormatPosition + kFormat.size() || start.compare(kFormatPosition, kFormat.size(), kFormat) != 0)
        return Refuse(LIBD_HTTP, false, "Wrong Wave Format\n");

    const auto read = [&](char* buffer, unsigned length) {
        if (start.empty())
            return dl_http_read(handle, buffer, length, &error);
        const size_t copied = start.copy(buffer, length);
        start.erase(0, copied);
        return int(copied);
    };
    if (ReceiveToFile(path, kLargestRing, read, LIBD_HTTP, &error) >= 0)
        return true;
    if (error.code == DL_ERR_PARAMETER)
        libd_log(LIBD_HTTP, LIBD_ERROR, "can't open file:%s\n", path.c_str());
    return Refuse(LIBD_HTTP, false, "Down load Error\n");
}

static bool Download(const char* url, const std::string& path)
{
    dl_url_info request{};
    request.url = url;
    char redirected[DL_URL_BUFFER_SIZE];
    dl_error_info error{};
    dl_http_handle* handle = nullptr;
    if (dl_http_open(&handle, &request, redirected, &error) != 0) {
        libd_log(LIBD_HTTP, LIBD_ERROR, "http open error, code:%d, msg:%s\n", error.code, error.message);
        return false;
    }
    const bool stored = Store(handle, path);
    dl_http_close(handle);
    return stored;
}

// The file with the ring, empty when there is none.
static std::string FetchRing(const char* url)
{
    const std::string ring = std::string(kCacheFolder) + "/" + CMd5::Of(url) + ".wav";
    if (utimensat(AT_FDCWD, ring.c_str(), nullptr, 0) == 0) // cached; the new time marks it as just used
        return ring;
    if (!Download(url, ring))
        return "";
    DropOldRings();
    return ring;
}

static bool HasRingFile(const char* host)
{
    return std::none_of(std::begin(kHostsWithoutFile), std::end(kHostsWithoutFile),
                        [&](const char* without) { return strcasecmp(host, without) == 0; });
}

int dl_distinctive_ringtone_download(const char* url, const char* info, int* ring, char* path, int path_size)
{
    if (!ring || !path) {
        libd_log(LIBD_HTTP, LIBD_ERROR, "Invalid Parameter, Try to use default ringtone\n");
        return 0;
    }
    *ring = -1;
    const size_t size = size_t(std::max(path_size, 0));
    CopyText(path, size, "");
    const std::string text = info ? info : "";
    if (!url || !*url)
        return FindRing(text, *ring);
    const std::unique_ptr<dl_url, decltype(&dl_url_free)> parsed(dl_url_parse(url, nullptr, nullptr, nullptr),
                                                                 dl_url_free);
    if (!parsed)
        return FindRing(text.empty() ? url : text, *ring);
    const std::string file = HasRingFile(parsed->host) ? FetchRing(url) : "";
    if (file.empty())
        return FindRing(text, *ring);
    CopyText(path, size, file);
    return 1;
}
