#include "WholeFile.h"
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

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

// The new text is written beside the file, always under the same name, so that a killed writer leaves no heap of them.
bool ReplaceFile(const std::string& file, const std::string& text)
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
