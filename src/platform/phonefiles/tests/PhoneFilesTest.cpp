/*
 * Runs the script that lays out the phone's files and checks what it keeps, restores, moves aside
 * or creates. The tests work on the real folders /phone, /config and /data, so they need a system
 * set up for this and change its settings. All but the first lay the files, alter some of them and
 * mostly lay them again, as a restart would.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <QImage>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include "Files.h"

namespace fs = std::filesystem;
using namespace std::string_literals;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

bool Succeeds(const std::string& command)
{
    return system(command.c_str()) == 0;
}

bool LayFiles()
{
    return Succeeds("/phone/scripts/lay-files.sh");
}

// The header that both readers of the media engine accept: mu-law, mono, 8000 Hz, the data at the file's end.
bool IsRing(const std::string& file)
{
    // The suffix s keeps the zero bytes, at the first of which a plain C string would end. The
    // text covers bytes 8 to 45; bytes 46 to 49 are not compared.
    const std::string start = "WAVEfmt \x12\0\0\0\x07\0\x01\0\x40\x1f\0\0\x40\x1f\0\0\x01\0\x08\0\0\0fact\x04\0\0\0"s;
    uint32_t size = 0;
    // The length is tested first, so that the reads below stay inside the file.
    if (file.size() < 58 || file.compare(8, start.size(), start) != 0 || file.compare(50, 4, "data") != 0)
        return false;
    memcpy(&size, &file[54], sizeof size);
    // The data must fill the rest of the file exactly: a file of 1058 bytes has to state 1000.
    return size == file.size() - 58;
}

bool CanBeRead(const fs::path& path)
{
    // Files of other types pass unread. The comparison is case-sensitive, so ".PNG" would be such
    // a type.
    const std::string type = path.extension();
    if (type == ".xml")
        return pugi::xml_document().load_file(path.c_str());
    if (type == ".png" || type == ".jpg")
        return !QImage(QString::fromStdString(path)).isNull();
    return type != ".wav" || IsRing(ReadText(path));
}
}

TEST(PhoneFiles, All_resource_and_factory_files_are_readable)
{
    for (const char* folder : {"/phone/resource/", "/phone/factory/"})
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            EXPECT_TRUE(entry.is_directory() || CanBeRead(entry.path())) << entry.path();
}

TEST(PhoneFiles, A_restart_keeps_the_users_changes_and_restores_missing_files)
{
    ASSERT_TRUE(LayFiles());
    const std::string certificate = ReadText("/config/certs/phonedev/WebServer.pem");
    std::ofstream("/config/data/linekey.xml") << "changed";
    // Opening the stream empties the file, and the temporary object closes it again before the
    // script runs.
    std::ofstream("/config/data/contact_list.xml");             // as a power cut may leave it
    std::ofstream("/config/user/vpm.cfg");                      // as older phones had it
    fs::remove("/config/data/htpasswd");

    ASSERT_TRUE(LayFiles());
    EXPECT_EQ(ReadText("/config/data/linekey.xml"), "changed");
    EXPECT_THAT(ReadText("/config/data/contact_list.xml"), HasSubstr("<root_contact"));
    EXPECT_TRUE(fs::exists("/config/data/contact_list.xml.bad"));               // so that the user is told
    EXPECT_FALSE(fs::exists("/config/user/vpm.cfg.bad"));
    EXPECT_THAT(ReadText("/config/data/htpasswd"), StartsWith("admin:"));
    EXPECT_EQ(ReadText("/config/certs/phonedev/WebServer.pem"), certificate);
}

TEST(PhoneFiles, Custom_factory_settings_apply_only_after_a_reset)
{
    ASSERT_TRUE(LayFiles());
    fs::create_directories("/data/customfactory/data");
    fs::create_directories("/data/customfactory/user");
    std::ofstream("/data/customfactory/data/call_data.xml") << "<calls of another phone/>";
    std::ofstream("/data/customfactory/user/user.ini") << "[own]";
    ASSERT_TRUE(LayFiles());
    EXPECT_FALSE(fs::exists("/config/data/call_data.xml"));

    // Without these two folders the phone looks as it does after a reset, and only then are the
    // custom files taken.
    fs::remove_all("/config/user");
    fs::remove_all("/config/data");
    ASSERT_TRUE(LayFiles());
    EXPECT_TRUE(fs::exists("/config/data/call_data.xml"));
    EXPECT_EQ(ReadText("/config/user/user.ini"), "[own]");
    EXPECT_TRUE(fs::exists("/config/data/linekey.xml"));        // the phone's own, since the custom files have none
    // Otherwise later tests would get the custom settings whenever they lay files into empty
    // folders.
    fs::remove_all("/data/customfactory");
}

TEST(PhoneFiles, A_settings_file_that_is_no_longer_text_is_moved_aside)
{
    ASSERT_TRUE(LayFiles());
    const std::string account = "/config/user/voip/sipAccount0.cfg", zeros(100, 0);
    std::ofstream(account) << zeros;
    // A sound file next to the damaged one has to keep its content.
    std::ofstream("/config/user/voip/sipAccount1.cfg") << "[account]\nLabel=Ann\n";
    ASSERT_TRUE(LayFiles());
    EXPECT_EQ(ReadText(account + ".bad"), zeros);
    EXPECT_THAT(ReadText("/config/user/voip/sipAccount1.cfg"), HasSubstr("Ann"));
}

TEST(PhoneFiles, The_phone_has_its_own_certificate_and_trusts_the_system_authorities)
{
    ASSERT_TRUE(LayFiles());
    struct stat key;
    ASSERT_EQ(stat("/config/certs/phonedev/WebServer.pem", &key), 0);
    // The file holds the private key, so only its owner may read or write it. The mask removes the
    // bits for the file type.
    EXPECT_EQ(key.st_mode & 0777, 0600u);
    EXPECT_TRUE(Succeeds("openssl pkey -in /config/certs/phonedev/WebServer.pem -noout"));

    // The shell started by system() expands this to the real file behind the first hashed link, so
    // the test names no particular authority.
    const std::string authority = "$(readlink -f /etc/ssl/certs/*.0 | head -n 1)";
    for (const char* folder : {"phoneca", "ca"})
        EXPECT_TRUE(Succeeds("openssl verify -CApath /config/certs/" + std::string(folder) + " " + authority));
}
