// Messages between processes: each thread has a socket in the folder "/tmp/zideve-UID".
#pragma once
#include <string>
#include <vector>
#include "Mailbox.h"

namespace ETL_MsgQueueHelper {

const std::string& RuntimeFolder();                     // made on first use; the program ends when it is not safe

namespace Wire {

// Of the receiving side. The name leads to the thread once Announce has returned.
bool Announce(unsigned taskId, const std::string& name, std::shared_ptr<Mailbox> mailbox);
void Withdraw(unsigned taskId, const std::string& name);

// Of the sending side: each calling thread keeps its connections.
std::vector<unsigned> Find(const char* name);           // who has it, the newest first; they may have died
bool IsAlive(unsigned taskId);
std::vector<unsigned> FindOtherThreads(const std::vector<unsigned>& own);
extern int g_sendTimeoutMs;                             // for a process that is stopped; tests have less
Clock::time_point SendDeadline();                       // until when to wait for it from now on
bool Post(unsigned taskId, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data,
          Clock::time_point until = SendDeadline());
int Send(unsigned taskId, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data, int milliseconds);

}

}
