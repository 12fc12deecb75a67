// For tests: builds WAVE files and reads their samples.
#pragma once
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>
#include "Sounds/WaveFile.h"

using Samples = std::vector<int16_t>;

inline std::string LittleEndian(uint32_t value, int bytes)
{
    std::string text;
    for (int i = 0; i < bytes; ++i)
        text += static_cast<char>(value >> 8 * i);
    return text;
}

inline std::string Chunk(const std::string& id, const std::string& data)
{
    return id + LittleEndian(data.size(), 4) + data + std::string(data.size() % 2, '\0');
}

inline std::string FormatOf(const WaveInfo& info, size_t size = 16)
{
    std::string format = LittleEndian(info.format, 2) + LittleEndian(info.channels, 2) +
                         LittleEndian(info.sampleRate, 4) + LittleEndian(info.byteRate, 4) +
                         LittleEndian(info.channels * info.bits / 8, 2) + LittleEndian(info.bits, 2);
    format.resize(size);
    return format;
}

inline std::string Riff(const std::string& chunks) { return Chunk("RIFF", "WAVE" + chunks); }

inline const char* Write(const char* path, const std::string& content)
{
    std::ofstream(path, std::ios::binary) << content;
    return path;
}

inline std::string Output(const std::string& command)
{
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int c; (c = fgetc(pipe)) != EOF;)
        output += static_cast<char>(c);
    return pclose(pipe) == 0 ? output : "failed: " + output;
}

// The samples of a file as sox decodes them.
inline Samples SoundOf(const std::string& path)
{
    const std::string raw = Output("sox -V1 " + path + " -t raw -e signed -b 16 -L -");
    Samples samples(raw.size() / 2);
    memcpy(samples.data(), raw.data(), samples.size() * 2);
    return samples;
}
