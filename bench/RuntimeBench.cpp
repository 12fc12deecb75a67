// Messages, settings and templates, each compared with a common alternative.
#include <benchmark/benchmark.h>
#include <QCoreApplication>
#include <QMetaObject>
#include <QSettings>
#include <QThread>
#include <atomic>
#include <string>
#include <sys/socket.h>
#include <sys/wait.h>
#include <systemd/sd-bus.h>
#include <unistd.h>
#include <unordered_map>
#include "IniStore.h"
#include "VNHashMap.h"
#include "configParser.h"
#include "etlBase.h"
#include "etlMessage.h"
#include "etlString.h"
#include "messages.h"

// Written by the handler thread and read by the measuring one. Each benchmark sets it to 0 before
// its first message and counts from there.
static std::atomic<int> g_handled{0};

// Spins instead of sleeping, so that waking the waiting thread is not measured too. It tests for
// equality: count must be the number of all messages since the reset, and a counter that has run
// past it would never end the loop.
static void WaitFor(int count)
{
    while (g_handled.load(std::memory_order_acquire) != count) {
    }
}

// From the call to the handler on another thread.

static void Post_to_thread(benchmark::State& state)
{
    chThreadLocal* thread = msgLaunchCallbackWorkThread("bench", [](msgObject& msg) {
        // Other messages that reach the thread are not counted, since one too many would upset
        // WaitFor.
        if (msg.id == 1)
            ++g_handled;
        return 0;
    });
    const unsigned id = thread->GetTaskId();
    g_handled = 0;
    int count = 0;
    for (auto _ : state) {
        msgPostMsgToThread(id, 1, 0, 0);
        // The next message is posted only after this one was handled, so a round is one delivery
        // and never a queue.
        WaitFor(++count);
    }
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(thread);
}
BENCHMARK(Post_to_thread)->UseRealTime();

static void Post_to_thread_Qt(benchmark::State& state)
{
    QThread thread;
    QObject receiver;
    receiver.moveToThread(&thread);
    thread.start();
    g_handled = 0;
    int count = 0;
    for (auto _ : state) {
        // The receiver lives in the other thread, so the queued function is run by that thread's
        // event loop.
        QMetaObject::invokeMethod(&receiver, [] { ++g_handled; }, Qt::QueuedConnection);
        WaitFor(++count);
    }
    thread.quit();
    // The thread must have ended before receiver and thread are destroyed at the end of this
    // function.
    thread.wait();
}
BENCHMARK(Post_to_thread_Qt)->UseRealTime();

// A message to another process and its reply.

static int PeerMessage(msgObject& msg)
{
    // Counts the messages with id 4 since the last id 5, which replies with the number and starts
    // again at 0.
    static int received = 0;
    // The returned value is what the sender gets from msgSendMsgToThread; Send_to_process checks
    // for this 1.
    if (msg.id == 2)
        return 1;
    // Keeps the peer from its queue, so that the posts behind this message pile up.
    if (msg.id == 3)
        etlSleep(static_cast<int>(msg.wParam));
    else if (msg.id == 4)
        ++received;
    else if (msg.id == 5)
        msg.ReplyMessage(std::exchange(received, 0));
    return 0;
}

// Starts the peer at the first call and gives its thread id. Later calls find the same process, so
// the benchmarks share one peer.
static unsigned Peer()
{
    static const pid_t pid = [] {
        const pid_t child = fork();
        // Runs this program afresh under the name "peer", by which main() knows its role. A mere
        // fork would carry over the state of the benchmark.
        if (child == 0)
            execl("/proc/self/exe", "peer", nullptr);
        return child;
    }();
    unsigned id = 0;
    // An id of 0 means that the peer has not registered its name yet. If fork failed, pid is -1
    // and the result stays 0.
    while (pid > 0 && !(id = msgGetThreadByName("benchPeer")))
        usleep(1000);
    return id;
}

static void Send_to_process(benchmark::State& state)
{
    const unsigned id = Peer();
    for (auto _ : state)
        if (msgSendMsgToThread(id, 2, 0, 0) != 1)
            state.SkipWithError("no reply");
}
BENCHMARK(Send_to_process)->UseRealTime();

static int Answer(sd_bus_message* message, void*, sd_bus_error*) { return sd_bus_reply_method_return(message, "i", 1); }

// Makes one end of a direct connection, with no bus daemon between the processes. Descriptor,
// authentication and server role have to be set before sd_bus_start.
static sd_bus* PeerBus(int fd, bool server)
{
    sd_bus* bus = nullptr;
    sd_bus_new(&bus);
    sd_bus_set_fd(bus, fd, fd);
    sd_bus_set_anonymous(bus, 1);
    sd_id128_t id{};
    sd_id128_randomize(&id);
    if (server)
        sd_bus_set_server(bus, 1, id);
    sd_bus_start(bus);
    return bus;
}

static void Send_to_process_DBus(benchmark::State& state)
{
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0)
        return state.SkipWithError("socketpair");
    const pid_t child = fork();
    if (child == 0) {
        close(ends[0]);
        sd_bus* bus = PeerBus(ends[1], true);
        const sd_bus_vtable table[] = {SD_BUS_VTABLE_START(0), SD_BUS_METHOD("Call", "i", "i", Answer, 0),
                                       SD_BUS_VTABLE_END};
        sd_bus_add_object_vtable(bus, nullptr, "/peer", "bench.Peer", table, nullptr);
        // sd_bus_process returns more than 0 while it has work, so it is called again at once;
        // otherwise the loop sleeps without a time limit until something arrives. An error of
        // sd_bus_wait ends it.
        while (sd_bus_process(bus, nullptr) > 0 || sd_bus_wait(bus, UINT64_MAX) >= 0) {
        }
        // Leaves without the exit handlers and buffered output that the child has copied from the
        // benchmark.
        _exit(0);
    }
    close(ends[1]);
    sd_bus* bus = PeerBus(ends[0], false);
    for (auto _ : state) {
        // Starts as null, so that the unref below is harmless if the call fails.
        sd_bus_message* reply = nullptr;
        int value = 0;
        if (sd_bus_call_method(bus, nullptr, "/peer", "bench.Peer", "Call", nullptr, &reply, "i", 1) < 0 ||
            sd_bus_message_read(reply, "i", &value) < 0 || value != 1)
            state.SkipWithError("no reply");
        sd_bus_message_unref(reply);
    }
    sd_bus_flush_close_unref(bus);
    kill(child, SIGKILL);
    // Collects the killed child, which would otherwise stay as a zombie.
    waitpid(child, nullptr, 0);
}
BENCHMARK(Send_to_process_DBus)->UseRealTime();

// Times only the posting, while the peer is held up by message 3. A round queues 40,000 records of
// 1,124 bytes, about 45 MB, so it shows whether a slow receiver loses messages.
static void Post_40000_to_busy_process(benchmark::State& state)
{
    const unsigned id = Peer();
    const std::string record(1124, 'r');
    for (auto _ : state) {
        msgPostMsgToThread(id, 3, 300, 0);
        for (int i = 0; i < 40000; ++i)
            msgPostMsgToThreadEx(id, 4, 0, 0, 1124, record.data());
        state.PauseTiming();
        // Sent behind the posts, so its reply counts them all if they are handled in order. The
        // wait for the peer to catch up falls into the pause. The reply also resets the counter
        // for the next round.
        if (msgSendMsgToThread(id, 5, 0, 0) != 40000)
            state.SkipWithError("messages lost");
        state.ResumeTiming();
    }
}
BENCHMARK(Post_40000_to_busy_process)->UseRealTime()->Unit(benchmark::kMillisecond)->Iterations(5);

// One setting.

static void Read_setting(benchmark::State& state)
{
    configParser_SetConfigInt("HttpServerPort", 8080);
    // Made once, so that building the key is not part of the reading.
    const EtlText key("HttpServerPort");
    for (auto _ : state) {
        if (state.range(0))
            IniExpectChanges();                 // as after a message: the next read checks the file
        benchmark::DoNotOptimize(configParser_GetConfigInt(key));
    }
}
BENCHMARK(Read_setting)->ArgName("look")->Arg(0)->Arg(1);

static void Read_setting_Qt(benchmark::State& state)
{
    QSettings settings("/config/user/qt.ini", QSettings::IniFormat);
    settings.setValue("Settings/HttpPort", 8080);
    settings.sync();
    const QString key("Settings/HttpPort");
    for (auto _ : state) {
        if (state.range(0))
            settings.sync();                    // else it never sees what another process wrote
        benchmark::DoNotOptimize(settings.value(key).toInt());
    }
}
BENCHMARK(Read_setting_Qt)->ArgName("look")->Arg(0)->Arg(1);

static void Write_setting(benchmark::State& state)
{
    int value = 0;
    // A new value each time, so that no write can be skipped as unchanged.
    for (auto _ : state)
        configParser_SetConfigInt("HttpServerPort", ++value);
}
BENCHMARK(Write_setting);

static void Write_setting_Qt(benchmark::State& state)
{
    QSettings settings("/config/user/qt.ini", QSettings::IniFormat);
    int value = 0;
    for (auto _ : state) {
        settings.setValue("Settings/HttpPort", ++value);
        // setValue alone changes only the memory of this process; sync brings it to the file.
        settings.sync();
    }
}
BENCHMARK(Write_setting_Qt);

// Templates.

constexpr int kKeys = 100;

// The map is made and destroyed in each round, so its memory is part of the time. The keys are 0,
// 48, 96 up to 4,752, spaced like addresses rather than consecutive numbers.
static void Map_insert_and_find(benchmark::State& state)
{
    for (auto _ : state) {
        VNHashMap<intptr_t, int> map(false, 10, 100);
        for (intptr_t key = 0; key < kKeys; ++key)
            map[key * 48] = 1;
        for (intptr_t key = 0; key < kKeys; ++key)
            benchmark::DoNotOptimize(map.find(key * 48));
    }
}
BENCHMARK(Map_insert_and_find);

static void Map_insert_and_find_std(benchmark::State& state)
{
    for (auto _ : state) {
        std::unordered_map<intptr_t, int> map;
        for (intptr_t key = 0; key < kKeys; ++key)
            map[key * 48] = 1;
        for (intptr_t key = 0; key < kKeys; ++key)
            benchmark::DoNotOptimize(map.find(key * 48));
    }
}
BENCHMARK(Map_insert_and_find_std);

template <class Text>
static void Copy_text(benchmark::State& state)
{
    // 37 characters, too long for the buffer inside a std::string of the usual libraries, so its
    // copy has to allocate.
    const Text text("sip:200@pbx.example.com;transport=tcp");
    for (auto _ : state) {
        Text copy(text);
        benchmark::DoNotOptimize(copy);
    }
}
BENCHMARK(Copy_text<EtlText>);
BENCHMARK(Copy_text<std::string>);

template <class Text>
static void Append_text(benchmark::State& state)
{
    for (auto _ : state) {
        // Starts empty in each round, so that growing to 20 * 7 = 140 characters is measured too.
        Text text;
        for (int i = 0; i < 20; ++i)
            text += "sip:200";
        benchmark::DoNotOptimize(text);
    }
}
BENCHMARK(Append_text<EtlText>);
BENCHMARK(Append_text<std::string>);

int main(int argc, char** argv)
{
    // Has to come first: the peer must run its message loop and none of the benchmarks.
    if (std::string(argv[0]) == "peer")
        return msgRegistWorkThread("benchPeer", PeerMessage) ? msgDefaultThreadRun() : 1;
    QCoreApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    // The peer is a process of its own and does not end with this one, so it is told to quit.
    msgPostMsgToThread(msgGetThreadByName("benchPeer"), TM_QUIT, 0, 0);
}
