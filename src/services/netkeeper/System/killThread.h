// Processes by name; "busybox udhcpc" names a program and its first argument. This process and its parent do not count.
#pragma once

bool IsProgramRunning(const char* const* names, int count);
int killThread(const char* const* names, int count); // ends them all: 0, or -14 when the processes cannot be listed
