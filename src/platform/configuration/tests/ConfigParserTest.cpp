#include <gtest/gtest.h>
#include <fstream>
#include <string>
#include "UrlPassword.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlIni.h"

TEST(Settings, A_setting_has_its_stored_value_or_else_its_default)
{
    EXPECT_EQ(configParser_GetConfigInt("HttpServerPort"), 80);
    EXPECT_EQ(configParser_SetConfigInt("HttpServerPort", 80), 0);         // stored, but the value is the same
    EXPECT_EQ(etlGetRegistryInt("/config/user/user.ini", "Settings", "HttpPort", -1), 80);
    EXPECT_EQ(configParser_SetConfigInt("HttpServerPort", 8080), 1);
    EXPECT_EQ(configParser_GetConfigString("NetworkhttpPort"), "8080");    // two names, one value
    configParser_SetConfigString("HttpServerPort", "");
    EXPECT_EQ(configParser_GetConfigInt("HttpServerPort"), 80);
    EXPECT_EQ(configParser_SetConfigString("CurrentRing", ""), 1);         // for texts "" is a value, too
    EXPECT_EQ(configParser_GetConfigString("Ringtype"), "");
}

TEST(Settings, A_value_out_of_range_is_refused_but_an_already_stored_one_is_kept)
{
    etlSetRegistryString("/config/user/user.ini", "Settings", "HotlineDelay", "45");
    for (const char* value : {"11", "-1", "4s", "99999999999"}) {
        EXPECT_FALSE(configParser_Allows("HotlineDelay", value)) << value;
        EXPECT_EQ(configParser_SetConfigString("HotlineDelay", value), 0) << value;
        EXPECT_EQ(configParser_GetConfigInt("HotlineDelay"), 45) << value;
    }
    EXPECT_EQ(configParser_SetConfigInt("HotlineDelay", 10), 1);
    EXPECT_TRUE(configParser_Allows("HotlineNumber", "4s"));
    EXPECT_EQ(configParser_GetRange("AccountDTMFPayload")->last, 127);
    EXPECT_FALSE(configParser_GetRange("HotlineNumber"));
}

TEST(Settings, Each_account_has_its_own_settings)
{
    configParser_Init();
    const auto name = [](int account) { return configParser_GetAccountConfigName("AccountUserName", account); };
    EXPECT_EQ(configParser_SetConfigString(name(2), "a;b=\"c\" #d"), 1);
    EXPECT_EQ(configParser_GetConfigString(name(2)), "a;b=\"c\" #d");
    EXPECT_EQ(configParser_GetConfigString(name(3)), "");
    EXPECT_EQ(configParser_GetConfigString(name(6)), "IPCall");
    EXPECT_EQ(configParser_SetConfigString(name(-2), "x"), 0);
    EXPECT_EQ(configParser_GetConfigString(name(-1)), "");
    EXPECT_TRUE(pathFileExist("/config/user/voip/sipAccount6.cfg"));
}

TEST(Settings, Unknown_and_read_only_settings_cannot_be_set)
{
    EXPECT_EQ(configParser_SetConfigInt("NoSuchKey", 1), 0);
    EXPECT_EQ(configParser_GetConfigInt("NoSuchKey"), 0);
    EXPECT_EQ(configParser_SetConfigString("PhoneFirmware", "9"), 0);
}

TEST(Settings, Passwords_in_URLs_are_masked_even_if_they_contain_quotes_or_blanks)
{
    const struct { const char *text, *clean; } kTexts[] = {
        {"http://bob:it's@pbx/", "http://bob:*@pbx/"},
        {"http://bob:my \"pass\"@pbx/", "http://bob:*@pbx/"},
        {"URL=http://bob:a\"b@pbx/\nMail=bob@pbx", "URL=http://bob:*@pbx/\nMail=bob@pbx"},
        {"<item url=\"http://bob:'1'@pbx/\"/>", "<item url=\"http://bob:*@pbx/\"/>"},
        {"<item url='http://pbx:80' user='bob@pbx'/>", "<item url='http://pbx:80' user='bob@pbx'/>"},
    };
    for (const auto& [text, clean] : kTexts)
        EXPECT_EQ(WithUrlPasswords(text, "*"), clean);
}

TEST(Settings, Cleaning_a_copy_of_the_settings_removes_only_the_secrets)
{
    configParser_SetConfigString("AccountPassword#1", "secret");
    configParser_SetConfigString("AccountUserName#1", "ann");
    pathCreateDirectory("/tmp/copy/user/voip");
    pathCreateDirectory("/tmp/copy/data");
    EtlText file;
    etlDumpTextFileA("/config/user/voip/sipAccount1.cfg", file);
    etlWriteBinFile("/tmp/copy/user/voip/sipAccount1.cfg", file, file.GetLength());
    std::ofstream("/tmp/copy/data/broadsoft_calllog_list.xml") 
        << "<r><item user=\"ann\" password=\"secret\" x=\"password\"/><item password = 'two'/></r>";
    std::ofstream("/tmp/copy/data/ipcameradata.xml") << "<r><item phone_number=\"21\" access_pin=\"4711\"/></r>";

    std::ofstream("/tmp/copy/data/doorphone_list.xml") << "<doorphone><item number='890' open_code='9'/></doorphone>";
    std::ofstream("/tmp/copy/data/linekey.xml")
        << "<dsskey><item type=\"13\"><itemdata value=\"300\" extension=\"1\"/></item>"
           "<item type=\"55\"><itemdata value=\"301\" extension=\"4711\"/></item></dsskey>";
    std::ofstream("/tmp/copy/user/phoneui.ini")
        << "[memory1]\nDKtype=13\nPickupValue=1\n[memory2]\nDKtype=55\nPickupValue=4711\n"
           "[memory3]\nDKtype=55\nPickupValue=\n[Book]\nURL=http://bob:secret@pbx:80/a:b@c\n";

    for (const char* leftover : {"/tmp/copy/data/linekey.xml.bad1", "/tmp/copy/user/phoneui.ini.new"})
        std::ofstream(leftover) << "4711";

    EXPECT_EQ(configParser_CleanPassword("/tmp/copy/", "/config/"), 1);
    EXPECT_FALSE(pathFileExist("/tmp/copy/data/linekey.xml.bad1") || pathFileExist("/tmp/copy/user/phoneui.ini.new"));
    EXPECT_STREQ(etlGetRegistryString("/tmp/copy/user/voip/sipAccount1.cfg", "account", "UserName", "?"), "ann");
    EXPECT_STREQ(etlGetRegistryString("/tmp/copy/user/voip/sipAccount1.cfg", "account", "Password", "?"), "");
    etlDumpTextFileA("/tmp/copy/data/broadsoft_calllog_list.xml", file);
    EXPECT_STREQ(file, "<r><item user=\"ann\" password=\"\" x=\"password\"/><item password = ''/></r>");
    etlDumpTextFileA("/tmp/copy/data/ipcameradata.xml", file);
    EXPECT_STREQ(file, "<r><item phone_number=\"21\" access_pin=\"\"/></r>");
    etlDumpTextFileA("/tmp/copy/data/doorphone_list.xml", file);
    EXPECT_STREQ(file, "<doorphone><item number='890' open_code=''/></doorphone>");
    etlDumpTextFileA("/tmp/copy/data/linekey.xml", file);
    EXPECT_STREQ(file, "<dsskey><item type=\"13\"><itemdata value=\"300\" extension=\"1\"/></item>"
                       "<item type=\"55\"><itemdata value=\"301\" extension=\"\"/></item></dsskey>");
    etlDumpTextFileA("/tmp/copy/user/phoneui.ini", file);
    EXPECT_STREQ(file, "[memory1]\nDKtype=13\nPickupValue=1\n[memory2]\nDKtype=55\nPickupValue=\n"
                       "[memory3]\nDKtype=55\nPickupValue=\n[Book]\nURL=http://bob:@pbx:80/a:b@c\n");
    EXPECT_EQ(configParser_GetConfigString("AccountPassword#1"), "secret");
    EXPECT_FALSE(pathFileExist("/tmp/copy/system/system.ini"));
}
