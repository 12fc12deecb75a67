// Whole files, as tests write and read them.
#pragma once
#include <unistd.h>
#include <fstream>
#include <sstream>
#include <string>

inline void WriteText(const std::string& path, const std::string& text)
{
    std::ofstream(path, std::ios::binary) << text;
}

inline std::string ReadText(const std::string& path)
{
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

inline bool Exists(const std::string& path)
{
    return access(path.c_str(), F_OK) == 0;
}
