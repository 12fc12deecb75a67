/*
 * Exercises message passing between threads and processes, along with timers, the ini cache and
 * the end of a process. Many tests launch a named thread with a callback, address it by task id
 * and compare what Recorder put into g_seen. The tests of group Peer are bodies for a second
 * process, started through a Peer object; both sides find each other by thread names such as
 * "peer" and "caller". Where a chThreadLocal is created by the test itself, no other thread runs
 * its loop: the test calls Run or ProcessOne.
 */
#include <gtest/gtest.h>
#include <sys/epoll.h>
#include <sys/resource.h>
#include <atomic>
#include <ctime>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>
#include "Files.h"
#include "Inlet.h"
#include "Peer.h"
#include "Wire.h"
#include "etlBase.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "messages.h"

// Recorder often runs on a launched thread while the test reads from its own, so appending and
// copying take this mutex. The tests clear g_seen without it, which is why they do so before
// anything can record.
static std::mutex g_seenMutex;
static std::vector<std::string> g_seen;

// Yields "id:wParam:lParam" and adds the extra data only when there is some: 10 with 1 and -1
// becomes "10:1:-1", 11 with "abc" becomes "11:0:0:abc". The data is cut by its size, not by a
// closing zero.
static std::string Describe(msgObject& msg)
{
    std::string text = std::to_string(msg.id) + ":" + std::to_string(msg.wParam) + ":" + std::to_string(msg.lParam);
    if (msg.GetExtraSize())
        text += ":" + std::string(static_cast<char*>(msg.GetExtraData()), msg.GetExtraSize());
    return text;
}

// Replies to id 2, returns a result for id 3, ignores TM_INIT and records all others.
static int Recorder(msgObject& msg)
{
    if (msg.id == TM_INIT)
        return 0;
    if (msg.id == 2) {
        // The sender gets this reply and not the 5 returned below: with wParam 21 its call yields
        // 42. A second reply has to be refused with 0.
        msg.ReplyMessage(static_cast<int>(msg.wParam) * 2);
        EXPECT_EQ(msg.ReplyMessage(7), 0);
        return 5;
    }
    if (msg.id == 3)
        return 33;
    std::lock_guard lock(g_seenMutex);
    g_seen.push_back(Describe(msg));
    return 0;
}

static std::vector<std::string> Seen()
{
    // The copy is made under the lock, so a caller can compare it while the thread goes on
    // recording.
    std::lock_guard lock(g_seenMutex);
    return g_seen;
}

static void ShutDown(chThreadLocal* thread)
{
    EXPECT_TRUE(uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(thread));
}

TEST(Messages, Messages_arrive_in_order_with_their_data)
{
    g_seen.clear();
    chThreadLocal* thread = msgLaunchCallbackWorkThread("order", Recorder);
    const unsigned id = msgGetThreadByName("order");
    ASSERT_EQ(id, thread->GetTaskId());
    EXPECT_EQ(msgPostMsgToThread(id, 10, 1, -1), 1);
    EXPECT_EQ(msgPostMsgToThreadEx(id, 11, 0, 0, 3, "abc"), 1);
    EXPECT_EQ(msgSendMsgToThread(id, 2, 21, 0), 42);
    EXPECT_EQ(msgSendMsgToThread(id, 3, 0, 0), 33);
    // A send waits until its message is handled. Since messages keep their order, 10 and 11 are
    // recorded too once this returns, and the comparison needs no waiting. Ids 2 and 3 are missing
    // from the list because Recorder answers them before it records.
    EXPECT_EQ(msgSendMsgToThread(id, 12, 0, 0), 0);
    EXPECT_EQ(Seen(), (std::vector<std::string>{"10:1:-1", "11:0:0:abc", "12:0:0"}));
    ShutDown(thread);
    // Once the thread has ended, its name gives 0, and a post or send to the old id has to return
    // 0 instead of waiting for an answer.
    EXPECT_EQ(msgGetThreadByName("order"), 0u);
    EXPECT_EQ(msgPostMsgToThread(id, 10, 1, 1), 0);
    EXPECT_EQ(msgSendMsgToThread(id, 2, 1, 1), 0);
}

TEST(Messages, A_message_that_a_thread_sends_to_itself_is_handled_at_once)
{
    // Static, because a lambda without captures can reach it only that way. The outer send has
    // returned before the test reads it.
    static int inner = 0;
    chThreadLocal* thread = msgLaunchCallbackWorkThread("self", [](msgObject& msg) {
        // The thread waits here for its own answer, so message 6 must be handled inside this call;
        // left in the queue it would block the thread forever. The handler is thus entered twice:
        // 5 calls 6, which gives 66, and then 5 returns 1.
        if (msg.id == 5)
            inner = msgSendMsgToThread(etlGetCurrentTaskId(), 6, 0, 0);
        return msg.id == 6 ? 66 : 1;
    });
    EXPECT_EQ(msgSendMsgToThread(thread->GetTaskId(), 5, 0, 0), 1);
    EXPECT_EQ(inner, 66);
    ShutDown(thread);
}

TEST(Messages, A_send_returns_at_its_timeout_or_when_the_receiving_thread_ends)
{
    static std::atomic<bool> leave{false};
    chThreadLocal* thread = msgLaunchCallbackWorkThread("busy", [](msgObject& msg) {
        // Message 8 holds the thread until leave is set, so the message 9 sent meanwhile cannot be
        // answered and its send has to give up after 20 ms.
        while (msg.id == 8 && !leave)
            etlSleep(1);
        return 0;
    });
    const unsigned id = thread->GetTaskId();
    msgPostMsgToThread(id, 8, 0, 0);
    EXPECT_EQ(msgSendMsgToThreadTimeoutEx(id, 9, 0, 0, 0, nullptr, 20), 0);
    // The quit is queued before leave is set, so the thread meets it before the message 9 that is
    // sent next. That send has no timeout and can return only because the thread ends.
    msgPostMsgToThread(id, TM_QUIT, 0, 0);
    leave = true;
    const unsigned start = etlGetTickCount();
    EXPECT_EQ(msgSendMsgToThread(id, 9, 0, 0), 0);
    EXPECT_LT(etlGetTickCount() - start, 5000u);
}

TEST(Messages, A_thread_name_refers_to_the_new_thread_while_the_old_one_ends)
{
    // Repeated because two threads race here: one ends the old "heir" while this one launches the
    // next. In whatever order they get there, removing the old thread must not take the name from
    // the new one.
    for (int i = 0; i < 50; ++i) {
        chThreadLocal* old = msgLaunchCallbackWorkThread("heir", Recorder);
        std::thread end(ShutDown, old);
        chThreadLocal* fresh = msgLaunchCallbackWorkThread("heir", Recorder);
        end.join();
        ASSERT_EQ(msgGetThreadByName("heir"), fresh->GetTaskId());
        ShutDown(fresh);
    }
}

TEST(Messages, A_thread_name_falls_back_to_the_older_thread_when_the_newer_one_ends)
{
    chThreadLocal* first = msgLaunchCallbackWorkThread("engine", Recorder);
    // Launches a second "engine" and ends it at once. The name must then lead to the first thread
    // again, and to 0 only when that has ended as well.
    ShutDown(msgLaunchCallbackWorkThread("engine", Recorder));
    EXPECT_EQ(msgGetThreadByName("engine"), first->GetTaskId());
    ShutDown(first);
    EXPECT_EQ(msgGetThreadByName("engine"), 0u);
}

TEST(Threads, A_quit_message_ends_the_loop_and_drops_the_remaining_messages)
{
    // Message 1 sends the quit to its own thread, so it takes effect while the handler is still
    // running.
    chThreadLocal thread("quits", [](msgObject& msg) {
        return msg.id == 1 ? msgSendMsgToThread(etlGetCurrentTaskId(), TM_QUIT, 7, 0) : 0;
    });
    chProcessLocal* process = uCSystemShareHelpergetGlobalObject();
    ASSERT_TRUE(process->CreateLocalThread(&thread));
    thread.PostThreadMsg(TM_QUIT, 6, 0);
    thread.PostThreadMsg(10, 0, 0);
    // Run returns the wParam of the quit message, here 6. Message 10 was queued behind it and must
    // be gone, so ProcessOne finds nothing.
    EXPECT_EQ(thread.Run(), 6);
    EXPECT_FALSE(thread.ProcessOne());
    thread.PostThreadMsg(1, 0, 0);              // quits from within
    thread.PostThreadMsg(TM_QUIT, 8, 0);
    // Message 1 comes first and quits with 7, so the queued quit with 8 is dropped like other
    // remaining messages.
    EXPECT_EQ(thread.Run(), 7);
    process->DestroyLocalThread(&thread);
}

TEST(Messages, Queued_messages_can_be_inspected_without_removing_them)
{
    chThreadLocal thread("reader");
    chProcessLocal* process = uCSystemShareHelpergetGlobalObject();
    ASSERT_TRUE(process->CreateLocalThread(&thread));
    for (int i = 1; i <= 4; ++i)
        thread.PostThreadMsg(i, 0, 0);
    std::vector<uint32_t> ids;
    // Each read moves on to the next message and leaves it in the queue; null marks the end, and
    // the read after that starts again at the front. The loop frees 1 and 3 while it walks, so the
    // next read finds 2.
    while (msgObject* msg = thread.getMsgQueue()->read_message()) {
        ids.push_back(msg->id);
        if (msg->id % 2)
            FreeMessage(msg);
    }
    EXPECT_EQ(ids, (std::vector<uint32_t>{1, 2, 3, 4}));
    EXPECT_EQ(thread.getMsgQueue()->read_message()->id, 2u);
    // Only 2 and 4 are left, hence two successful calls and a third without a message.
    EXPECT_TRUE(thread.ProcessOne() && thread.ProcessOne());
    EXPECT_FALSE(thread.ProcessOne());
    process->DestroyLocalThread(&thread);
}

// Collects two kinds of calls in one list: proxy messages by their id and timer ticks by the value
// given to SetTimer. The timer is declared after the list and is therefore destroyed before it.
struct Receiver : chMsgProcesser {
    int TryThreadMessage(msgObject& msg) override
    {
        calls.push_back(msg.id);
        return 1;
    }

    int OnTimer(msgObject& msg)
    {
        calls.push_back(static_cast<uint32_t>(msg.lParam));
        // The timer is killed from within its own callback. With the value 9 from the test, the
        // list is then {9, 9, 9}.
        if (calls.size() == 3)
            timer.KillTimer();
        return 0;
    }
    std::vector<uint32_t> calls;
    chThreadTimer timer;
};

TEST(Timers, A_timer_fires_until_it_is_killed_and_never_for_a_deleted_receiver)
{
    chThreadLocal thread("timers", Recorder);
    chProcessLocal* process = uCSystemShareHelpergetGlobalObject();
    chThreadTimer early;
    // The thread has not been created yet, so there is nothing a timer could post to, and both
    // ways of setting one have to be refused.
    EXPECT_FALSE(early.SetTimer(5, nullptr, static_cast<Receiver*>(nullptr), &Receiver::OnTimer));
    EXPECT_EQ(timerSetThreadTimer(1, 5), 0);
    ASSERT_TRUE(process->CreateLocalThread(&thread));

    Receiver stays;
    stays.timer.SetTimer(1, reinterpret_cast<void*>(9), &stays, &Receiver::OnTimer);
    // The third tick ends this loop. A timer that does not fire fails the assertion after 5
    // seconds instead of looping on.
    while (stays.timer.IsTimerRuning())
        ASSERT_TRUE(thread.ProcessOne(5000));
    EXPECT_EQ(stays.calls, (std::vector<uint32_t>{9, 9, 9}));

    // This receiver is destroyed with a running timer and message 77 still queued. Message 78 was
    // sent later, so a first ProcessOne that delivers 78 shows that 77 was dropped. The last wait
    // of 20 ms spans many periods of the 1 ms timer and must bring nothing.
    auto gone = std::make_unique<Receiver>();
    gone->timer.SetTimer(1, nullptr, gone.get(), &Receiver::OnTimer);
    thread.SendProxyMessage(77, 0, 0, gone.get());
    thread.SendProxyMessage(78, 0, 0, &stays);
    gone.reset();
    EXPECT_TRUE(thread.ProcessOne(5000));
    EXPECT_EQ(stays.calls.back(), 78u);
    EXPECT_FALSE(thread.ProcessOne(20));
    process->DestroyLocalThread(&thread);
}

TEST(Timers, Missed_timer_ticks_are_merged_and_setting_a_timer_again_replaces_it)
{
    chThreadLocal thread("busy", Recorder);
    ASSERT_TRUE(uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&thread));
    g_seen.clear();
    EXPECT_EQ(timerSetThreadTimer(42, 1), 1);
    // In 200 ms a 1 ms timer is due about 200 times. Nobody reads the queue meanwhile, so ticks
    // must be merged: fewer than 100 may be recorded.
    etlSleep(200);
    while (thread.ProcessOne()) {
    }
    EXPECT_EQ(Seen().front(), "33043:42:0");
    EXPECT_LT(Seen().size(), 100u);

    // The hour must replace the period of 1 ms, so nothing comes within 20 ms. The first kill
    // finds the timer and the second finds none, so setting it twice has left just one.
    EXPECT_EQ(timerSetThreadTimer(42, 3600000), 1);
    EXPECT_FALSE(thread.ProcessOne(20));
    EXPECT_EQ(timerKillThreadTimer(42), 1);
    EXPECT_EQ(timerKillThreadTimer(42), 0);
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&thread);
}

// Messages between processes. The first test runs only as the other process.

TEST(Peer, DISABLED_answers)
{
    // Static, since it has to last from message 6, which launches the thread, to message 7, which
    // ends it.
    static chThreadLocal* guest = nullptr;
    ASSERT_EQ(msgRegistWorkThread("peer", [](msgObject& msg) {
        if (msg.id == 5)
            etlSleep(50);
        if (msg.id == 6)
            guest = msgLaunchCallbackWorkThread("guest", [](msgObject&) { return 0; });
        if (msg.id == 7)
            ShutDown(guest);
        if (msg.id == 8)
            msgPostMsgToThread(msgGetThreadByName("caller"), 40, 0, 0);
        // Id 4 answers with the size of its data; otherwise the comparison gives 1 for id 5 and
        // TM_TASK_ACTION and 0 for the rest. A TM_TASK_ACTION that got through would therefore
        // show as a 1 at the sender.
        return msg.id == 4 ? msg.GetExtraSize() : msg.id == 5 || msg.id == TM_TASK_ACTION;
    }), 1);
    // Runs until a TM_QUIT arrives, such as the one broadcast in Messages_reach_another_process.
    // Other tests kill the process or let the Peer object go.
    msgDefaultThreadRun();
    msgUnregistWorkThread();
}

// Interrupts the system calls of the thread that created it, every millisecond.
class Signals {
public:
    Signals()
    {
        // The handler does nothing but has to be there, since SIGUSR1 would end the process by
        // default.
        signal(SIGUSR1, [](int) {});
        // The capture is evaluated before the new thread starts, so receiver is the creating
        // thread and not the sender itself.
        m_sender = std::thread([this, receiver = pthread_self()] {
            for (; !m_end; usleep(1000))
                pthread_kill(receiver, SIGUSR1);
        });
    }
    ~Signals()
    {
        // The flag has to be set first, or the join would wait for a loop that does not end. The
        // receiving thread must still exist until then.
        m_end = true;
        m_sender.join();
    }

private:
    std::atomic<bool> m_end{false};
    std::thread m_sender;
};

// A new process needs time to register its thread, so tests wait here before they look up the id.
static bool IsThere(const char* name)
{
    return Eventually([=] { return msgGetThreadByName(name) != 0; });
}

TEST(Messages, Messages_reach_another_process)
{
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    const unsigned id = msgGetThreadByName("peer");
    const std::string data(200000, 'x');
    // 200000 bytes must still pass, and the peer confirms them by returning the size. One byte
    // more is refused with 0, and the small message after it shows that the peer can still be
    // reached.
    EXPECT_EQ(msgSendMsgToThreadTimeoutEx(id, 4, 0, 0, 200000, data.data(), 5000), 200000);
    EXPECT_EQ(msgPostMsgToThreadEx(id, 4, 0, 0, 200001, (data + "x").data()), 0);
    EXPECT_EQ(msgSendMsgToThreadTimeoutEx(id, 4, 0, 0, 3, "abc", 5000), 3);
    {
        Signals signals;
        // The peer sleeps for 50 ms before it answers, so dozens of signals hit the waiting
        // sender. It must still return the answer 1.
        EXPECT_EQ(msgSendMsgToThread(id, 5, 0, 0), 1);
    }
    EXPECT_EQ(msgSendMsgToThread(id, TM_TASK_ACTION, 0, 1), 0);         // never handled: it carries an address
    peer.Signal(SIGSTOP);                       // its socket's buffer has room for one of these
    const unsigned start = etlGetTickCount();
    // With room for one message in the buffer, later ones already get stuck while being sent. Both
    // kinds of waiting must end at the 10 ms timeout.
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(msgSendMsgToThreadTimeoutEx(id, 4, 0, 0, 200000, data.data(), 10), 0);
    EXPECT_LT(etlGetTickCount() - start, 5000u);
    peer.Signal(SIGCONT);
    // The continued peer may first answer what was sent while it was stopped, with 200000. Such a
    // late answer must not be taken for this one, which is 3.
    EXPECT_EQ(msgSendMsgToThreadTimeoutEx(id, 4, 0, 0, 3, "abc", 5000), 3);
    peer.Kill();
    EXPECT_EQ(msgSendMsgToThread(id, 4, 0, 0), 0);
    EXPECT_EQ(msgGetThreadByName("peer"), 0u);

    Peer next("answers");                       // the thread name now leads to this process
    ASSERT_TRUE(IsThere("peer"));
    EXPECT_EQ(msgSendMsgToThreadTimeoutEx(msgGetThreadByName("peer"), 4, 0, 0, 2, "ab", 5000), 2);
    // The quit ends the peer's loop, so its test can finish and Succeeded() becomes true.
    EXPECT_EQ(msgBroadpostThreadMsg(TM_QUIT, 0, 0), 1);
    EXPECT_TRUE(next.Succeeded());
}

// The count includes the descriptor the iterator itself opens. It is part of both counts, so a
// comparison is not affected.
static int OpenDescriptors() { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); }

TEST(Messages, A_connection_closes_when_its_target_thread_ends)
{
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    const unsigned id = msgGetThreadByName("peer");
    const int before = OpenDescriptors();
    // Each round has the peer launch a new "guest", connects to it and has it ended. The sends
    // wait for the peer, so the name exists before it is looked up. Connections left open would
    // add up to 20 descriptors, where 2 are tolerated.
    for (int i = 0; i < 20; ++i) {
        msgSendMsgToThread(id, 6, 0, 0);
        EXPECT_EQ(msgPostMsgToThread(msgGetThreadByName("guest"), 1, 0, 0), 1);
        msgSendMsgToThread(id, 7, 0, 0);
    }
    EXPECT_LE(OpenDescriptors(), before + 2);
}

TEST(Messages, A_reply_arrives_even_after_many_late_ones)
{
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    const unsigned id = msgGetThreadByName("peer");
    for (int batch = 0; batch < 10; ++batch) {
        msgPostMsgToThread(id, 5, 0, 0);        // busy for a while
        // With a timeout of 0 these sends give up while the peer is still busy, yet it answers
        // them later with 3. The last send of the batch expects 2, so an answer that was mixed up
        // would show.
        for (int i = 0; i < 1000; ++i)
            msgSendMsgToThreadTimeoutEx(id, 4, 0, 0, 3, "abc", 0);
        EXPECT_EQ(msgSendMsgToThreadTimeoutEx(id, 4, 0, 0, 2, "ab", 5000), 2);
    }
}

TEST(Messages, Messages_from_two_processes_arrive_in_the_order_of_sending)
{
    constexpr int kRounds = 100;
    // Count how often the thread has entered message 9 and how often it was let go. While they
    // differ, the thread is held in its handler.
    static std::atomic<int> begun{0}, ended{0};
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    const unsigned id = msgGetThreadByName("peer");
    g_seen.clear();
    chThreadLocal* thread = msgLaunchCallbackWorkThread("caller", [](msgObject& msg) {
        if (msg.id == 9)
            for (++begun; ended != begun; usleep(10)) {}
        return msg.id == 9 ? 0 : Recorder(msg);
    });
    std::vector<std::string> expected;
    for (int round = 0; round < kRounds; ++round) {
        msgPostMsgToThread(thread->GetTaskId(), 9, 0, 0);
        EXPECT_TRUE(Eventually([=] { return begun == round + 1; }));
        // The send returns only after the peer has posted 40, so 41 is certainly posted later.
        // Both wait until ++ended releases the thread, which must then take them in the order of
        // sending although they come from different processes.
        msgSendMsgToThread(id, 8, 0, 0);        // the peer posts message 40
        if (round == 0)                         // it has to connect first
            etlSleep(50);
        msgPostMsgToThread(thread->GetTaskId(), 41, 0, 0);
        ++ended;
        expected.insert(expected.end(), {"40:0:0", "41:0:0"});
    }
    EXPECT_TRUE(Eventually([] { return Seen().size() == 2 * kRounds; }));
    EXPECT_EQ(Seen(), expected);
    ShutDown(thread);
}

TEST(Messages, A_message_wakes_a_restarted_thread)
{
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    const unsigned id = msgGetThreadByName("peer");
    chThreadLocal thread("caller", Recorder);
    // The same object is created twice, since waking it must work after a restart as well.
    for (int start = 0; start < 2; ++start) {
        ASSERT_TRUE(uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&thread));
        // The peer sleeps 50 ms on this message before it turns to 8, so its post arrives when
        // ProcessOne is already waiting. A message noticed only at the end of the 10 second wait
        // would miss the limit of 8 seconds.
        msgPostMsgToThread(id, 5, 0, 0);        // the thread sleeps meanwhile
        msgPostMsgToThread(id, 8, 0, 0);
        const unsigned asleep = etlGetTickCount();
        EXPECT_TRUE(thread.ProcessOne(10000));
        EXPECT_LT(etlGetTickCount() - asleep, 8000u);
        uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&thread);
    }
}

// When the reader is called late, the thread may have slept and become busy again, which has restarted its timer.
TEST(Messages, The_reader_of_a_busy_thread_is_called_only_when_messages_arrive)
{
    const CDescriptor reader(epoll_create1(EPOLL_CLOEXEC));
    ETL_MsgQueueHelper::Inlet inlet(reader, 1);
    inlet.ReadForThread(*std::make_shared<ETL_MsgQueueHelper::Mailbox>());
    epoll_event event;
    // The mailbox is empty, so nothing may become ready within 50 ms; otherwise epoll_wait would
    // return 1.
    EXPECT_EQ(epoll_wait(reader, &event, 1, 50), 0);
}

TEST(Messages, A_broadcast_waits_only_once_for_a_stopped_process)
{
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    msgSendMsgToThread(msgGetThreadByName("peer"), 6, 0, 0);            // its second thread
    peer.Signal(SIGSTOP);
    const std::string data(200000, 'x');
    for (int i = 0; i < 2; ++i)                                         // fills the buffers of its sockets
        msgBroadpostThreadMsgEx(1, 0, 0, 200000, data.data());
    // Set only after the buffers are full, so that the next broadcast has to wait. One wait takes
    // 2000 ms and one for each of the two threads would take 4000; the limit of 3500 lies between.
    // The value is global and has to be put back for later tests.
    const int patience = std::exchange(ETL_MsgQueueHelper::Wire::g_sendTimeoutMs, 2000);
    const unsigned start = etlGetTickCount();
    msgBroadpostThreadMsgEx(1, 0, 0, 200000, data.data());
    EXPECT_LT(etlGetTickCount() - start, 3500u);
    ETL_MsgQueueHelper::Wire::g_sendTimeoutMs = patience;
}

// As long as this exists, the process gets no new file descriptor.
class NoDescriptors {
public:
    NoDescriptors()
    {
        getrlimit(RLIMIT_NOFILE, &m_before);
        // A limit of 3 allows only the numbers 0 to 2 for new descriptors, while those already
        // open stay usable. The hard limit is kept, because without privileges it could not be
        // raised again.
        const rlimit none{3, m_before.rlim_max};
        setrlimit(RLIMIT_NOFILE, &none);
    }
    ~NoDescriptors() { setrlimit(RLIMIT_NOFILE, &m_before); }

private:
    rlimit m_before{};
};

TEST(Messages, Waiting_for_a_free_file_descriptor_takes_no_CPU_time)
{
    Peer peer("answers");
    ASSERT_TRUE(IsThere("peer"));
    const unsigned id = msgGetThreadByName("peer");
    const auto isCalled = [] { return Seen() == std::vector<std::string>{"40:0:0"}; };
    for (const bool scarce : {false, true}) {   // the sanitizers need some descriptors the first time
        g_seen.clear();
        chThreadLocal* thread = msgLaunchCallbackWorkThread("caller", Recorder);
        {
            const auto none = scarce ? std::make_unique<NoDescriptors>() : nullptr;
            EXPECT_EQ(msgPostMsgToThread(id, 8, 0, 0), 1);
            const clock_t worked = clock();
            etlSleep(300);
            // clock() counts the CPU time of the whole process. Retrying in a loop for 300 ms
            // would use far more than the 100 ms allowed here.
            EXPECT_LT(clock() - worked, CLOCKS_PER_SEC / 10);
            // While no descriptor is free, message 40 must be held back. It is not posted again,
            // so its arrival after the block shows that it was kept.
            EXPECT_EQ(isCalled(), !scarce);
        }
        EXPECT_TRUE(Eventually(isCalled));
        ShutDown(thread);
    }
}

TEST(Ini, Returns_the_cached_value_while_no_file_descriptor_is_free)
{
    WriteText("/config/kept.ini", "[S]\nk=1\n");
    WriteText("/config/fresh.ini", "[S]\nk=2\n");
    EXPECT_EQ(etlGetRegistryInt("/config/kept.ini", "S", "k", 7), 1);
    // Puts a file with k=2 in place of the cached one. In the block below, 1 can thus only come
    // from the cache, 2 would mean a new read and 7 a lost value.
    rename("/config/fresh.ini", "/config/kept.ini");
    int known = 0, written = 0;
    {
        const NoDescriptors none;
        etlSleep(20);                           // so that the file is checked again
        known = etlGetRegistryInt("/config/kept.ini", "S", "k", 7);
        written = etlSetRegistryInt("/config/kept.ini", "S", "other", 1);
    }
    EXPECT_EQ(known, 1);
    EXPECT_EQ(written, 0);
    EXPECT_TRUE(Eventually([] { return etlGetRegistryInt("/config/kept.ini", "S", "k", 7) == 2; }));
}

TEST(Peer, DISABLED_posts_and_is_killed)
{
    const unsigned id = msgGetThreadByName("survivor");
    const std::string record(1124, 'r');
    for (int i = 0; i < 40000; ++i)
        if (msgPostMsgToThreadEx(id, 20, i, 0, 1124, record.data()) != 1)
            _exit(1);
    // SIGKILL leaves no chance to flush anything, so each message must be out of this process's
    // hands when its post returns. Together they hold 40000 * 1124 bytes, about 45 MB.
    kill(getpid(), SIGKILL);
}

TEST(Messages, A_busy_receiver_still_gets_all_messages_of_a_killed_process)
{
    static std::atomic<bool> busy{true};
    static std::atomic<int> received{0}, misplaced{0};
    chThreadLocal* thread = msgLaunchCallbackWorkThread("survivor", [](msgObject& msg) {
        while (busy && msg.id == 20)
            etlSleep(1);
        // The sender numbers its messages from 0 in wParam, and received++ gives the number
        // expected next. A lost, doubled or swapped message therefore counts as misplaced, as does
        // one of another size.
        if (msg.id == 20 && (msg.wParam != static_cast<uintptr_t>(received++) || msg.GetExtraSize() != 1124))
            ++misplaced;
        return 0;
    });
    Peer peer("posts_and_is_killed");
    EXPECT_FALSE(peer.Succeeded());             // the peer has ended before a message was handled
    EXPECT_EQ(received, 0);
    busy = false;
    EXPECT_TRUE(Eventually([] { return received == 40000; }));
    EXPECT_EQ(misplaced, 0);
    ShutDown(thread);
}

TEST(Peer, DISABLED_ends_while_its_thread_works)
{
    static std::string work;
    // Its destructor runs when the process exits, after the test body. It is constructed after
    // work and so destroyed before it.
    static struct Farewell {
        ~Farewell() { msgPostMsgToThread(msgGetThreadByName("mourner"), 30, 0, 0); }
    } farewell;
    chThreadLocal* thread = msgLaunchCallbackWorkThread("worker", [](msgObject&) {
        // Each message posts the next, so the thread is still appending to work when the process
        // exits. It must have ended before work is destroyed.
        work += "x";
        msgPostMsgToThread(etlGetCurrentTaskId(), 1, 0, 0);
        return 0;
    });
    msgPostMsgToThread(msgGetThreadByName("mourner"), 31, 0, 0);
    thread->PostThreadMsg(1, 0, 0);
}

TEST(Threads, Threads_end_before_static_objects_whose_destructors_may_still_post)
{
    g_seen.clear();
    chThreadLocal* thread = msgLaunchCallbackWorkThread("mourner", Recorder);
    EXPECT_TRUE(Peer("ends_while_its_thread_works").Succeeded());
    // 31 comes from the running test and 30 from the static destructor, so both entries show that
    // posting still works during exit.
    EXPECT_TRUE(Eventually([] { return Seen() == std::vector<std::string>{"31:0:0", "30:0:0"}; }));
    ShutDown(thread);
}
