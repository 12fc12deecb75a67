// "/dev/exp0": the chain of key modules, with a wireless headset adapter among them.
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <sstream>
#include <vector>
#include <fcntl.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/stat.h>
#include <unistd.h>
#include "DeviceFile.h"
#include "etlFile.h"
#include "kdev.h"
#include "standin.h"

namespace {

// A named pipe, which is how events get in from other processes.
const char* const kEvents = "/tmp/standin/exp0";

// Reading stops at the first thing that is no number: "0 2" gives two modules, "0 x 2" only one,
// and an empty setting none.
std::vector<int> Kinds()
{
    std::istringstream text(standin_get("exp0", "kinds", ""));
    std::vector<int> kinds;
    for (int kind; text >> kind;)
        kinds.push_back(kind);
    return kinds;
}

void GetCount(ExpRequest& request) { request.value = static_cast<int32_t>(Kinds().size()); }

void GetKind(ExpRequest& request)
{
    const std::vector<int> kinds = Kinds();
    // -1 stands for a place in the chain with no module.
    request.value = request.module < kinds.size() ? kinds[request.module] : -1;
}

void GetVersion(ExpRequest& request) { snprintf(static_cast<char*>(request.text), request.textSize, "1.0.0.0"); }

void ShowPage(int module, int page) { standin_record("exp0 page %d %d", module, page); }

void DrawIcon(ExpRequest& r)
{
    standin_record("exp0 icon %d %d %d %d %d", r.module, r.page, r.row, r.column, r.value);
}

void DrawLabel(ExpRequest& r)
{
    const auto* text = static_cast<const char*>(r.text);
    // The text need not end in a NUL, so its size limits what is printed, and 46 characters are
    // the most.
    const int length = std::min<int>(r.textSize, 46);
    standin_record("exp0 label %d %d %d %d %u %d %.*s", r.module, r.page, r.row, r.column, r.flags, r.value, length,
                   text);
}

// Each of these requests carries the address of an ExpRequest; a handler answers by writing into
// it.
const struct {
    uint32_t request;
    void (*answer)(ExpRequest&);
} kRequests[] = {
    {0x40045A31, GetCount},
    {0x40045A32, GetKind},
    {0x80045A10, GetVersion},
    {0x80045A11, GetVersion},
    {0x40045A12, [](ExpRequest& r) { standin_record("exp0 reset %d", r.module); }},
    {0x40045A26, [](ExpRequest& r) { ShowPage(r.module, r.page); }},
    {0x40045A16, [](ExpRequest& r) { standin_record("exp0 lamp %d %d %d %d", r.module, r.row, r.column, r.value); }},
    {0x40045A18, DrawLabel},
    {0x40045A20, DrawIcon},
    {0x40045A22, [](ExpRequest& r) { standin_record("exp0 backlight %d %d", r.module, r.value); }},
    {0x40045A24, [](ExpRequest& r) { standin_record("exp0 contrast %d %d", r.module, r.value); }},
    {0x40045A33, [](ExpRequest& r) { standin_record("exp0 headset %d %d", r.module, r.value); }},
};
// An argument of 7 means module 1, page 3.
constexpr uint32_t kShowPageByNumber = 0x2E;        // its argument is MODULE * 4 + PAGE

// All open ports read the same pipe, so an event reaches just one of their readers. The descriptor
// for closing belongs to each object, so closing one port does not disturb the others.
class CExpansionPort : public CDeviceFile {
public:
    CExpansionPort()
    {
        pathCreateDirectory("/tmp/standin");
        // Fails harmlessly when the pipe is already there, which is then used again.
        mkfifo(kEvents, 0600);
        m_fdEvents = open(kEvents, O_RDWR | O_NONBLOCK | O_CLOEXEC);       // also a writer, so reads never return EOF
    }
    ~CExpansionPort() override
    {
        close(m_fdEvents);
        close(m_fdClosed);
    }

    ssize_t Read(void* buffer, size_t size) override
    {
        // The buffer must hold a whole event. Events are far smaller than the size up to which
        // pipe writes are atomic, so they do not mix.
        if (size < sizeof(ExpEvent))
            return Fail(EINVAL);
        for (;;) {
            pollfd waited[] = {{m_fdClosed, POLLIN, 0}, {m_fdEvents, POLLIN, 0}};
            // This includes an interruption by a signal; errno from poll is passed on.
            if (poll(waited, 2, -1) < 0)
                return -1;
            // Looked at before the events, so a closed port returns at once even if some are
            // waiting.
            if (waited[0].revents)
                return Fail(EBADF);
            const ssize_t count = read(m_fdEvents, buffer, sizeof(ExpEvent));
            if (count >= 0 || errno != EAGAIN)      // another reader may have been faster
                return count;
        }
    }

    int Ioctl(unsigned long request, uintptr_t argument) override
    {
        // Has to come before the table, because this argument is a number and must not be used as
        // an address.
        if (request == kShowPageByNumber) {
            ShowPage(static_cast<int>(argument / 4), static_cast<int>(argument % 4));
            return 0;
        }
        for (const auto& known : kRequests) {
            if (known.request != request)
                continue;
            known.answer(*reinterpret_cast<ExpRequest*>(argument));
            return 0;
        }
        return CDeviceFile::Ioctl(request, argument);
    }

    // Only wakes the readers. The counter is never read back, so it stays readable, and later
    // reads fail too. The descriptors are closed in the destructor, when no thread can be polling
    // them through this object.
    void Close() override { eventfd_write(m_fdClosed, 1); }

private:
    static int Fail(int error)
    {
        errno = error;
        return -1;
    }

    int m_fdEvents;
    const int m_fdClosed = eventfd(0, EFD_CLOEXEC);
};

const DeviceRegistration kPort("/dev/exp0", OpenDeviceFile<CExpansionPort>);

}

void standin_exp_event(int module, int kind, int row, int column)
{
    ExpEvent event = {};
    event.module = static_cast<uint16_t>(module);
    event.kind = static_cast<uint16_t>(kind);
    event.row = static_cast<uint16_t>(row);
    event.column = static_cast<uint16_t>(column);
    // Without O_NONBLOCK this would wait for a reader; with it, open fails at once when there is
    // none. A full pipe makes the write fail instead of blocking.
    const int fd = open(kEvents, O_WRONLY | O_NONBLOCK | O_CLOEXEC);
    const bool sent = fd >= 0 && write(fd, &event, sizeof event) == sizeof event;
    ETL_TraceHelper::etlWarningMessage(sent, __FILE__, __LINE__, "nobody listens to the expansion port");
    if (fd >= 0)
        close(fd);
}
