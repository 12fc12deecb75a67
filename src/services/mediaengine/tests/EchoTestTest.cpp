/*
 * Sends the steps of the echo test to a running engine and checks the result in two ways: the
 * microphone's sound turns up in the loudspeaker's file, or a message turns up in the log.
 */
#include <gmock/gmock.h>
#include <filesystem>
#include "RunningEngine.h"

using testing::HasSubstr;

namespace {
enum { END, RETURN, RECORD, PLAY };

// The microphone picks up a loud sound, which the tests look for at the loudspeaker.
class Echo : public testing::Test {
protected:
    Echo()
    {
        std::filesystem::create_directories("/tmp/standin");
        std::ofstream("/tmp/standin/mic", std::ios::binary) << std::string(1600, '\x55');
        engine.Tell(SET_VOLUNE, 1, 15);         // 0 dB: samples stay unchanged
    }
    ~Echo() override { unlink("/tmp/standin/mic"); }

    static bool IsHeard(int seconds)
    {
        // Opening the file empties it, so sound from an earlier step is not counted.
        std::ofstream("/tmp/standin/speaker");
        return Eventually([] { return ReadText("/tmp/standin/speaker").find('\x55') != std::string::npos; }, seconds);
    }

    RunningEngine engine;
};
}

TEST_F(Echo, Plays_the_voice_back_with_a_delay)
{
    engine.Tell(ECHO_TEST, RETURN);
    EXPECT_TRUE(IsHeard(10));
    engine.Tell(ECHO_TEST, END);
    // Works only if END has released what the first RETURN took.
    engine.Tell(ECHO_TEST, RETURN);             // the ports are free again
    EXPECT_TRUE(IsHeard(10));
}

TEST_F(Echo, Plays_what_it_recorded)
{
    engine.Tell(ECHO_TEST, RECORD);
    EXPECT_FALSE(IsHeard(1));
    engine.Tell(ECHO_TEST, PLAY);
    EXPECT_TRUE(IsHeard(5));
}

// A refused step is visible only in the log. RETURN has to come before RECORD here, since the
// conflict is with a running echo test.
TEST_F(Echo, Refuses_steps_out_of_order)
{
    engine.Tell(ECHO_TEST, PLAY);
    EXPECT_THAT(engine.Log(), HasSubstr("sock has not create"));
    engine.Tell(ECHO_TEST, END);
    EXPECT_THAT(engine.Log(), HasSubstr("echo NOT start yet!"));
    engine.Tell(ECHO_TEST, RETURN);
    engine.Tell(ECHO_TEST, RECORD);
    EXPECT_THAT(engine.Log(), HasSubstr("sock has existed"));
}
