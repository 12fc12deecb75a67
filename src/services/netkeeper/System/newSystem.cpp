#include "newSystem.h"
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <string>
#include <vector>
#include "kdev.h"
#include "machine.h"
#include "netkeeperLog.h"

namespace {

constexpr size_t kMaxWords = 16, kMaxWordLength = 127;
using Words = std::vector<std::string>;

// Everything after the fifteenth word is one word, blanks included.
Words SplitWords(const std::string& command)
{
    Words words;
    size_t start = 0;
    while (words.size() < kMaxWords - 1) {
        const size_t end = command.find(' ', start);
        if (end == std::string::npos)
            break;
        words.push_back(command.substr(start, end - start));
        start = std::min(command.find_first_not_of(' ', end), command.size());
    }
    words.push_back(command.substr(start));
    return words;
}

int WriteText(const std::string& text, const std::string& path)
{
    const int file = g_kdev.open(path.c_str(), O_RDWR | O_CREAT);
    if (file < 0)
        return -1;
    const bool written = g_kdev.write(file, text.data(), text.size()) == static_cast<ssize_t>(text.size());
    fsync(file);
    g_kdev.close(file);
    return written ? 0 : -1;
}

bool RunsOnInBackground(const std::string& program)
{
    return program.find("pppoe-start") != std::string::npos || program.find("adsl-connect") != std::string::npos;
}

int RunProgram(const Words& words)
{
    std::vector<const char*> arguments;
    for (const std::string& word : words) {
        if (word.empty() || word[0] == '>')
            break;
        arguments.push_back(word.c_str());
    }
    if (arguments.empty())
        return -1;
    arguments.push_back(nullptr);

    const int status = g_machine.run(arguments.data(), nullptr, !RunsOnInBackground(words[0]));
    if (status != -1 && WIFEXITED(status) && WEXITSTATUS(status) == 127)
        NKPR_ERROR("newSystem children exit127\n");
    return status;
}
}

int newSystem(const char* command)
{
    if (!command) {
        NKPR_ERROR("cmd is NULL\n");
        return -1;
    }
    NKPR_INFO("newSystem [%s] \n", command);
    const Words words = SplitWords(command);
    if (std::any_of(words.begin(), words.end(), [](const std::string& word) { return word.size() > kMaxWordLength; })) {
        NKPR_ERROR("cmd arg too long\n");
        return -1;
    }
    if (words[0] == "echo")
        return words.size() < 4 ? -1 : WriteText(words[1], words[3]);

    const int status = RunProgram(words);
    NKPR_INFO("newSystem [%s] %s\n", command, status == -1 ? "fail" : "done");
    return status;
}
