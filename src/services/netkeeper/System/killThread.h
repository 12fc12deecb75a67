// Processes by name; "busybox udhcpc" names a program and its first argument. This process and its parent do not count.
#pragma once

// The process id of one of them, 0 if none runs. Checks `last` first, since scanning all of "/proc" takes long.
int FindProgram(const char* const* names, int count, int last);
int killThread(const char* const* names, int count); // ends them all: 0, or -14 when the processes cannot be listed
