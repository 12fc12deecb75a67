#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <filesystem>
#include "Files.h"
#include "Peer.h"
#include "etlBase.h"
#include "etlFile.h"
#include "etlIni.h"

TEST(Ini, Reads_values_without_interpreting_quotes_or_comments)
{
    WriteText("/config/read.ini",
              "; note\n[A]\n n = 12 \nquoted=\"a;b\" # c\nempty=\nn=99\n[B]\nneg=-5x\nword=abc\n[A]\nlate=1\n");
    const struct { const char *section, *key, *expected; int number; } cases[] = {
        {"A", "n", "12", 12}, {"A", "quoted", "\"a;b\" # c", 0}, {"A", "empty", "", 7}, {"A", "late", "?", 7},
        {"B", "neg", "-5x", -5}, {"B", "word", "abc", 0}, {"b", "word", "?", 7}, {"B", "Word", "?", 7},
    };
    for (const auto& c : cases) {
        EXPECT_STREQ(etlGetRegistryString("/config/read.ini", c.section, c.key, "?"), c.expected) << c.key;
        EXPECT_EQ(etlGetRegistryInt("/config/read.ini", c.section, c.key, 7), c.number) << c.key;
    }
    EXPECT_STREQ(etlGetRegistryString("/config/none.ini", "A", "n", "?"), "?");
    EXPECT_EQ(profileOpen("/config/none.ini"), nullptr);
}

TEST(Ini, A_write_changes_only_its_own_key)
{
    WriteText("/config/write.ini", "# head\n[A]\nn=1\n\n[B]\nx=y\nno line end");
    chmod("/config/write.ini", 0640);
    EXPECT_EQ(etlSetRegistryInt("/config/write.ini", "A", "n", 2), 1);
    EXPECT_EQ(etlSetRegistryInt("/config/write.ini", "A", "n", 2), 0);
    EXPECT_EQ(etlSetRegistryString("/config/write.ini", "A", "m", " two\nx=evil"), 1);
    EXPECT_EQ(etlSetRegistryString("/config/write.ini", "C", "k", "v"), 1);
    EXPECT_EQ(etlSetRegistryString("/config/write.ini", "A", "n=3", "v"), 0);       // would change "n"
    EXPECT_EQ(ReadText("/config/write.ini"), "# head\n[A]\nn=2\nm=two\n\n[B]\nx=y\nno line end\n[C]\nk=v\n");
    struct stat info {};
    stat("/config/write.ini", &info);
    EXPECT_EQ(info.st_mode & 0777, 0640u);
    EXPECT_EQ(etlSetRegistryString("/config/no/folder.ini", "A", "k", "v"), 0);
}

TEST(Ini, A_handle_buffers_values_until_it_is_flushed)
{
    _HREGISTRY_* section = registryOpen("/config/handle.ini", "S");
    EXPECT_EQ(section, registryOpen("/config/handle.ini", "S"));
    EXPECT_EQ(registrySetInt(section, "a", 5), 1);
    EXPECT_EQ(registrySetString(section, "a", " 5 "), 0);
    EXPECT_EQ(registryGetInt(section, "a", 0), 5);
    EXPECT_EQ(etlGetRegistryInt("/config/handle.ini", "S", "a", 0), 0);
    EXPECT_EQ(registryFlush(section), 1);
    etlSetRegistryInt("/config/handle.ini", "S", "a", 6);           // another writer
    EXPECT_EQ(registryGetInt(section, "a", 0), 6);
    EXPECT_EQ(registryOpen("", "S"), nullptr);
    EXPECT_EQ(registryGetInt(nullptr, "a", 3), 3);
}

constexpr int kWrites = 300;

TEST(Peer, DISABLED_writes_its_keys)
{
    for (int i = 0; i < kWrites; ++i)
        EXPECT_EQ(etlSetRegistryInt("/config/shared.ini", "Peer", ("p" + std::to_string(i)).c_str(), i), 1);
}

TEST(Ini, Two_processes_write_one_file_and_lose_nothing)
{
    Peer peer("writes_its_keys");
    for (int i = 0; i < kWrites; ++i)
        EXPECT_EQ(etlSetRegistryInt("/config/shared.ini", "Own", ("o" + std::to_string(i)).c_str(), i), 1);
    EXPECT_TRUE(peer.Succeeded());
    for (int i = 0; i < kWrites; ++i) {
        EXPECT_EQ(etlGetRegistryInt("/config/shared.ini", "Peer", ("p" + std::to_string(i)).c_str(), -1), i);
        EXPECT_EQ(etlGetRegistryInt("/config/shared.ini", "Own", ("o" + std::to_string(i)).c_str(), -1), i);
    }
}

TEST(Peer, DISABLED_writes_until_killed)
{
    for (int i = 0;; ++i)
        etlSetRegistryInt("/config/killed.ini", "S", "count", i);
}

TEST(Ini, A_writer_killed_at_any_moment_leaves_a_whole_file_and_no_lock)
{
    const std::string filler(20000, 'f');
    etlSetRegistryString("/config/killed.ini", "S", "filler", filler.c_str());
    for (int i = 0; i < 15; ++i) {
        Peer peer("writes_until_killed");
        const int before = etlGetRegistryInt("/config/killed.ini", "S", "count", -1);
        ASSERT_TRUE(Eventually([=] { return etlGetRegistryInt("/config/killed.ini", "S", "count", -1) != before; }));
        usleep(137 * i);
        peer.Kill();
        EXPECT_STREQ(etlGetRegistryString("/config/killed.ini", "S", "filler", ""), filler.c_str());
        EXPECT_EQ(etlSetRegistryInt("/config/killed.ini", "S", "count", -2 - i), 1);
    }
}

TEST(Ini, A_full_disk_fails_the_write_and_keeps_the_file)
{
    mkdir("/tmp/small", 0755);
    ASSERT_EQ(mount("none", "/tmp/small", "tmpfs", 0, "size=16k"), 0);
    EXPECT_EQ(etlSetRegistryString("/tmp/small/a.ini", "S", "k", "kept"), 1);
    const std::string large(20000, 'l');
    EXPECT_EQ(etlSetRegistryString("/tmp/small/a.ini", "S", "k", large.c_str()), 0);
    EXPECT_EQ(ReadText("/tmp/small/a.ini"), "[S]\nk=kept\n");
    _HREGISTRY_* section = registryOpen("/tmp/small/a.ini", "S");
    registrySetString(section, "k", large.c_str());
    EXPECT_EQ(registryFlush(section), 0);
    EXPECT_STREQ(registryGetString(section, "k", ""), large.c_str());      // still there for the next flush
    registrySetString(section, "k", "fits");
    EXPECT_EQ(registryFlush(section), 1);
    umount("/tmp/small");
}

TEST(Ini, A_file_that_cannot_be_read_is_not_replaced)
{
    ASSERT_EQ(symlink("/proc/self/mem", "/config/broken.ini"), 0);          // opens, but reading it fails
    EXPECT_EQ(etlSetRegistryInt("/config/broken.ini", "S", "k", 1), 0);
    EXPECT_TRUE(std::filesystem::is_symlink("/config/broken.ini"));
}

// Records at each fsync what a power cut would leave: the file, and the new text that has been synced.
static std::string g_atSync;
extern "C" int fsync(int fd)
{
    g_atSync += ReadText("/config/synced.ini") + ReadText("/proc/self/fd/" + std::to_string(fd));
    return 0;
}

TEST(Ini, A_write_syncs_the_new_file_before_replacing_the_old_one_and_the_folder_after)
{
    WriteText("/config/synced.ini", "[S]\nk=1\n");
    g_atSync.clear();
    EXPECT_EQ(etlSetRegistryInt("/config/synced.ini", "S", "k", 2), 1);
    EXPECT_EQ(g_atSync, "[S]\nk=1\n[S]\nk=2\n" "[S]\nk=2\n");
}

struct Watcher : chMsgProcesser {
    int OnChange(msgObject&) { return ++changes; }
    int changes = 0;
};

TEST(Ini, A_monitor_reports_each_change_of_its_section)
{
    chThreadLocal thread("monitor");
    uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&thread);
    Watcher watcher;
    ETL_RegistryHelper::chRegistryMonitor monitor;
    EXPECT_TRUE(monitor.MonitorSection("/config/watched.ini", "S", &watcher, &Watcher::OnChange));
    const auto changes = [&] {
        while (thread.ProcessOne(200)) {
        }
        return std::exchange(watcher.changes, 0);
    };
    etlSetRegistryInt("/config/watched.ini", "Other", "k", 1);
    EXPECT_EQ(changes(), 0);
    etlSetRegistryInt("/config/watched.ini", "S", "k", 1);
    EXPECT_EQ(changes(), 1);
    WriteText("/config/watched.ini", "[S]\nk=2\n");           // by a program without this library
    EXPECT_EQ(changes(), 1);
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&thread);
}

TEST(IniFile, Lists_sections_and_keys)
{
    WriteText("/config/list.ini", "[A]\nk=1\n# no\n[B]\nl=2\n");
    ETL_FileHelper::iniFile file("/config/list.ini"), missing("/config/none.ini");
    EXPECT_FALSE(missing.LoadFromFile());
    ASSERT_TRUE(file.LoadFromFile());
    std::string seen;
    for (const auto& object : file)
        seen += (object.type() == ETL_FileHelper::INI_SECTION ? "[" : " ") + std::string(object.key());
    EXPECT_EQ(seen, "[A k[B l");
}
