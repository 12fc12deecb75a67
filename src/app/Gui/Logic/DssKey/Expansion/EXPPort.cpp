/*
 * Wraps the expansion port's device file in typed requests. Open has to succeed first; until then
 * the sending methods return an error without a system call. The helpers fill a zeroed ExpRequest,
 * so that fields a request does not use go out as 0.
 */
#include "EXPPort.h"
#include <cerrno>
#include <fcntl.h>

// Negative like a failed request, so Get turns a closed port into -1 as well.
constexpr int kClosed = -EFAULT;

bool CEXPPort::Open()
{
    if (!IsOpen())
        SetEXPHandle(g_kdev.open("/dev/exp0", O_RDWR));
    return IsOpen();
}

// A read that returns less than a whole event counts as failed, and the event must not be used
// then.
bool CEXPPort::Read(ExpEvent& event) { return g_kdev.read(m_handle, &event, sizeof event) == sizeof event; }

int CEXPPort::Send(EXP_REQUEST request, ExpRequest& data) const
{
    return IsOpen() ? g_kdev.ioctl(m_handle, request, reinterpret_cast<uintptr_t>(&data)) : kClosed;
}

int CEXPPort::Send(EXP_REQUEST request, int module, int value) const
{
    ExpRequest data = {};
    data.module = static_cast<uint16_t>(module);
    data.value = value;
    return Send(request, data);
}

int CEXPPort::Get(EXP_REQUEST request, int module) const
{
    ExpRequest data = {};
    data.module = static_cast<uint16_t>(module);
    // The device writes its answer into the same structure that carried the question.
    return Send(request, data) < 0 ? -1 : data.value;
}

int CEXPPort::ShowPage(int module, int page) const
{
    ExpRequest data = {};
    data.module = static_cast<uint16_t>(module);
    data.page = static_cast<uint16_t>(page);
    return Send(EXP_SHOW_PAGE, data);
}

int CEXPPort::ShowPageByNumber(int module, int page) const
{
    constexpr unsigned kShowPage = 0x2E;        // takes a number, not an address
    // Module and page share one number, with four pages to a module: module 2, page 1 is 9. Page 4
    // would already mean page 0 of the next module.
    return IsOpen() ? g_kdev.ioctl(m_handle, kShowPage, module * 4 + page) : kClosed;
}
