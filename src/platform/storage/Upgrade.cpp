/*
 * Copies a firmware stream to a temporary file and hands that file to a replaceable installer,
 * which here only records it.
 */
#include "Upgrade.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <vector>
#include "standin.h"

static constexpr char kFirmware[] = "/tmp/upgrade.rom";

static int NoteInstallation(const char* file)
{
    standin_record("install %s %llu", file, static_cast<unsigned long long>(std::filesystem::file_size(file)));
    return 0;
}
int (*upui_Install)(const char* file) = NoteInstallation;

static bool Store(IUpgrader& source)
{
    std::ofstream file(kFirmware, std::ios::binary);
    std::vector<char> part(65536);
    int size;
    // Ends at 0, at a negative size or after a failed write.
    while ((size = source.ReadStream(part.data(), static_cast<int>(part.size()))) > 0 && file)
        file.write(part.data(), size);
    const bool isEmpty = file.tellp() == 0;
    // Closing flushes the rest, so a full disk may show only now.
    file.close();
    return file && size == 0 && !isEmpty;
}

int upui_Upgrade(IUpgrader* source, int)
{
    if (source->OpenStream() != 1)
        return -1;
    const bool stored = Store(*source);
    source->CloseStream();
    if (stored)
        return upui_Install(kFirmware);
    // Leaves no partial firmware behind.
    std::remove(kFirmware);
    return -1;
}
