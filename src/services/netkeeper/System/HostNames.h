// Host names: look-ups for the daemon itself, and the worker threads that look them up for other processes.
#pragma once
#include <netinet/in.h>
#include "etlMessage.h"

// Families as the IP mode allows; an output may be null. 1 when the look-up succeeded.
int ResolveHostAddresses(const char* name, in_addr* ipv4, bool* foundIPv4, in6_addr* ipv6, bool* foundIPv6);

int HostWorkerHandler(msgObject& msg);
unsigned StartHostWorker();      // its task id, 0 on failure
void StopHostWorkers();
