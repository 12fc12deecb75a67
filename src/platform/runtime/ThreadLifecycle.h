// How a thread with a message loop begins and ends.
#pragma once
#include "etlMessage.h"

namespace ETL_MsgQueueHelper {

bool StartThread(chThreadLocal* thread, bool owned);    // owned: deleted when the thread ends
bool EndThread(const chThreadLocal* thread);            // waits for the end; false when it does not run

}
