// Kernel switches that are set by writing a text into a file.
#include <fcntl.h>
#include "DeviceFile.h"
#include "standin.h"

namespace {

// Each write becomes one record and is reported as complete; reading finds an empty file. The path
// is copied, so it need not outlive the open call.
class CProcFile : public CDeviceFile {
public:
    explicit CProcFile(const char* path) : m_path(path) {}

    ssize_t Read(void*, size_t) override { return 0; }
    ssize_t Write(const void* data, size_t size) override
    {
        standin_record("proc %s %s", m_path.c_str(), std::string(static_cast<const char*>(data), size).c_str());
        return static_cast<ssize_t>(size);
    }

private:
    const std::string m_path;
};

std::shared_ptr<CDeviceFile> OpenDriverSwitch(const char* path, int) { return std::make_shared<CProcFile>(path); }

std::shared_ptr<CDeviceFile> OpenKernelSetting(const char* path, int flags)
{
    // Null leaves the file to the kernel: for reading, so the true values are seen, and with "real
    // = 1", when writes take effect and are not recorded here.
    if ((flags & O_ACCMODE) == O_RDONLY || standin_get("network", "real", "0") == "1")
        return nullptr;
    return OpenDriverSwitch(path, flags);
}

// The entries under "/proc/emac/" and the firewall switch are simulated whatever "real" says; only
// "/proc/sys/" depends on it.
const DeviceRegistration kFiles[] = {
    {"/proc/emac/", OpenDriverSwitch},
    {"/proc/net/firewall_start", OpenDriverSwitch},
    {"/proc/sys/", OpenKernelSetting},
};

}
