#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <memory>
#include <random>
#include <thread>
#include <vector>
#include "Files.h"
#include "LdapClient.h"
#include "Peer.h"
#include "RunningAction.h"
#include "TaskActionThreadManager.h"
#include "etlBase.h"
#include "etlFile.h"
#include "jobrunner.h"
#include "messages.h"

using namespace NS_TA;

// The LDAP directory: "beta", "Alpha" and "alpha"; the last two have the searched number.
static int g_bound = 0;

int vantoro_ldap_bind(void** handle)
{
    *handle = &g_bound;
    return ++g_bound;
}

int vantoro_ldap_search(void**, unsigned* id, const char* number)
{
    *id = 7;
    return *number != '9';
}

int vantoro_ldap_result(void**, unsigned, int, int, VantoroLdapEntry** list)
{
    const char* const people[][2] = {{"alpha", "200"}, {"Alpha", "200"}, {"beta", "201"}};
    *list = nullptr;
    for (const auto& person : people) {
        auto* entry = new VantoroLdapEntry{};
        strcpy(entry->name, person[0]);
        strcpy(entry->number, person[1]);
        entry->next = *list;
        *list = entry;
    }
    return 1;
}
void vantoro_ldap_memfree(VantoroLdapEntry* list)
{
    while (list)
        delete std::exchange(list, list->next);
}

int vantoro_ldap_ubind(void** handle)
{
    *handle = nullptr;
    --g_bound;
    return 0;
}

static std::atomic<int> g_alive{0}, g_run{0};

struct Job : CTaskAction {
    explicit Job(int type = TA_XML_BROWSER) : CTaskAction(type)
    {
        ++g_alive;
        SetSync(false);
    }
    ~Job() override { --g_alive; }
    bool Exec() override
    {
        ++g_run;
        thread = etlGetCurrentTaskId();
        SetTaskActionErrorType(TA_SUCCESS);
        return true;
    }
    unsigned thread = 0;
};

struct Receiver : CTaskActionCallbackBase {
    void OnTaskActionCallback(CTaskAction* action) override
    {
        EXPECT_TRUE(GetCallBackThread()->IsCalledByThisThread());
        results.push_back(action->GetTaskActionErrorType());
    }
    std::vector<int> results;
};

class TaskActions : public testing::Test {
protected:
    void SetUp() override { Process().CreateLocalThread(&m_thread); }
    void TearDown() override { Process().DestroyLocalThread(&m_thread); }
    static chProcessLocal& Process() { return *uCSystemShareHelpergetGlobalObject(); }
    chThreadLocal m_thread{"caller"};
};

TEST_F(TaskActions, Results_return_to_the_calling_thread_even_if_it_has_released_the_action)
{
    Receiver receiver;
    for (int i = 0; i < 100; ++i) {
        auto* job = CreateObject<Job>();
        job->SetCallback(&receiver);
        EXPECT_TRUE(TaskAction_ExecAction(job));
        job->Release();
    }
    while (receiver.results.size() < 100)
        ASSERT_TRUE(m_thread.ProcessOne(5000));
    EXPECT_EQ(receiver.results, std::vector<int>(100, TA_SUCCESS));
    EXPECT_TRUE(Eventually([] { return g_alive == 0; }));
}

TEST_F(TaskActions, Each_action_runs_on_the_worker_thread_of_its_type)
{
    const struct { int type; const char* thread; } cases[] = {
        {TA_LDAP, "ThreadPostLDAP"}, {TA_CONTACT_SEARCH, "ThreadLocalContactSearch"},
        {TA_CONTACT_SAVE, "ThreadLocalContactSearch"}, {TA_REMOTE_PHONEBOOK, "Phonebook_1"},
        {0, nullptr}, {13, nullptr},
    };
    for (const auto& c : cases) {
        Receiver receiver;
        auto* job = CreateObject<Job>(c.type);
        job->SetCallback(&receiver);
        EXPECT_EQ(TaskAction_ExecAction(job), c.thread != nullptr);
        if (c.thread) {
            EXPECT_TRUE(m_thread.ProcessOne(5000));
            EXPECT_EQ(job->thread, msgGetThreadByName(c.thread));
        }
        job->Release();
    }
}

TEST_F(TaskActions, An_action_can_be_cancelled_even_if_its_result_is_already_queued)
{
    Receiver receiver;
    auto* cancelled = CreateObject<Job>(TA_LDAP);
    auto* next = CreateObject<Job>(TA_LDAP);            // the same worker runs this one afterwards
    for (Job* job : {cancelled, next}) {
        job->SetCallback(&receiver);
        TaskAction_ExecAction(job);
    }
    EXPECT_TRUE(Eventually([&] { return next->IsOperationSucceed(); }));
    cancelled->SetCallback(nullptr);
    cancelled->Release();
    next->Release();
    while (receiver.results.empty())
        ASSERT_TRUE(m_thread.ProcessOne(5000));
    EXPECT_FALSE(m_thread.ProcessOne());
    EXPECT_EQ(receiver.results.size(), 1u);
    EXPECT_TRUE(Eventually([] { return g_alive == 0; }));
}

TEST_F(TaskActions, An_action_cancelled_while_queued_does_not_run)
{
    static std::atomic<bool> running, ending;
    struct Slow : Job {
        Slow() : Job(TA_LDAP) {}
        bool Exec() override
        {
            running = true;
            return Eventually([] { return ending.load(); }) && Job::Exec();
        }
    };
    running = ending = false;
    g_run = 0;
    Receiver receiver;
    const auto slow = StartAction(CreateObject<Slow>(), &receiver);
    ASSERT_TRUE(Eventually([] { return running.load(); }));
    auto waiting = StartAction(CreateObject<Job>(TA_LDAP), &receiver);
    const auto last = StartAction(CreateObject<Job>(TA_LDAP), &receiver);
    waiting.reset();
    ending = true;
    while (receiver.results.size() < 2)
        ASSERT_TRUE(m_thread.ProcessOne(5000));
    EXPECT_EQ(g_run, 2);
}

TEST_F(TaskActions, A_worker_can_skip_searches_that_a_newer_one_has_replaced)
{
    static std::atomic<bool> allWait;
    struct Filtering : CTaskActionThread {
        using CTaskActionThread::CTaskActionThread;
        int TryThreadMessage(msgObject& msg) override
        {
            if (msg.id == TM_TASK_ACTION && !std::exchange(filtered, true)) {
                EXPECT_TRUE(Eventually([] { return allWait.load(); }));
                EXPECT_NE(FilterContactSearchMsg(msg), &msg);
            }
            return CTaskActionThread::TryThreadMessage(msg);
        }
        bool filtered = false;
    };
    allWait = false;
    Filtering worker("filtering");
    Process().LaunchLocalThread(&worker);
    Receiver receiver;
    for (int type : {TA_CONTACT_SEARCH, TA_CONTACT_SEARCH, TA_LDAP, TA_CONTACT_SEARCH}) {
        auto* job = CreateObject<Job>(type);
        job->SetCallback(&receiver);
        EXPECT_TRUE(worker.PostAction(job));
        job->Release();
    }
    allWait = true;
    while (receiver.results.size() < 4)
        ASSERT_TRUE(m_thread.ProcessOne(5000));
    EXPECT_EQ(receiver.results, (std::vector<int>{TA_NOT_RUN, TA_SUCCESS, TA_SUCCESS, TA_SUCCESS}));
    Process().ShutdownLocalThread(&worker);
    EXPECT_TRUE(worker.IsIdle());
}

// On eight threads, receivers live for a random time and actions are cancelled at random. One receiver of each thread
// lives until the end and must get all its results.
TEST(TaskActionStress, Receivers_can_be_destroyed_at_any_time)
{
    struct Counted : Job {
        using Job::Job;
        bool cancelled = false;
    };
    struct Counter : CTaskActionCallbackBase {
        void OnTaskActionCallback(CTaskAction* action) override
        {
            ++results;
            EXPECT_TRUE(action->IsOperationSucceed());
            EXPECT_FALSE(static_cast<Counted*>(action)->cancelled);
        }
        int results = 0;
    };
    CTaskActionThreadManager::GetInstance();
    g_run = 0;
    constexpr int kThreads = 8, kActions = 1500;
    std::vector<std::thread> threads;
    for (int i = 0; i < kThreads; ++i)
        threads.emplace_back([i] {
            chThreadLocal self(("stress" + std::to_string(i)).c_str());
            uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&self);
            {
                std::minstd_rand random(i + 1);
                Counter lasting;
                int expected = 0;
                std::unique_ptr<Counter> shortlived;
                for (int n = 0; n < kActions; ++n) {
                    if (random() % 3 == 0)
                        shortlived = std::make_unique<Counter>();
                    const bool lasts = !shortlived || random() % 2;
                    auto* job = CreateObject<Counted>(1 + static_cast<int>(random() % 12));
                    job->SetCallback(lasts ? &lasting : shortlived.get());
                    EXPECT_TRUE(TaskAction_ExecAction(job));
                    if (random() % 5 == 0) {
                        job->SetCallback(nullptr);
                        job->cancelled = true;
                    } else {
                        expected += lasts;
                    }
                    job->Release();
                    if (random() % 2)
                        self.ProcessOne();
                }
                while (lasting.results < expected && self.ProcessOne(20000)) {
                }
                EXPECT_EQ(lasting.results, expected);
            }
            uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&self);
        });
    for (auto& thread : threads)
        thread.join();
    EXPECT_TRUE(Eventually([] { return g_alive == 0; }));
    EXPECT_EQ(g_run, kThreads * kActions);
}

TEST_F(TaskActions, Actions_still_queued_at_shutdown_are_returned_without_running)
{
    static std::atomic<bool> running{false}, ending{false};
    struct Slow : Job {
        Slow() : Job(TA_LDAP) {}
        bool Exec() override
        {
            running = true;
            EXPECT_TRUE(Eventually([] { return ending.load(); }));
            auto* late = CreateObject<Job>();           // an action may start another one
            while (TaskAction_ExecAction(late))
                etlSleep(1);
            late->Release();
            return Job::Exec();
        }
    };
    Receiver receiver;
    for (int i = 0; i < 20; ++i) {
        auto* job = CreateObject<Slow>();
        job->SetCallback(&receiver);
        TaskAction_ExecAction(job);
        job->Release();
    }
    ASSERT_TRUE(Eventually([] { return running.load(); }));
    ending = true;
    CTaskActionThreadManager::RemoveInstance();
    while (m_thread.ProcessOne()) {
    }
    std::vector<int> expected(20, TA_NOT_RUN);
    expected.front() = TA_SUCCESS;                      // the first one was running
    EXPECT_EQ(receiver.results, expected);
    EXPECT_EQ(g_alive, 0);
}

TEST_F(TaskActions, Actions_read_and_write_local_files)
{
    auto* action = TaskAction_CreateLocalFileAction("/tmp/local");
    EXPECT_FALSE(TaskAction_ExecAction(action));
    EXPECT_EQ(action->GetTaskActionErrorType(), TA_OPEN_FILE);
    action->SetRead(false);
    EXPECT_FALSE(TaskAction_ExecAction(action));
    EXPECT_EQ(action->GetTaskActionErrorType(), TA_NOTHING_TO_WRITE);

    Receiver receiver;
    action->SetCallback(&receiver);
    action->SetFileContent("text");
    EXPECT_TRUE(TaskAction_ExecAction(action));         // a synchronous write tells its receiver at once
    EXPECT_EQ(receiver.results.size(), 1u);
    action->SetSync(false);
    EXPECT_TRUE(TaskAction_ExecAction(action));
    EXPECT_TRUE(m_thread.ProcessOne(5000));             // an asynchronous write only by message
    EXPECT_EQ(receiver.results.size(), 2u);
    TaskAction_DestroyLocalFileAction(action);

    CLocalFileAction onStack("/tmp/local");
    EXPECT_TRUE(TaskAction_ExecAction(&onStack));
    EXPECT_EQ(onStack.GetFileContent(), "text");
    EXPECT_EQ(TaskAction_CreateLocalFileAction(nullptr), nullptr);
}

TEST_F(TaskActions, A_failed_write_leaves_the_old_file_intact)
{
    mkdir("/tmp/small", 0755);
    ASSERT_EQ(mount("none", "/tmp/small", "tmpfs", 0, "size=16k"), 0);
    CLocalFileAction action("/tmp/small/file");
    action.SetRead(false);
    action.SetFileContent("kept");
    EXPECT_TRUE(TaskAction_ExecAction(&action));
    action.SetFileContent(std::string(20000, 'l'));
    EXPECT_FALSE(TaskAction_ExecAction(&action));
    EXPECT_EQ(ReadText("/tmp/small/file"), "kept");
    umount("/tmp/small");
}

static std::string Search(const char* number, bool sort, bool exact)
{
    CLdapAction action;
    action.SetNumber(number);
    action.SetSort(sort);
    action.SetExactMatch(exact);
    std::string found = std::to_string(action.Read() ? 0 : action.GetTaskActionErrorType());
    for (const LDAPITEMINFO& item : action.GetDataList())
        found += " " + item.name;
    return found;
}

TEST(Ldap, Search_results_can_be_sorted_or_limited_to_an_exact_match)
{
    EXPECT_EQ(Search("200", false, false), "0 beta Alpha alpha");
    EXPECT_EQ(Search("200", true, false), "0 Alpha alpha beta");
    EXPECT_EQ(Search("200", false, true), "0 Alpha");
    EXPECT_EQ(Search("", false, false), "56");
    EXPECT_EQ(Search(std::string(50, '1').c_str(), false, false), "57");
    EXPECT_EQ(Search("9", false, false), "57");
    EXPECT_EQ(g_bound, 0);
}

TEST(TaskAction, An_address_without_a_protocol_gets_http)
{
    const struct { const char *address, *url; } cases[] = {
        {"https://pbx/record", "https://pbx/record"},
        {"pbx/record", "http://pbx/record"},
        {"pbx?then=http://portal/done", "http://pbx?then=http://portal/done"},
    };
    for (const auto& [address, url] : cases)
        EXPECT_EQ(TaskAction_WholeUrl(address), url);
}
