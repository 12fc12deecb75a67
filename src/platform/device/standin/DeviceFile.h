// How a stand-in device plugs into g_kdev.
#pragma once
#include <cstdint>
#include <memory>
#include <sys/types.h>

// One open descriptor of a stand-in device. Each call may come from any thread, also at the same time, and answers as
// the system call does: -1 with errno when it fails.
class CDeviceFile {
public:
    virtual ~CDeviceFile() = default;
    virtual ssize_t Read(void* buffer, size_t size);
    virtual ssize_t Write(const void* data, size_t size);
    virtual int Ioctl(unsigned long request, uintptr_t argument);
    virtual void Close() {}     // other threads' waiting calls return -1; the object lives until then
};

// Opens the path; null leaves it to the kernel.
using DeviceOpener = std::shared_ptr<CDeviceFile> (*)(const char* path, int flags);

// Registers a device from a static object: static const DeviceRegistration kLcd("/dev/lcd0", OpenLcd);
// A path that ends in "/" stands for every file below it.
struct DeviceRegistration {
    DeviceRegistration(const char* path, DeviceOpener open);
};

// The usual opener of a device that needs neither path nor flags.
template <class File>
std::shared_ptr<CDeviceFile> OpenDeviceFile(const char*, int)
{
    return std::make_shared<File>();
}
