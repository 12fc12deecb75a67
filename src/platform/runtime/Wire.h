// Messages between processes: each thread has a socket in the folder "/tmp/zideve-UID".
#pragma once
#include <string>
#include <vector>
#include "Mailbox.h"

namespace ETL_MsgQueueHelper {

const std::string& RuntimeFolder();                     // made on first use; exits if others can enter it

namespace Wire {

// The receiving side. Once Announce has returned, the thread is found by its name.
bool Announce(unsigned taskId, const std::string& name, std::shared_ptr<Mailbox> mailbox);
void Withdraw(unsigned taskId, const std::string& name);

// The sending side. Each calling thread keeps its own connections.
std::vector<unsigned> Find(const char* name);           // threads of this name, the newest first; may have died
bool IsAlive(unsigned taskId);
std::vector<unsigned> FindOtherThreads(const std::vector<unsigned>& own);
extern int g_sendTimeoutMs;                             // for a stopped process; tests set less
Clock::time_point SendDeadline();                       // g_sendTimeoutMs from now
bool Post(unsigned taskId, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data,
          Clock::time_point until = SendDeadline());
int Send(unsigned taskId, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data, int milliseconds);

}

}
