/*
 * Sends named requests to the board device and looks up ids by name on other devices. The bsc_
 * functions check their arguments, pack them into a BoardRequest and hand it to RequestBoard,
 * which opens the device for that one request and closes it again, so no descriptor is kept
 * between calls. FindByName works on a descriptor that the caller has open.
 */
#include "DriverAccess.h"
#include <fcntl.h>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include "ept.h"
#include "kdev.h"

namespace {
constexpr const char* kBoardDevice = "/dev/bsc";
constexpr size_t kBoardNameMax = 25;

enum BoardRequestCode : unsigned long {
    BSC_IOCTL_REGISTER   = 0x40244280,
    BSC_IOCTL_UNREGISTER = 0x40014281,
    BSC_IOCTL_QUERY      = 0xc0244282,
};

int RequestBoard(unsigned long code, const char* codeName, const void* record)
{
    const int fd = g_kdev.open(kBoardDevice, O_RDWR);
    if (fd < 0) {
        // errno is saved first because fprintf may change it.
        const int error = errno;
        fprintf(stderr, "bsc_lib: Failed to open %s, errno=%d, %s\n", kBoardDevice, error, strerror(error));
        return -error;
    }
    const int error = DeviceRequest(fd, code, DeviceWord(record)) < 0 ? errno : 0;
    // A query passes no code name, so its failure shows in the result alone.
    if (error && codeName)
        fprintf(stderr, "bsc_lib: Failed ioctl %s, errno=%d, %s\n", codeName, error, strerror(error));
    g_kdev.close(fd);
    return -error;
}

int InvalidArgument(const char* function)
{
    fprintf(stderr, "bsc_lib: %s failed with invalid argument\n", function);
    return -EINVAL;
}

BoardRequest BoardRequestOf(const char* name, void* data, int length)
{
    BoardRequest request{};
    memcpy(request.name, name, strnlen(name, kBoardNameMax));
    request.data = data;
    request.length = length;
    return request;
}
}

bool FindByName(int fd, unsigned long request, const char* name, int32_t& id)
{
    DeviceName record{{}, &id};
    // The record starts zeroed and the copy stops one byte short of the field, so a long name is
    // cut and still ends in a zero.
    memcpy(record.name, name, strnlen(name, sizeof(record.name) - 1));
    return DeviceRequest(fd, request, DeviceWord(&record)) >= 0;
}

int bsc_register(const char* name, void* data, int length)
{
    if (!name || !data || length <= 0)
        return InvalidArgument("bsc_register");
    const BoardRequest request = BoardRequestOf(name, data, length);
    return RequestBoard(BSC_IOCTL_REGISTER, "BSC_IOCTL_REGISTER", &request);
}

int bsc_unregister(const char* name)
{
    if (!name)
        return InvalidArgument("bsc_unregister");
    const BoardRequest request = BoardRequestOf(name, nullptr, 0);
    // This request takes the name field itself rather than the whole record.
    return RequestBoard(BSC_IOCTL_UNREGISTER, "BSC_IOCTL_UNREGISTER", request.name);
}

int bsc_query(const char* name, void* data, int length)
{
    if (!name || !data || length <= 0)
        return InvalidArgument("bsc_query");
    const BoardRequest request = BoardRequestOf(name, data, length);
    return RequestBoard(BSC_IOCTL_QUERY, nullptr, &request);
}
