/*
 * Reads files whole, and replaces them so that a reader or a power cut finds a complete version.
 * ReplaceFile writes a neighbour of the file, gives it a later time and the old mode, and passes
 * it to PutInPlace. That syncs the content, renames it and syncs the folder, in this order. Paths
 * in /tmp skip the syncs.
 */
#include "WholeFile.h"
#include <cerrno>
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

namespace {

// A write may take only part of the text, so each round continues after the bytes already taken.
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

// Readers recognise a new version by its time, too, so it must be later than that of the old file.
bool SetTime(int fd, const struct stat& old)
{
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    // An equal time counts as too old as well. The old time plus one nanosecond is used then: 5 s
    // 999999999 ns becomes 6 s 0 ns.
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

// Syncs the content of a file, or the names in a folder, to the disk.
bool Sync(const fs::path& path)
{
    const int fd = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSynced = fd >= 0 && fsync(fd) == 0;
    if (fd >= 0)
        close(fd);
    return isSynced;
}

// Skips symbolic links, because opening one would sync its target instead.
bool SyncAll(const fs::path& path)
{
    std::error_code error;
    if (fs::is_directory(path, error))
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(path, error))
            if (!entry.is_symlink() && !Sync(entry))
                return false;
    return !error && Sync(path);
}

}

// The size from fstat only reserves memory. Reading goes on until read returns 0, so pipes and
// files that report size 0 are read whole too. After an error the part already read is discarded.
std::optional<std::string> ReadWholeFile(int fd)
{
    std::string text;
    struct stat info {};
    if (fstat(fd, &info) == 0 && S_ISREG(info.st_mode))
        text.reserve(info.st_size);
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

// Nothing in "/tmp" outlives a power cut anyway.
static bool IsOnDisk(const std::string& path) { return path.compare(0, 5, "/tmp/") != 0; }
// A rename or removal changes the folder, so the folder has to be synced. The "." turns the empty
// parent of a bare file name into the current folder.
static bool SyncFolder(const std::string& path) { return !IsOnDisk(path) || Sync(fs::path(path).parent_path() / "."); }

bool PutInPlace(const std::string& fresh, const std::string& path)
{
    // Must precede the rename, or a power cut could leave the final name on incomplete content.
    if (IsOnDisk(path) && !SyncAll(fresh))
        return false;
    // A plain rename cannot replace a folder that has contents. Exchanging the two names leaves no
    // moment without a folder; afterwards "fresh" names the old one, which is deleted.
    if (rename(fresh.c_str(), path.c_str()) != 0) {
        const bool isFolder = errno == ENOTEMPTY || errno == EEXIST;
        if (!isFolder || renameat2(AT_FDCWD, fresh.c_str(), AT_FDCWD, path.c_str(), RENAME_EXCHANGE) != 0)
            return false;
        std::error_code ignored;
        fs::remove_all(fresh, ignored);
    }
    return SyncFolder(path);
}

bool RemoveFile(const std::string& path)
{
    std::error_code error;
    const auto removed = fs::remove_all(path, error);
    // If nothing was there, no name has changed and no sync is needed.
    return !error && (removed == 0 || SyncFolder(path));
}

static thread_local int g_failed = 0;
int FailedReplacements() { return g_failed; }

// Writes the new text beside the file, always under the same name, so that killed writers leave at most one file.
static bool Replace(const std::string& file, const std::string& text)
{
    struct stat old {};
    const bool exists = stat(file.c_str(), &old) == 0;
    const std::string fresh = file + ".new";
    // A killed writer may have left this file, and O_EXCL would then refuse to create it.
    unlink(fresh.c_str());
    const int fd = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (fd < 0)
        return false;
    // The time is set after the writing, which would change it again. For a new file "old" is all
    // zeros, so the current time is used.
    bool written = WriteAll(fd, text) && SetTime(fd, old) && (!exists || fchmod(fd, old.st_mode & 07777) == 0);
    // Closes first, so that the descriptor is released even after a failure, and a late write
    // error still prevents the rename.
    written = close(fd) == 0 && written && PutInPlace(fresh, file);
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
