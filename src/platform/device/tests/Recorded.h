#pragma once
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>
#include <vector>
#include <unistd.h>

using Lines = std::vector<std::string>;

// What the stand-ins have recorded since the last call.
inline Lines Recorded()
{
    Lines lines;
    std::ifstream file("/tmp/standin/record");
    for (std::string line; std::getline(file, line);)
        lines.push_back(line);
    unlink("/tmp/standin/record");
    return lines;
}

// Runs one disabled test of this program in a process of its own; its exit status is 0 when the test passes.
inline std::string OtherProcess(const std::string& test)
{
    char program[4096] = {};
    const ssize_t length = readlink("/proc/self/exe", program, sizeof program - 1);
    return std::string(program, length) + " --gtest_also_run_disabled_tests --gtest_brief=1 --gtest_filter=" + test;
}
