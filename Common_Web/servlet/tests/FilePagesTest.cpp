/*
 * Runs the web pages that take in or hand out files, and checks both their answers and what ends
 * up under /config and /data. A test creates a Phone, sends requests through a Browser and then
 * looks at the files or at a page loaded afterwards. ImportWith and Ring build the archives and
 * sounds that several tests upload. Settings and stored files are shared state, so what a test
 * uploads depends on what the phone holds at that moment. The tests for the upgrade page also
 * replace the global g_etlSleep to control waiting threads, and must put it back.
 */
#include <gmock/gmock.h>
#include <atomic>
#include <filesystem>
#include <utility>
#include "Browser.h"
#include "Files.h"
#include "Peer.h"
#include "PowerCut.h"
#include "Recorded.h"
#include "configParser.h"
#include "etlBase.h"

using testing::HasSubstr, testing::IsEmpty, testing::Not;

// One setting and one file are changed after the export, so the import has to bring back both. The
// truncated archive comes first, while the changed state is still there to be damaged.
TEST(ConfigurationPage, An_exported_configuration_can_be_imported_and_a_truncated_one_changes_nothing)
{
    Phone phone;
    Browser browser;
    configParser_SetConfigString("TextLogo", "Before");
    WriteText("/config/openvpn/vpn.cnf", "client\n");
    WriteText("/config/user/user.ini.new", "half");             // somebody is just writing it
    const std::string saved = browser.Get("p=settings-config&q=export").body;
    configParser_SetConfigString("TextLogo", "After");
    std::filesystem::remove("/config/openvpn/vpn.cnf");
    // Searching the raw bytes is enough, because the export is an uncompressed tar, which holds
    // the names of its members as plain text.
    EXPECT_THAT(saved, Not(HasSubstr("user.ini.new")));

    const std::string write = "p=settings-config&q=import";
    // The first half of the archive may contain intact members. They must not be applied either,
    // so TextLogo still has to be "After".
    EXPECT_THAT(browser.Upload(write, "ConfigFileName", "config.bin", saved.substr(0, saved.size() / 2)).body,
                HasSubstr("Import config error!"));
    EXPECT_EQ(configParser_GetConfigString("TextLogo"), "After");
    // The folders in the client's file name do not matter to the import: the complete archive is
    // accepted under this name too.
    EXPECT_THAT(browser.Upload(write, "ConfigFileName", "../../etc/config.bin", saved).body,
                HasSubstr("Configuration updating ..."));
    EXPECT_EQ(configParser_GetConfigString("TextLogo"), "Before");
    EXPECT_TRUE(std::filesystem::exists("/config/openvpn/vpn.cnf"));
}

TEST(ConfigurationPage, The_exported_configuration_omits_passwords_if_so_configured)
{
    Phone phone;
    configParser_SetConfigString("AccountPassword#1", "s3cret");
    for (const char* isClean : {"0", "1"}) {
        configParser_SetConfigString("ExportCFGClearPWD", isClean);
        const std::string saved = Browser().Get("p=settings-config&q=export").body;
        // The account file must be in both exports. Otherwise the password could be missing just
        // because its file is.
        EXPECT_THAT(saved, HasSubstr("sipAccount1.cfg"));
        // Compares two truth values: with "0" the password is found and both sides are false, with
        // "1" it is absent and both are true.
        EXPECT_EQ(saved.find("s3cret") == std::string::npos, isClean[0] == '1');
    }
    configParser_SetConfigString("ExportCFGClearPWD", "0");
    configParser_SetConfigString("AccountPassword#1", "");
}

// Exports the configuration, adds a file and returns the answer to importing it.
static std::string ImportWith(Browser& browser, const std::string& file, const std::string& content)
{
    // Members of the archive are below "factory/", which stands for /config: "openvpn/vpn.cnf" is
    // packed as factory/openvpn/vpn.cnf and would be stored as /config/openvpn/vpn.cnf.
    const std::filesystem::path place = "/tmp/more/factory/" + file;
    std::filesystem::create_directories(place.parent_path());
    WriteText(place, content);
    WriteText("/tmp/more.tar", browser.Get("p=settings-config&q=export").body);
    // "-r" appends to the archive, which tar can do only if it is not compressed. "-C" keeps
    // /tmp/more out of the member's name. If the export already has a file of this name, the added
    // one comes after it.
    EXPECT_EQ(system(("tar -C /tmp/more -rf /tmp/more.tar 'factory/" + file + "'").c_str()), 0);
    return browser.Upload("p=settings-config&q=import", "ConfigFileName", "c.bin", ReadText("/tmp/more.tar")).body;
}

TEST(ConfigurationPage, A_configuration_whose_VPN_file_starts_programs_is_refused)
{
    Phone phone;
    Browser browser;
    // "up" makes OpenVPN run a program. The answer is HTML, so the quotation marks around the
    // refused option arrive as &quot;.
    EXPECT_THAT(ImportWith(browser, "openvpn/vpn.cnf", "client\nup /bin/sh\n"),
                HasSubstr("does not take &quot;up&quot;"));
    EXPECT_THAT(ReadText("/config/openvpn/vpn.cnf"), Not(HasSubstr("/bin/sh")));
}

TEST(ConfigurationPage, An_import_ignores_files_that_an_export_never_contains)
{
    Phone phone;
    Browser browser;
    // In contrast to a forbidden VPN option, such a file does not make the import fail: the page
    // reports success, but the file must not appear under /config.
    for (const char* file : {"certs/ca/forged.pem", "system/autop_code.cfg", "other/file"}) {
        EXPECT_THAT(ImportWith(browser, file, "[x]"), HasSubstr("Configuration updating ...")) << file;
        EXPECT_FALSE(std::filesystem::exists(std::string("/config/") + file)) << file;
    }
}

TEST(ConfigurationPage, A_configuration_with_a_damaged_file_is_refused)
{
    // Each entry is damaged in its own way, such as a key before any section, a zero byte, XML
    // with another root element or XML that breaks off. The length 10 is needed to keep the zero
    // byte: "[account]" has 9 characters, and without a length the string would end there.
    const std::pair<const char*, std::string> files[] = {
        {"user/user.ini", "Language=English"},
        {"user/voip/sipAccount0.cfg", std::string("[account]\0", 10)},
        {"data/linekey.xml", "<html><body/></html>"},
        {"data/linekey.xml", "<dsskey><item"},
        {"data/htpasswd", "admin:vOrkNIV6"},
    };
    Phone phone;
    Browser browser;
    for (const auto& [file, content] : files)
        EXPECT_THAT(ImportWith(browser, file, content), HasSubstr("&quot;" + std::string(file) + "&quot; is damaged"));
}

// When it starts, the phone would treat an empty file as damaged and put it aside.
TEST(ConfigurationPage, An_import_accepts_an_empty_account_file)
{
    Phone phone;
    Browser browser;
    EXPECT_THAT(ImportWith(browser, "user/voip/sipAccount4.cfg", ""), HasSubstr("Configuration updating ..."));
    // The file was empty in the archive but has content on the phone, so the next start does not
    // find an empty one.
    EXPECT_GT(std::filesystem::file_size("/config/user/voip/sipAccount4.cfg"), 0u);
}

TEST(CodecPage, Codecs_with_an_invalid_slot_are_ignored)
{
    Phone phone;
    Browser browser;
    // The entries have the form codec:slot. 77 and -1 are no valid slots, while PCMA and PCMU have
    // valid ones and must survive their bad neighbours.
    browser.Post("p=account-codec&q=write", "var_accountID=0&enabled=PCMA:1,X:77,Y:-1,PCMU:0&disabled=");
    const std::string page = browser.Get("p=account-codec&q=load&acc=0").body;
    // If PCMA were missing, find would return npos, the greatest possible value, and the
    // comparison would fail.
    EXPECT_LT(page.find(">PCMA"), page.find(">PCMU"));
    EXPECT_EQ(page.find(":77"), std::string::npos);
}

// 16 bits, one channel
static std::string Ring(int rate)
{
    // The "fmt " chunk of a WAV file, little-endian: length 16, format 1 (PCM), 1 channel, the
    // rate, 4 bytes left at zero, 2 bytes per sample and 16 bits. 8000 is 0x1F40 and becomes 0x40,
    // 0x1F. Two bytes are filled for the rate, so it must be below 65536.
    const char numbers[] = {16, 0, 0, 0, 1, 0, 1, 0, char(rate), char(rate >> 8), 0, 0, 0, 0, 0, 0, 2, 0, 16, 0};
    // The explicit size is necessary because the array contains zeros, at which a plain C string
    // would end. No sound data follows the header.
    return "RIFF....WAVEfmt " + std::string(numbers, sizeof numbers);
}

TEST(UploadPages, Uploaded_files_survive_a_power_cut)
{
    Phone phone;
    Browser browser;
    const std::string certificate = ReadText("/config/certs/phonedev/WebServer.pem") + "\n";
    ASSERT_EQ(system("mkdir -p /tmp/vpn && cd /tmp/vpn && echo client >vpn.cnf && tar -cf ../vpn.tar vpn.cnf"), 0);
    // One row for each page that stores a file, with the form field that the page expects. The
    // last row exports the configuration while the table is being built.
    const struct { const char *query, *field, *name; std::string file; } kUploads[] = {
        {"p=network-adv&q=uploadCaFile&type=client", "pemFile", "phone.pem", certificate},
        {"p=network-adv&q=upload", "pemFile", "vpn.tar", ReadText("/tmp/vpn.tar")},
        {"p=trusted-cert&q=upload", "certificatefile", "authority.pem", certificate},
        {"p=server-cert&q=upload", "certificatefile", "server.pem", certificate},
        {"p=settings-preference&q=upload", "nameUploadRing", "bell.wav", Ring(8000)},
        {"p=settings-config&q=importFactory", "FactoryConfig", "config.bin",
         browser.Get("p=settings-config&q=export").body},
    };
    // Created after the table, so that the export and the reading of files above are already over.
    const PowerCut cut;
    for (const auto& upload : kUploads) {
        browser.Upload(upload.query, upload.field, upload.name, upload.file);
        // Checked after each upload, so that a failure names the page that caused it.
        EXPECT_THAT(cut.LostFiles(), IsEmpty()) << upload.query;
    }
    // A refused upload would lose no file either. These checks show that the uploads were really
    // stored.
    for (const char* file : {"dot1x/client.pem", "openvpn/vpn.cnf", "certs/server/WebServer.pem"})
        EXPECT_TRUE(Exists(std::string("/config/") + file)) << file;
    EXPECT_TRUE(Exists("/data/userdata/sound/bell.wav") && Exists("/data/customfactory/user/user.ini"));
}

TEST(UploadPages, A_ringtone_that_the_phone_cannot_play_is_refused)
{
    Phone phone;
    Browser browser;
    EXPECT_THAT(browser.Upload("p=settings-preference&q=upload", "nameUploadRing", "song", Ring(44100)).body,
                HasSubstr("8 or 16 kHz"));
    // The name has no extension, but the page lists the stored file as "song.wav".
    browser.Upload("p=settings-preference&q=upload", "nameUploadRing", "song", Ring(16000));
    EXPECT_THAT(browser.Get("p=settings-preference&q=load").body, HasSubstr("Config:song.wav"));
}

TEST(UploadPages, An_upload_with_too_many_files_is_refused)
{
    Phone phone;
    std::string form;
    // The form is put together by hand because Upload sends one file at a time. All 20 parts have
    // the same name, so storing any of them would create many.wav.
    for (int i = 0; i < 20; ++i)
        form += "--b\r\nContent-Disposition: form-data; name=\"nameUploadRing\"; filename=\"many.wav\"\r\n\r\n" +
                Ring(8000) + "\r\n";
    Browser().Post("p=settings-preference&q=upload", form + "--b--\r\n", "multipart/form-data; boundary=b");
    EXPECT_FALSE(Exists("/data/userdata/sound/many.wav"));
}

TEST(UploadPages, An_upload_deletes_the_leftovers_of_an_interrupted_one)
{
    Phone phone;
    Browser browser;
    // Both names have six characters after "ringtone_": "aB3xyZ" and "ab.wav". The prefix and the
    // length are therefore not enough to recognise a leftover, and a user's own file must stay.
    const std::string rings = "/data/userdata/sound/ringtone_", left = rings + "aB3xyZ", own = rings + "ab.wav";
    for (const std::string& file : {left, own})
        WriteText(file, Ring(8000));
    browser.Upload("p=settings-preference&q=upload", "nameUploadRing", "song.wav", Ring(8000));
    EXPECT_FALSE(std::filesystem::exists(left));
    EXPECT_TRUE(std::filesystem::exists(own));
}

TEST(UploadPages, An_invalid_file_does_not_replace_the_802_1X_certificate)
{
    Phone phone;
    Browser browser;
    const std::string certificate = ReadText("/config/certs/phonedev/WebServer.pem");
    // The order matters: the valid certificate is stored first, so that the junk has something to
    // replace. The first pair also sets the element type, which turns "junk" into a std::string.
    for (const auto& [file, answer] :
         {std::pair(certificate, "The file is on the phone."), {"junk", "The phone cannot use this file."}})
        EXPECT_THAT(browser.Upload("p=network-adv&q=uploadCaFile&type=client", "pemFile", "a.pem", file).body,
                    HasSubstr(answer));
    EXPECT_EQ(ReadText("/config/dot1x/client.pem"), certificate);
}

TEST(UploadPages, An_uploaded_ringtone_may_have_the_name_of_a_built_in_one)
{
    Phone phone;
    Browser browser;
    // The prefix tells the two files apart: "Resource:" is the built-in ringtone, "Config:" the
    // uploaded one. The selection must stay on the former although both are called Ring1.wav.
    configParser_SetConfigString("Ringtype", "Resource:Ring1.wav");
    browser.Upload("p=settings-preference&q=upload", "nameUploadRing", "Ring1.wav", Ring(8000));
    const std::string page = browser.Get("p=settings-preference&q=load").body;
    EXPECT_THAT(page, HasSubstr("value=\"Resource:Ring1.wav\" selected"));
    EXPECT_THAT(page, Not(HasSubstr("value=\"Config:Ring1.wav\" selected")));
}

TEST(UploadPages, A_distinctive_ringtone_stays_when_others_are_uploaded_or_deleted)
{
    Phone phone;
    Browser browser;
    const auto upload = [&](const char* name) {
        browser.Upload("p=settings-preference&q=upload", "nameUploadRing", name, Ring(8000));
    };
    upload("vip.wav");
    // Assigns the uploaded file to the text "vip". From here on, only another file is added and
    // deleted, and the assignment is checked after each of the two steps.
    browser.Post("p=settings-ring&q=write", "Text=vip&Ringer=Config:vip.wav");
    upload("another.wav");
    EXPECT_THAT(browser.Get("p=settings-ring&q=load").body, HasSubstr("value=\"Config:vip.wav\" selected"));
    browser.Post("p=settings-preference&q=deleteRing", "Ringtype=Config:another.wav");
    EXPECT_THAT(browser.Get("p=settings-ring&q=load").body, HasSubstr("value=\"Config:vip.wav\" selected"));
}

TEST(UploadPages, An_archive_without_a_VPN_file_does_not_replace_the_old_one)
{
    Phone phone;
    Browser browser;
    const auto upload = [&](const char* file) {
        // tar creates the archive anew with just the given file, so the second one has vpn.cnf
        // only in the folder "office" and not at the top, where the page looks for it.
        EXPECT_EQ(system(("mkdir -p /tmp/vpn/office && cd /tmp/vpn && echo client >" + std::string(file) +
                          " && tar -cf ../vpn.tar " + file).c_str()), 0);
        return browser.Upload("p=network-adv&q=upload", "pemFile", "vpn.tar", ReadText("/tmp/vpn.tar")).body;
    };
    EXPECT_THAT(upload("vpn.cnf"), HasSubstr("The file is on the phone."));
    EXPECT_THAT(upload("office/vpn.cnf"), HasSubstr("has no file “vpn.cnf”"));
    EXPECT_EQ(ReadText("/config/openvpn/vpn.cnf"), "cd /config/openvpn\nclient\n");        // "cd": its keys are there
}

TEST(UploadPages, The_name_of_an_uploaded_ringtone_cannot_change_its_folder_or_run_commands)
{
    Phone phone;
    Browser browser;
    // A file left by an earlier run would make the last check fail.
    std::filesystem::remove("/tmp/escaped.wav");
    // A shell reads this as "/". With a real "/", the page would keep only the part of the name after it.
    const std::string slash = "${PWD%%[a-z]*}";
    // The expansion removes everything from the first lower-case letter of the current folder on:
    // "/tmp" becomes "/". A shell would thus run "touch /tmp/escaped.wav", although the name
    // itself contains no slash.
    const std::string touch = "touch " + slash + "tmp" + slash + "escaped.wav";
    for (const std::string& name : {std::string("bell.wav"), std::string("../../../tmp/escaped.wav"),
                                    "$(" + touch + ").wav", "a;" + touch + ";.wav"})
        browser.Upload("p=settings-preference&q=upload", "nameUploadRing", name, Ring(8000));
    // Shows that the harmless name was accepted, so the missing file below does not come from
    // uploads that fail altogether.
    EXPECT_THAT(browser.Get("p=settings-preference&q=load").body, HasSubstr("bell.wav"));
    EXPECT_FALSE(std::filesystem::exists("/tmp/escaped.wav"));
}

// Replaces etlSleep. The nth wait of 10 minutes, which is for an upload, ends when g_over is n. All others end at once.
static std::atomic<int> g_begun{0}, g_over{0}, g_endedThreads{0};
// Runs on the threads that prepare an upgrade, while the test controls them through the atomic
// counters. These are not set back, so another test using this function would have to continue
// from their last values.
static void WaitForTest(int ms)
{
    if (ms < 600000)
        return;
    // Constructed when a thread first gets here and destroyed when that thread ends. The
    // destructor thus tells the test that the thread has nothing left to do.
    thread_local struct Thread {
        ~Thread() { ++g_endedThreads; }
    } thread;
    const int number = ++g_begun;
    // ">=" also releases a wait with a lower number: if g_over is 2, waits 1 and 2 both end.
    Eventually([&] { return g_over >= number; });
}

TEST(UpgradePage, Preparing_an_upgrade_again_allows_another_10_minutes_for_the_upload)
{
    Phone phone;
    Browser browser;
    const auto sleep = std::exchange(g_etlSleep, WaitForTest);
    for (int count : {1, 2}) {
        browser.Post("p=settings-upgrade&q=beforeupgrade", "");
        // The first thread must have its number before the second preparation starts, or the two
        // could swap their numbers.
        ASSERT_TRUE(Eventually([&] { return g_begun == count; }));
    }
    Recorded();
    for (int count : {1, 2}) {
        g_over = count;
        // Waiting for the end of the thread is what makes the next check meaningful: a thread that
        // still runs could reboot later. The first wait to end must not reboot, as the second
        // preparation has extended the time. The second one reboots once.
        ASSERT_TRUE(Eventually([&] { return g_endedThreads == count; }));
        EXPECT_EQ(Recorded("shell reboot").size(), count == 1 ? 0u : 1u);
    }
    // Put back only now, when both threads have left WaitForTest.
    g_etlSleep = sleep;
}

TEST(UpgradePage, A_call_that_begins_during_the_preparation_ends_it_and_registers_the_lines_again)
{
    Phone phone;
    Browser browser;
    const std::string isOn = configParser_GetAccountConfigName("AccountEnable", 0);
    configParser_SetConfigString(isOn, "1");
    // Static, so that the handler can use it without a capture, and atomic because the handler
    // runs on the work thread.
    static std::atomic<int> registrations{0};
    // Takes the place of the SIP client for the first account and counts the requests to register.
    // The comparison adds 1 for such a message and 0 for others.
    chThreadLocal* const line = msgLaunchCallbackWorkThread("app_sipClient0", [](msgObject& msg) {
        registrations += msg.id == SIP_REQ_REGISTER;
        return 1;
    });
    // The call begins in the middle of the preparation: as soon as the page waits, the phone's
    // answer about its work status changes.
    const auto sleep = std::exchange(g_etlSleep, [](int) { Phone::Answer(PHONE_MSG_GET_WORK_STATUS, 0); });
    EXPECT_THAT(browser.Post("p=settings-upgrade&q=beforeupgrade", "").body, HasSubstr("Talking, Please wait"));
    g_etlSleep = sleep;
    EXPECT_TRUE(Eventually([] { return registrations == 1; }));
    // The handler must not go on receiving messages for this name after the test.
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(line);
    configParser_SetConfigString(isOn, "0");
}
