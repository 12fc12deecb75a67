#include "kdev.h"

#include <cerrno>
#include <cstring>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <vector>
#include <fcntl.h>
#include <sys/ioctl.h>
#include <sys/mman.h>
#include <unistd.h>
#include "standin/DeviceFile.h"
#include "standin/EthernetDriver.h"

namespace {

class CDeviceTable {
public:
    void Register(std::string_view path, DeviceOpener open) { m_devices.push_back({path, open}); }

    std::shared_ptr<CDeviceFile> OpenFile(const char* path, int flags) const
    {
        // The first match in order of registration wins. A name that ends in a slash covers what
        // lies below it: "/dev/x/" matches "/dev/x/1" but not "/dev/x".
        for (const auto& [name, open] : m_devices)
            if (name == path || (name.back() == '/' && std::string_view(path).substr(0, name.size()) == name))
                return open(path, flags);
        return nullptr;
    }

    int Add(int fd, std::shared_ptr<CDeviceFile> file)
    {
        std::lock_guard lock(m_mutex);
        m_files[fd] = std::move(file);
        return fd;
    }

    // The shared pointer keeps the file alive for a call in progress while another thread closes
    // the descriptor.
    std::shared_ptr<CDeviceFile> Find(int fd)
    {
        std::lock_guard lock(m_mutex);
        const auto found = m_files.find(fd);
        return found == m_files.end() ? nullptr : found->second;
    }

    std::shared_ptr<CDeviceFile> Remove(int fd)
    {
        std::lock_guard lock(m_mutex);
        const auto node = m_files.extract(fd);
        return node ? node.mapped() : nullptr;
    }

private:
    struct Device {
        std::string_view path;
        DeviceOpener open;
    };
    std::vector<Device> m_devices;          // complete before main
    std::mutex m_mutex;
    std::unordered_map<int, std::shared_ptr<CDeviceFile>> m_files;
};

CDeviceTable& Table()
{
    static auto* table = new CDeviceTable;  // never destroyed: threads use their devices until the process ends
    return *table;
}

// Callers take descriptor 0 for "not open".
int AvoidDescriptorZero(int fd)
{
    if (fd != 0)
        return fd;
    // The duplicate gets a number from 3 up, clear of the standard descriptors.
    const int other = fcntl(0, F_DUPFD_CLOEXEC, 3);
    close(0);
    return other;
}

int Open(const char* path, int flags)
{
    auto file = Table().OpenFile(path, flags);
    if (!file)
        return AvoidDescriptorZero(open(path, flags, 0644));
    // An empty file in memory gives a number that no other descriptor of the process has.
    const int fd = AvoidDescriptorZero(memfd_create(path, MFD_CLOEXEC));
    return fd < 0 ? -1 : Table().Add(fd, std::move(file));
}

int Close(int fd)
{
    // The entry must go before close(fd): once the number is free, another thread's Open may get
    // it, and Remove would then take that thread's file.
    if (const auto file = Table().Remove(fd))
        file->Close();
    return close(fd);
}

ssize_t Read(int fd, void* buffer, size_t size)
{
    const auto file = Table().Find(fd);
    return file ? file->Read(buffer, size) : read(fd, buffer, size);
}

ssize_t Write(int fd, const void* data, size_t size)
{
    const auto file = Table().Find(fd);
    return file ? file->Write(data, size) : write(fd, data, size);
}

int Ioctl(int fd, unsigned long request, uintptr_t argument)
{
    // The cast turns 0xffffffffc0044500 back into 0xc0044500.
    request = static_cast<uint32_t>(request);       // a request kept in an int arrives sign-extended
    if (const auto file = Table().Find(fd))
        return file->Ioctl(request, argument);
    if (const auto answer = AnswerEthernetRequest(request, argument))
        return *answer;
    return ioctl(fd, request, argument);
}

int Refuse(int error)
{
    errno = error;
    return -1;
}

}

KernelDevices g_kdev = {Open, Close, Read, Write, Ioctl};

DeviceRegistration::DeviceRegistration(const char* path, DeviceOpener open) { Table().Register(path, open); }

ssize_t CDeviceFile::Read(void*, size_t) { return Refuse(EINVAL); }
ssize_t CDeviceFile::Write(const void*, size_t) { return Refuse(EINVAL); }
int CDeviceFile::Ioctl(unsigned long, uintptr_t) { return Refuse(ENOTTY); }
