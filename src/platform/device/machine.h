#pragma once
#include <sys/time.h>
#include <sys/types.h>

struct Machine {
    int (*reboot)(int mode);
    int (*resetToFactory)(int option);
    int (*setClock)(const struct timeval* now);
    int (*kill)(pid_t process, int signal);
    int (*run)(const char* const* arguments, const char* const* environment, bool wait);
    int (*shell)(const char* line);
};
extern Machine g_machine;
