#include "WholeFile.h"
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace {

bool WriteAll(int fd, const std::string& text)
{
    size_t done = 0;
    while (done < text.size()) {
        const ssize_t size = write(fd, text.data() + done, text.size() - done);
        if (size <= 0)
            return false;
        done += size;
    }
    return true;
}

// Readers tell versions apart by the time too, so the new file is later than the old one.
bool SetTime(int fd, const struct stat& old)
{
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    if (std::tie(now.tv_sec, now.tv_nsec) <= std::tie(old.st_mtim.tv_sec, old.st_mtim.tv_nsec)) {
        now = old.st_mtim;
        if (++now.tv_nsec == 1000000000) {
            now.tv_nsec = 0;
            ++now.tv_sec;
        }
    }
    const timespec times[] = {now, now};
    return futimens(fd, times) == 0;
}

}

std::optional<std::string> ReadWholeFile(int fd)
{
    std::string text;
    char part[16384];
    ssize_t size;
    while ((size = read(fd, part, sizeof part)) > 0)
        text.append(part, size);
    return size == 0 ? std::optional(std::move(text)) : std::nullopt;
}

std::optional<std::string> ReadWholeFile(const std::string& file)
{
    const int fd = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (fd < 0)
        return std::nullopt;
    std::optional<std::string> text = ReadWholeFile(fd);
    close(fd);
    return text;
}

static thread_local int g_failed = 0;
int FailedReplacements() { return g_failed; }

// The new text is written beside the file, always under the same name, so that a killed writer leaves no heap of them.
static bool Replace(const std::string& file, const std::string& text)
{
    struct stat old {};
    const bool exists = stat(file.c_str(), &old) == 0;
    const std::string fresh = file + ".new";
    unlink(fresh.c_str());
    const int fd = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (fd < 0)
        return false;
    bool written = WriteAll(fd, text) && SetTime(fd, old) && (!exists || fchmod(fd, old.st_mode & 07777) == 0) &&
                   fdatasync(fd) == 0;          // or a power cut may leave the new name with an empty file
    written = close(fd) == 0 && written && rename(fresh.c_str(), file.c_str()) == 0;
    if (!written)
        unlink(fresh.c_str());
    return written;
}

bool ReplaceFile(const std::string& file, const std::string& text)
{
    const bool isReplaced = Replace(file, text);
    g_failed += !isReplaced;
    return isReplaced;
}
