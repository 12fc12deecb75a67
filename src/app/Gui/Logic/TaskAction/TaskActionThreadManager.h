// The workers that all libraries share, and the set-up of the transfer client.
#pragma once
#include <memory>
#include <vector>
#include "TaskActionThread.h"

namespace NS_TA {

class CTaskActionThreadManager {
public:
    // The first receiver or the first run creates the manager, on the GUI thread while the phone starts.
    static CTaskActionThreadManager* GetInstance();

    // Ends the workers, at the latest when the process ends. Aborts running transfers.
    static void RemoveInstance();

    static void AbortIfRunning(const CTaskAction* action);

    bool ExecAction(CTaskAction* action);
    CTaskActionThread* GetIdleTaskThread(int requestType);

    ~CTaskActionThreadManager();

private:
    CTaskActionThreadManager();
    void EndThreads();

    std::vector<std::unique_ptr<CTaskActionThread>> m_threads;          // LDAP, contacts, the pool, phonebooks
};

}
