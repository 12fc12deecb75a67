// Tells which files in "/config" and "/data" a power cut would destroy. Only one source of a test program may include
// this.
#pragma once
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>
#include <filesystem>
#include <mutex>
#include <set>
#include <string>
#include <tuple>
#include <vector>

class FakeDisk {
public:
    static std::vector<std::string> Files()
    {
        std::vector<std::string> files;
        for (const char* folder : {"/config", "/data"})
            for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
                files.push_back(entry.path());
        return files;
    }

    // Notes what fsync saves: of a file its content, of a folder all names, as a file system has one journal for them.
    void Keep(const std::string& path)
    {
        const std::lock_guard lock(m_mutex);
        m_contents.insert(ContentOf(path));
        if (std::filesystem::is_directory(path))
            for (const std::string& file : Files())
                m_names.emplace(file, InfoOf(file).st_ino);
    }
    bool Has(const std::string& path)
    {
        const std::lock_guard lock(m_mutex);
        const struct stat info = InfoOf(path);
        return m_names.count({path, info.st_ino}) > 0 &&
               (!S_ISREG(info.st_mode) || m_contents.count(ContentOf(path)) > 0);
    }

private:
    using Content = std::tuple<ino_t, off_t, time_t, long>;

    static struct stat InfoOf(const std::string& path)
    {
        struct stat info {};
        lstat(path.c_str(), &info);
        return info;
    }
    static Content ContentOf(const std::string& path)
    {
        const struct stat info = InfoOf(path);
        return {info.st_ino, info.st_size, info.st_mtim.tv_sec, info.st_mtim.tv_nsec};
    }

    std::mutex m_mutex;
    std::set<Content> m_contents;
    std::set<std::pair<std::string, ino_t>> m_names;
};

static FakeDisk g_disk;

static int KeepOpenFile(int fd, long call)
{
    std::error_code ignored;
    g_disk.Keep(std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(fd), ignored));
    return int(syscall(call, fd));
}
extern "C" int fsync(int fd) { return KeepOpenFile(fd, SYS_fsync); }
extern "C" int fdatasync(int fd) { return KeepOpenFile(fd, SYS_fdatasync); }

class PowerCut {
public:
    PowerCut()                                  // treats all present files as safe on the disk
    {
        g_disk.Keep("/config");
        for (const std::string& file : FakeDisk::Files())
            g_disk.Keep(file);
    }

    // Files written since then whose content or name is not on the disk.
    std::vector<std::string> LostFiles() const
    {
        std::vector<std::string> lost;
        for (const std::string& file : FakeDisk::Files())
            if (!g_disk.Has(file))
                lost.push_back(file);
        return lost;
    }
};
