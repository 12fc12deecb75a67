#include "EndSignals.h"
#include <unistd.h>
#include <csignal>
#include <initializer_list>
#include <thread>
#include "EngineLog.h"

namespace {
// Nothing but these two calls is safe after a crash.
void OnCrash(int signal)
{
    static constexpr char kText[] = "Catch signal, crashed\n";
    [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, kText, sizeof(kText) - 1);
    _exit(128 + signal);
}

void WaitForEnd(sigset_t signals)
{
    int signal = 0;
    sigwait(&signals, &signal);
    EngineLog(LOG_ANY, 0, "Catch signal,0x%08lx,%d,%m!\n", static_cast<unsigned long>(pthread_self()), signal);
    _exit(0);
}
}

void HandleEndSignals()
{
    signal(SIGPIPE, SIG_IGN);
    signal(SIGCHLD, SIG_IGN);
    signal(SIGSEGV, OnCrash);
    signal(SIGILL, OnCrash);

    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGHUP, SIGQUIT, SIGTERM})
        sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    std::thread(WaitForEnd, signals).detach();
}
