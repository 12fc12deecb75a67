#include "ImageScale.h"
#include <sys/wait.h>
#include <fstream>
#include "ProcessLock.h"
#include "machine.h"

SCALE_RESULT ScaleImage(const std::string& source, const std::string& target, int width, int height, long maxBytes)
{
    constexpr char kAnswer[] = "/tmp/imageScale.out";           // shared by all runs, so only one at a time
    const ProcessLock lock("imageScale");
    remove(kAnswer);
    const std::string numbers[] = {std::to_string(width), std::to_string(height), std::to_string(maxBytes)};
    const char* const arguments[] = {"/phone/scripts/imageScale.sh", source.c_str(),     numbers[0].c_str(),
                                     numbers[1].c_str(),             target.c_str(),     numbers[2].c_str(),
                                     nullptr};
    const int status = g_machine.run(arguments, nullptr, true);
    int answer = SCALE_FAILED;
    if (status != -1 && WIFEXITED(status))
        std::ifstream(kAnswer) >> answer;
    return answer == SCALE_DONE || answer == SCALE_TOO_LARGE ? static_cast<SCALE_RESULT>(answer) : SCALE_FAILED;
}
