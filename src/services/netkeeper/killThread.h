#pragma once

// Ends every process with one of the names, this one and its parent excepted; "busybox udhcpc" names a program and its
// first argument. 0, or -14 when the processes cannot be listed.
int killThread(const char* const* names, int count);
