/*
 * Feeds upui_Upgrade from a stream in memory and checks what reaches the installer, which result
 * comes back and how often the stream is closed. The tests replace the global upui_Install, so the
 * first upgrade must run before that.
 */
#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include "Files.h"
#include "Upgrade.h"

namespace {

struct Firmware : IUpgrader {
    explicit Firmware(std::string bytes, int opens = 1) : rest(std::move(bytes)), opened(opens) {}
    int OpenStream() override { return opened; }
    int ReadStream(void* buffer, int size) override
    {
        // Fails once no more than breaksAt bytes are left: of 5000 bytes with a limit of 2000,
        // reads of 1000 succeed three times and the fourth returns -1.
        if (breaksAt >= 0 && static_cast<int>(rest.size()) <= breaksAt)
            return -1;
        const size_t length = std::min<size_t>({rest.size(), static_cast<size_t>(size), 1000});
        rest.copy(static_cast<char*>(buffer), length);
        rest.erase(0, length);
        return static_cast<int>(length);
    }
    void CloseStream() override { ++closed; }

    std::string rest;
    int opened, breaksAt = -1, closed = 0;
};

std::string g_installed;

}

TEST(Upgrade, Installs_the_complete_stream)
{
    // The zero byte and the boundary text must arrive as plain data.
    const std::string bytes = std::string(200000, 'x') + '\0' + "\r\n--boundary--";
    Firmware firmware(bytes), again(bytes);
    EXPECT_EQ(upui_Upgrade(&firmware, 1), 0);
    EXPECT_EQ(firmware.closed, 1);
    EXPECT_EQ(ReadText("/tmp/standin/record"), "install /tmp/upgrade.rom " + std::to_string(bytes.size()) + "\n");

    upui_Install = [](const char* file) {
        g_installed = ReadText(file);
        return 7;
    };
    EXPECT_EQ(upui_Upgrade(&again, 1), 7);
    EXPECT_EQ(g_installed, bytes);
}

TEST(Upgrade, Installs_nothing_from_a_broken_stream)
{
    // This installer would report success, so -1 can only come from the upgrade itself.
    upui_Install = [](const char*) { return 0; };
    Firmware closed("rom", 0), empty(""), broken(std::string(5000, 'x'));
    broken.breaksAt = 2000;
    for (Firmware* firmware : {&closed, &empty, &broken})
        EXPECT_EQ(upui_Upgrade(firmware, 1), -1);
    // A stream that did not open is not closed.
    EXPECT_EQ(closed.closed + empty.closed + broken.closed, 2);

    std::filesystem::remove("/tmp/upgrade.rom");
    // A directory in the file's place makes storing the stream fail.
    std::filesystem::create_directory("/tmp/upgrade.rom");
    Firmware unstored("rom");
    EXPECT_EQ(upui_Upgrade(&unstored, 1), -1);
}
