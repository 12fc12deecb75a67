// What the hardware was asked to do.
#pragma once
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <sstream>
#include <string>
#include <vector>

using Lines = std::vector<std::string>;

// The lines that the stand-ins have recorded since the previous Recorded() and that begin with `kind`. Other processes
// may write at the same time: they take the same lock.
inline Lines Recorded(const std::string& kind = "")
{
    Lines lines;
    const int file = open("/tmp/standin/record", O_RDWR | O_CLOEXEC);
    if (file < 0)
        return lines;
    flock(file, LOCK_EX);
    std::string text;
    char part[4096];
    for (ssize_t size; (size = read(file, part, sizeof part)) > 0;)
        text.append(part, size);
    const bool emptied = ftruncate(file, 0) == 0;
    close(file);
    std::istringstream rows(emptied ? text : "");
    for (std::string line; std::getline(rows, line);)
        if (line.compare(0, kind.size(), kind) == 0)
            lines.push_back(line);
    return lines;
}
