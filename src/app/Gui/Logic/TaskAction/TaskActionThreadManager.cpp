#include "TaskActionThreadManager.h"
#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <random>
#include <string>
#include "Transfers/TransferSetup.h"
#include "fetch.h"

namespace NS_TA {
namespace {

enum { LDAP_THREAD, CONTACT_THREAD };
constexpr struct Workers { size_t first, last; } kPool{2, 6}, kPhonebooks{7, 17};
constexpr const char* kNames[] = {"ThreadPostLDAP", "ThreadLocalContactSearch", "RandThread_1", "RandThread_2",
                                  "RandThread_3", "RandThread_4", "RandThread_5"};
constexpr int kLastRequestType = 12;

std::mutex g_instanceLock;
CTaskActionThreadManager* m_pTaskActionThreadManager = nullptr;

}

CTaskActionThreadManager* CTaskActionThreadManager::GetInstance()
{
    std::lock_guard lock(g_instanceLock);
    if (!m_pTaskActionThreadManager) {
        m_pTaskActionThreadManager = new CTaskActionThreadManager;
        atexit(RemoveInstance);                 // before the runtime's exit handlers, which do not wait for transfers
    }
    return m_pTaskActionThreadManager;
}

// A running action may still ask for the instance, so it stays until the workers have ended.
void CTaskActionThreadManager::RemoveInstance()
{
    std::unique_lock lock(g_instanceLock);
    CTaskActionThreadManager* manager = m_pTaskActionThreadManager;
    lock.unlock();
    if (!manager)
        return;
    manager->EndThreads();
    lock.lock();
    m_pTaskActionThreadManager = nullptr;
    delete manager;
}

void CTaskActionThreadManager::AbortIfRunning(const CTaskAction* action)
{
    std::lock_guard lock(g_instanceLock);
    if (m_pTaskActionThreadManager)
        for (const auto& thread : m_pTaskActionThreadManager->m_threads)
            thread->AbortIfRunning(action);
}

CTaskActionThreadManager::CTaskActionThreadManager()
{
    std::vector<std::string> names(std::begin(kNames), std::end(kNames));
    while (names.size() <= kPhonebooks.last)    // two for each of five remote phonebooks, one for the page on screen
        names.push_back("Phonebook_" + std::to_string(names.size() - kPhonebooks.first + 1));
    for (const std::string& name : names) {
        m_threads.push_back(std::make_unique<CTaskActionThread>(name.c_str()));
        uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(m_threads.back().get());
    }
    TransferSetup::Start();
}

CTaskActionThreadManager::~CTaskActionThreadManager() { TransferSetup::Stop(); }

// Stops all workers before it waits for the first, so that they end at the same time.
void CTaskActionThreadManager::EndThreads()
{
    for (const auto& thread : m_threads)
        thread->Stop();
    dl_break_transfers(true);
    for (const auto& thread : m_threads)
        uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(thread.get());
    dl_break_transfers(false);
}

CTaskActionThread* CTaskActionThreadManager::GetIdleTaskThread(int requestType)
{
    if (requestType < TA_LOCAL_FILE || requestType > kLastRequestType)
        return nullptr;
    if (requestType == TA_LDAP)
        return m_threads[LDAP_THREAD].get();
    static constexpr int kContactJobs[] = {TA_CONTACT_SEARCH, TA_CONTACT_SEARCH2, TA_REMOTE_CONTACT_SEARCH,
                                           TA_CONTACT_SAVE};            // these need no server
    if (std::find(std::begin(kContactJobs), std::end(kContactJobs), requestType) != std::end(kContactJobs))
        return m_threads[CONTACT_THREAD].get();
    // Phonebooks have workers of their own, since a download may take minutes.
    const auto [first, last] = requestType == TA_REMOTE_PHONEBOOK ? kPhonebooks : kPool;
    for (size_t worker = first; worker <= last; ++worker)
        if (m_threads[worker]->IsIdle())
            return m_threads[worker].get();
    thread_local std::minstd_rand random(std::random_device{}());
    return m_threads[std::uniform_int_distribution(first, last)(random)].get();
}

bool CTaskActionThreadManager::ExecAction(CTaskAction* action)
{
    if (!action)
        return false;
    if (action->IsSync()) {
        const chReferObject held(action);
        return action->Exec();
    }
    CTaskActionThread* thread = GetIdleTaskThread(action->GetRequestType());
    return thread && thread->PostAction(action);
}

}
