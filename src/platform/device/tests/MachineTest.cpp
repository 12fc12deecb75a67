#include "machine.h"

#include <csignal>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include "DeviceLib.h"
#include "Recorded.h"
#include "standin.h"

using testing::ElementsAre;

class MachineTest : public testing::Test {
protected:
    void SetUp() override { Recorded(); }
    void TearDown() override { standin_set("network", "real", "0"); }
};

TEST_F(MachineTest, Only_records_a_reboot_a_reset_and_a_clock_change)
{
    const timeval now = {1000, 0};
    const time_t before = time(nullptr);
    EXPECT_EQ(sysreboot(1), 0);
    EXPECT_EQ(g_machine.resetToFactory(2), 0);
    EXPECT_EQ(g_machine.setClock(&now), 0);
    EXPECT_EQ(g_machine.shell(" reboot -f"), 0);
    EXPECT_GE(time(nullptr), before);
    EXPECT_THAT(Recorded(), ElementsAre("reboot 1", "reset 2", "clock 1000", "shell  reboot -f"));
}

TEST_F(MachineTest, Runs_network_programs_only_if_enabled)
{
    const char* const touch[] = {"sh", "-c", "echo $WORD >/tmp/ran; exit 3", nullptr};
    const char* const none[] = {"no-such-program", "&", nullptr};
    const char* const environment[] = {"WORD=word", nullptr};
    unlink("/tmp/ran");
    EXPECT_EQ(g_machine.run(touch, environment, true), 0);
    EXPECT_NE(access("/tmp/ran", F_OK), 0);
    EXPECT_THAT(Recorded(), ElementsAre("run sh -c echo $WORD >/tmp/ran; exit 3"));

    standin_set("network", "real", "1");
    EXPECT_EQ(WEXITSTATUS(g_machine.run(touch, environment, true)), 3);
    std::string word;
    std::ifstream("/tmp/ran") >> word;
    EXPECT_EQ(word, "word");
    EXPECT_EQ(WEXITSTATUS(g_machine.run(none, nullptr, true)), 127);
    EXPECT_EQ(g_machine.run(none, nullptr, false), 0);
}

// Starts a child process with the name of a program, which waits until it is killed.
static pid_t StartNamed(const char* name)
{
    int ready[2];
    if (pipe(ready) != 0)
        return -1;
    const pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_NAME, name);
        close(ready[1]);
        close(ready[0]);
        for (;;)
            pause();
    }
    close(ready[1]);
    char end;
    while (read(ready[0], &end, 1) > 0) {
    }
    close(ready[0]);
    return child;
}

TEST_F(MachineTest, Kills_only_DHCP_clients)
{
    const struct {
        const char* name;
        const char* real;
        bool ends;
    } cases[] = {{"udhcpc", "0", false}, {"udhcpc", "1", true}, {"other", "1", false}};
    for (const auto& each : cases) {
        const pid_t child = StartNamed(each.name);
        standin_set("network", "real", each.real);
        EXPECT_EQ(g_machine.kill(child, SIGUSR1), 0);
        EXPECT_THAT(Recorded(), ElementsAre(std::string("kill ") + each.name + " 10"));
        kill(child, SIGKILL);
        int status;
        waitpid(child, &status, 0);
        EXPECT_EQ(WTERMSIG(status), each.ends ? SIGUSR1 : SIGKILL) << each.name;
    }
    EXPECT_EQ(g_machine.kill(-1, SIGKILL), -1);
}
