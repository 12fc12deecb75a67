#include "DeviceFamily.h"
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include "kdev.h"

int deviceFamily = -1;
int configLayout = 0;

namespace {

constexpr unsigned long kReadVersion = 22;
std::string g_hardwareVersion;

const struct { int version, family, layout; } kHardware[] = {
    { 1, 0, 0}, { 4, 0, 0}, { 5, 0, 0}, { 7, 0, 0}, { 8, 0, 0}, {12, 0, 0},
    {13, 3, 0}, {14, 3, 0}, {15, 3, 0},
    {10, 2, 1}, {11, 2, 1},
    {21, 1, 1}, {22, 1, 1}, {27, 1, 1},
    {23, 4, 2}, {25, 5, 2},
};

bool ReadFrom(const char* path, bool isDevice, std::string& text)
{
    const int fd = g_kdev.open(path, O_RDWR | O_SYNC);
    if (fd <= 0)
        return false;
    char buffer[64] = {};
    if (isDevice)
        g_kdev.ioctl(fd, kReadVersion, reinterpret_cast<uintptr_t>(buffer));
    else
        g_kdev.read(fd, buffer, sizeof buffer);
    g_kdev.close(fd);
    buffer[sizeof buffer - 1] = 0;
    text = buffer;
    return true;
}

}

int ReadHardwareVersion()
{
    std::string text;
    if (!ReadFrom("/dev/lcd0", true, text) && !ReadFrom("/proc/hwversion", false, text)) {
        printf("Could not open device , netkeeper read hw version fail");
        return -1;
    }
    g_hardwareVersion = text.substr(0, text.find('\n'));
    deviceFamily = 6;
    configLayout = 2;
    for (const auto& known : kHardware) {
        if (known.version == atoi(g_hardwareVersion.c_str())) {
            deviceFamily = known.family;
            configLayout = known.layout;
        }
    }
    return 0;
}

const std::string& GetHardwareVersionText() { return g_hardwareVersion; }
