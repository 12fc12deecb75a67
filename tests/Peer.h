// A second process for a test: a program of the phone, or another test of the same program, named "DISABLED_…" so that
// it only runs here.
//
//   Process client({"sipclient"});
//
//   TEST(Peer, DISABLED_answers) { … }
//   TEST(Messages, Messages_reach_another_process) { Peer peer("answers"); … }
#pragma once
#include <csignal>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

class Process {
public:
    explicit Process(std::vector<std::string> command)
    {
        std::vector<char*> arguments;
        for (std::string& word : command)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);
        if (posix_spawnp(&m_pid, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0)
            m_pid = -1;
    }
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;
    ~Process() { Kill(); }

    pid_t Pid() const { return m_pid; }
    void Signal(int signal) const
    {
        if (m_pid > 0)                          // otherwise all processes would get the signal
            kill(m_pid, signal);
    }

    void Kill()
    {
        if (m_pid > 0) {
            Signal(SIGKILL);
            Signal(SIGCONT);
            waitpid(m_pid, nullptr, 0);
        }
        m_pid = -1;
    }

    // Waits for the process to end. True if its exit status is 0, which for a test means that it has passed.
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

class Peer : public Process {
public:
    explicit Peer(const std::string& test)
        : Process({"/proc/self/exe", "--gtest_filter=*.DISABLED_" + test, "--gtest_also_run_disabled_tests",
                   "--gtest_brief=1"})
    {
    }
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
