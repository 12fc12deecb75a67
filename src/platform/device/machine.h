// Everything that changes the machine itself. On a PC each call is recorded; a test may put functions here.
#pragma once
#include <sys/time.h>
#include <sys/types.h>

struct Machine {
    int (*reboot)(int mode);                            // 0; the caller runs on
    int (*resetToFactory)(int option);                  // 0
    int (*setClock)(const struct timeval* now);         // 0 or -1
    int (*kill)(pid_t process, int signal);             // 0 or -1

    // Starts the program arguments[0], searched on PATH, without a shell. Both lists end with null; `environment` null:
    // inherited. Returns the wait status (exit status 127: cannot be executed), 0 if it does not wait, or -1 if no
    // process could be made.
    int (*run)(const char* const* arguments, const char* const* environment, bool wait);

    int (*shell)(const char* line);                     // as system(); only for lines without outside text
};
extern Machine g_machine;
