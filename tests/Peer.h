// A second process for a test: it runs another test of the same program, named "DISABLED_…" so that it only runs here.
//
//   TEST(Peer, DISABLED_answers) { … }
//   TEST(Messages, Reach_another_process) { Peer peer("answers"); … }
#pragma once
#include <csignal>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

class Peer {
public:
    explicit Peer(const std::string& test)
    {
        std::string filter = "--gtest_filter=*.DISABLED_" + test;
        std::string disabled = "--gtest_also_run_disabled_tests", brief = "--gtest_brief=1";
        char program[] = "/proc/self/exe";
        char* arguments[] = {program, filter.data(), disabled.data(), brief.data(), nullptr};
        if (posix_spawn(&m_pid, program, nullptr, nullptr, arguments, environ) != 0)
            m_pid = -1;
    }
    Peer(const Peer&) = delete;
    Peer& operator=(const Peer&) = delete;
    ~Peer() { Kill(); }

    pid_t Pid() const { return m_pid; }
    void Signal(int signal) const { kill(m_pid, signal); }

    void Kill()
    {
        if (m_pid > 0) {
            Signal(SIGKILL);
            Signal(SIGCONT);
            waitpid(m_pid, nullptr, 0);
        }
        m_pid = -1;
    }

    // Waits for its end; true when all its expectations held.
    bool Succeeded()
    {
        int status = 1;
        const bool ended = m_pid > 0 && waitpid(m_pid, &status, 0) == m_pid;
        m_pid = -1;
        return ended && WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }

private:
    pid_t m_pid = -1;
};

// Waits until the condition holds, some seconds at most.
template <class Condition>
bool Eventually(Condition condition, int seconds = 20)
{
    for (int i = 0; i < seconds * 500; ++i) {
        if (condition())
            return true;
        usleep(2000);
    }
    return condition();
}
