#include "TransferFile.h"
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <string_view>
#include <vector>
#include "Md5.h"
#include "TransferResult.h"
#include "WholeFile.h"

static const size_t kPieceSize = 64 * 1024;
static const size_t kCopyPieceSize = 512 * 1024;

namespace {

class CFile {
public:
    explicit CFile(const char* path, int flags = O_RDONLY, mode_t mode = 0)
        : m_file(open(path, flags | O_CLOEXEC, mode))
    {
    }
    ~CFile() { Close(); }
    CFile(const CFile&) = delete;
    CFile& operator=(const CFile&) = delete;

    bool IsOpen() const { return m_file >= 0; }

    ssize_t Read(std::vector<char>& piece)
    {
        ssize_t got;
        do
            got = read(m_file, piece.data(), piece.size());
        while (got < 0 && errno == EINTR);
        return got;
    }

    bool Write(std::string_view data)
    {
        while (!data.empty()) {
            const ssize_t written = write(m_file, data.data(), data.size());
            if (written < 0 && errno != EINTR)
                return false;
            data.remove_prefix(size_t(std::max<ssize_t>(written, 0)));
        }
        return true;
    }

    bool Close()
    {
        const int file = m_file;
        m_file = -1;
        return file < 0 || close(file) == 0;
    }

private:
    int m_file;
};

// The new file gets the permissions of the one that it replaces.
mode_t ModeOf(const std::string& path)
{
    struct stat old;
    return stat(path.c_str(), &old) == 0 ? old.st_mode & 0777 : 0666;
}

// Written beside the file that it replaces once it is complete. Its name contains the thread's id, since another thread
// may be writing the same file.
class CNewFile : public CFile {
public:
    explicit CNewFile(const std::string& path) : CNewFile(path, path + "." + std::to_string(gettid())) {}
    ~CNewFile() { unlink(m_part.c_str()); }

    bool Finish() { return Close() && PutInPlace(m_part, m_path); }

private:
    CNewFile(const std::string& path, const std::string& part)
        : CFile(part.c_str(), O_WRONLY | O_CREAT | O_TRUNC, ModeOf(path)), m_path(path), m_part(part)
    {
    }

    const std::string m_path, m_part;
};

}

std::string BaseName(const std::string& path)
{
    return path.substr(path.rfind('/') + 1);
}

static int RefuseWrite(int logModule, dl_error_info* error)
{
    libd_log(logModule, LIBD_ERROR, "write file err, errno %d\n", errno);
    return Fail(error, DL_ERR_READ, "write file err");
}

// The number of bytes, or -1 with the error filled.
static int64_t Receive(CNewFile& file, uint32_t limit, const std::function<int(char*, unsigned)>& read, int logModule,
                       dl_error_info* error)
{
    std::vector<char> piece(kPieceSize);
    int64_t total = 0;
    while (const int got = read(piece.data(), unsigned(piece.size()))) {
        if (got < 0)
            return -1;
        total += got;
        if (total > limit) {
            libd_log(logModule, LIBD_ERROR, "exceed max size\n");
            return Fail(error, DL_ERR_READ, DL_TOO_LARGE + (" " + std::to_string(limit)));
        }
        if (!file.Write({piece.data(), size_t(got)}))
            return RefuseWrite(logModule, error);
    }
    return file.Finish() ? total : RefuseWrite(logModule, error);
}

int64_t ReceiveToFile(const std::string& path, uint32_t limit, const std::function<int(char*, unsigned)>& read,
                      int logModule, dl_error_info* error)
{
    CNewFile file(path);
    if (!file.IsOpen()) {
        libd_log(logModule, LIBD_ERROR, "Can't open %s\n", path.c_str());
        return Fail(error, DL_ERR_PARAMETER);
    }
    return Receive(file, limit, read, logModule, error);
}

int dl_path_is_directory(const char* path)
{
    struct stat found;
    if (!path) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "NULL path!\n");
        return 0;
    }
    return stat(path, &found) == 0 && S_ISDIR(found.st_mode);
}

int64_t dl_get_file_size(const char* path)
{
    struct stat found;
    if (!path) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "NULL path!\n");
        return -1;
    }
    return stat(path, &found) == 0 ? found.st_size : -1;
}

static int Copy(CFile& from, CNewFile& to)
{
    std::vector<char> piece(kCopyPieceSize);
    while (const ssize_t got = from.Read(piece)) {
        if (got < 0 || !to.Write({piece.data(), size_t(got)}))
            return -1;
    }
    return to.Finish() ? 0 : -1;
}

int dl_copy_file(const char* source, const char* target)
{
    CFile from(source);
    if (!from.IsOpen()) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "Source file can't open! \n");
        return -1;
    }
    CNewFile to(target);
    if (!to.IsOpen()) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "Target file can't open! \n");
        return -1;
    }
    if (Copy(from, to) == 0)
        return 0;
    libd_log(LIBD_COMMON, LIBD_ERROR, "copy %s failed, errno %d\n", source, errno);
    return -1;
}

int dl_get_file_md5(const char* path, char* out)
{
    if (!out) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "MD5 error\n");
        return -1;
    }
    CFile file(path);
    if (!file.IsOpen()) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "file can't be opened\n");
        return -1;
    }
    CMd5 sum;
    std::vector<char> piece(kPieceSize);
    while (const ssize_t got = file.Read(piece)) {
        if (got < 0)
            return -1;
        sum.Add({piece.data(), size_t(got)});
    }
    CopyText(out, 33, sum.Digits());
    return 0;
}
