#pragma once
#include <unistd.h>
#include <fstream>
#include <string>
#include <vector>

using Lines = std::vector<std::string>;

// What the stand-ins have recorded since the last call, as far as it begins with `kind`.
inline Lines Recorded(const std::string& kind = "")
{
    Lines lines;
    std::ifstream file("/tmp/standin/record");
    for (std::string line; std::getline(file, line);)
        if (line.compare(0, kind.size(), kind) == 0)
            lines.push_back(line);
    unlink("/tmp/standin/record");
    return lines;
}
