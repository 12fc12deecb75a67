#include "SecretFile.h"
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include "netkeeperLog.h"

bool WriteSecretFile(const char* path, const std::string& text)
{
    const int file = open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    const bool written = file >= 0 && fchmod(file, 0600) == 0 &&
                         write(file, text.data(), text.size()) == static_cast<ssize_t>(text.size()) && fsync(file) == 0;
    if (file >= 0)
        close(file);
    if (!written)
        NKPR_ERROR("%s cannot be written\n", path);
    return written;
}
