#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <map>
#include "Recorded.h"
#include "RunningEngine.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
enum { GET_CAPABILITIES, OPEN, CONFIGURE, NEW_STREAM, START, CLOSE = 6 };

std::string MessageOf(int type, int name, size_t size, const std::string& end = "")
{
    std::string text(size, '\0');
    text[0] = type, text[1] = name, text[2] = size, text[3] = size >> 8;
    return text.replace(size - end.size(), end.size(), end);
}

// The system's Bluetooth audio service, with one headset.
class Service {
public:
    explicit Service(int changedStep = -1, const std::string& changedReply = "")
        : m_listening(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        m_replies[changedStep] = changedReply;
        sockaddr_un address{AF_UNIX, {}};
        memcpy(address.sun_path, "\0/org/bluez/audio", 17);
        bind(m_listening, reinterpret_cast<sockaddr*>(&address), sizeof(address));
        listen(m_listening, 5);
        m_thread = std::thread([this] { Serve(); });
    }
    ~Service()
    {
        shutdown(m_listening, SHUT_RDWR);
        m_thread.join();
        close(m_listening);
    }
    std::vector<int> Asked()
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        return std::exchange(m_asked, {});
    }

private:
    void Serve()
    {
        for (int client; (client = accept(m_listening, nullptr, nullptr)) >= 0; close(client)) {
            char request[512];
            while (recv(client, request, sizeof(request), 0) > 0) {
                const int name = request[1];
                {
                    std::lock_guard<std::mutex> guard(m_mutex);
                    m_asked.push_back(name);
                }
                const std::string& reply = m_replies[name];
                send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
                if (name == START)
                    PassSound(client);
            }
        }
    }

    static void PassSound(int client)
    {
        int sound = open("/dev/null", O_RDWR | O_CLOEXEC);
        char byte = 0;
        iovec data{&byte, 1};
        alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))] = {};
        msghdr passing{};
        passing.msg_iov = &data;
        passing.msg_iovlen = 1;
        passing.msg_control = control;
        passing.msg_controllen = sizeof(control);
        cmsghdr* rights = CMSG_FIRSTHDR(&passing);
        *rights = {CMSG_LEN(sizeof(int)), SOL_SOCKET, SCM_RIGHTS};
        memcpy(CMSG_DATA(rights), &sound, sizeof(sound));
        sendmsg(client, &passing, MSG_NOSIGNAL);
        close(sound);
    }

    std::map<int, std::string> m_replies = {
        {GET_CAPABILITIES, MessageOf(1, GET_CAPABILITIES, 177, std::string("\x40\1\0\11\0\0\0\0\0", 9))},
        {OPEN, MessageOf(1, OPEN, 168)},
        {CONFIGURE, MessageOf(1, CONFIGURE, 6, std::string("\x30\0", 2))},
        {START, MessageOf(1, START, 4) + MessageOf(2, NEW_STREAM, 4)}};
    int m_listening;
    std::thread m_thread;
    std::mutex m_mutex;
    std::vector<int> m_asked;
};

bool IsRecorded(const std::string& line)
{
    const Lines lines = Recorded();
    return std::find(lines.begin(), lines.end(), line) != lines.end();
}

class Bluetooth : public testing::Test {
protected:
    std::string LogOf(int wParam)
    {
        const size_t before = engine.Log().size();
        engine.Tell(OPEN_BT_HEADSET_MODE, wParam);
        return engine.Log().substr(before);
    }

    RunningEngine engine;
};
}

TEST_F(Bluetooth, Switches_the_audio_to_the_headset_and_back)
{
    Service service;
    Recorded();
    EXPECT_THAT(LogOf(1), HasSubstr("Connect success"));
    EXPECT_TRUE(Eventually([] { return IsRecorded("pcm 0x40084802 48 8000"); }));
    EXPECT_THAT(service.Asked(), ElementsAre(GET_CAPABILITIES, OPEN, CONFIGURE, START));
    EXPECT_THAT(LogOf(1), HasSubstr("Aready connect"));
    Recorded();

    engine.Tell(OPEN_HANDSET_MODE, 1);
    EXPECT_TRUE(Eventually([&] { return service.Asked() == std::vector<int>{CLOSE}; }));
    EXPECT_EQ(Recorded("pcm").front(), "pcm 0x40044800 0");
    EXPECT_THAT(LogOf(1), HasSubstr("Connect success"));
    engine.Tell(OPEN_BT_HEADSET_MODE, 0);
}

TEST_F(Bluetooth, A_Bluetooth_service_that_does_not_answer_blocks_no_other_mode)
{
    Service service(GET_CAPABILITIES, "");
    EXPECT_THAT(LogOf(1), Not(HasSubstr("Setup bt failed")));
    Recorded();
    engine.Tell(OPEN_HANDFREE_MODE, 1);
    EXPECT_TRUE(IsRecorded("amxr connect ept.bind0 audio.hf"));
}

TEST(BluetoothPath, The_call_stays_on_the_previous_device_if_Bluetooth_audio_fails)
{
    static const KernelDevices kDevices = g_kdev;
    g_kdev.ioctl = [](int fd, unsigned long request, uintptr_t argument) {
        return request == PCM_PARAMETERS ? -1 : kDevices.ioctl(fd, request, argument);
    };
    {
        Service service;
        RunningEngine engine;
        engine.Tell(OPEN_HANDFREE_MODE, 1);
        Recorded();
        engine.Tell(OPEN_BT_HEADSET_MODE, 1);
        EXPECT_TRUE(Eventually([] { return IsRecorded("amxr connect audio.hf ept.bind0"); }));
    }
    g_kdev = kDevices;
}

TEST_F(Bluetooth, Tries_again_after_any_failed_step)
{
    const struct { int step; std::string reply, fault; } cases[] = {
        {GET_CAPABILITIES, MessageOf(1, GET_CAPABILITIES, 173), "Packet too small to store codec information."},
        {GET_CAPABILITIES, MessageOf(1, GET_CAPABILITIES, 177), "Got capabilities for wrong codec."},
        {GET_CAPABILITIES, "ab", "recv length err"},
        {GET_CAPABILITIES, MessageOf(9, GET_CAPABILITIES, 177), "Service_recv failed"},
        {OPEN, MessageOf(3, OPEN, 5, "\5"), "BT_OPEN failed : Input/output error(5)"},
        {OPEN, MessageOf(1, CONFIGURE, 168), "Err msg expect"},
        {CONFIGURE, MessageOf(1, CONFIGURE, 4), "set conf failed"},
        {START, MessageOf(3, START, 4), "start stream failed"}};
    for (const auto& wrong : cases) {
        Service service(wrong.step, wrong.reply);
        const size_t before = engine.Log().size();
        engine.Tell(OPEN_BT_HEADSET_MODE, 1);
        const auto log = [&] { return engine.Log().substr(before); };
        EXPECT_TRUE(Eventually([&] { return log().find("Setup bt failed") != std::string::npos; }));
        EXPECT_THAT(log(), HasSubstr(wrong.fault));
    }
    EXPECT_THAT(LogOf(1), HasSubstr("Cant connect server"));
}
