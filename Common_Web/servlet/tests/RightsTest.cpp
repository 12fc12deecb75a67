#include <gmock/gmock.h>
#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include "Browser.h"
#include "Files.h"
#include "KeyStore.h"
#include "PageUser.h"
#include "StoredList.h"
#include "configParser.h"

using testing::AllOf, testing::HasSubstr, testing::Not;

// Sets the level of an item until the end of the test.
class Level {
public:
    explicit Level(const char* item, const char* level = "2")
        : m_item(item), m_before(configParser_GetConfigString(item))
    {
        configParser_SetConfigString(item, level);
    }
    ~Level() { configParser_SetConfigString(m_item, m_before); }

private:
    const char* const m_item;
    const std::string m_before;
};

TEST(Rights, By_default_users_can_neither_export_passwords_nor_install_files)
{
    Phone phone;
    Browser user("user", "user");
    EXPECT_EQ(user.Get("p=settings-config&q=export").status, 403);
    for (const char* upload : {"p=settings-config&q=import", "p=network-adv&q=upload", "p=settings-upgrade&q=upgrade"})
        EXPECT_EQ(user.Upload(upload, "file", "a.tar", "").status, 403) << upload;
    EXPECT_EQ(user.Post("p=settings-config&q=startcapture", "").status, 403);  // could capture the admin's login
    EXPECT_EQ(user.Post("p=settings-upgrade&q=reset", "").status, 403);
    configParser_SetConfigString("AURILimitIP", "any");
    EXPECT_EQ(user.Get("Server=http://forged/").status, 403);   // fetches all settings from that server
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(Rights, By_default_users_cannot_change_security_settings)
{
    Phone phone;
    Browser user("user", "user"), admin;
    const struct { const char *page, *field, *value; int account = -1; } cases[] = {
        {"features-remotecontrl", "PushXMLServerIP", "10.0.0.9"},               // may send settings and place calls
        {"features-remotecontrl", "EnableSIPNotifyPushXML", "1"},
        {"features-remotecontrl", "AURILimitIP", "any"},                        // may see the screen
        {"settings-autop", "AutoProvisionEnablePNP", "1"},                      // accepts settings from any server
        {"settings-autop", "DhcpOptionValue", "200"},
        {"settings-autop", "ForbidZeroSwitch", "0"},                            // lets the wizard ask for the server
        {"network", "NetworkWanStaticPriDns", "10.0.0.9"},                      // redirects to other servers
        {"network-adv", "VlanWanSwitch", "1"},
        {"trusted-cert", "HTTPSTrustCertificates", "0"},
        {"network-adv", "NetworksnmpTrustedAddress", "10.0.0.9"},               // may change settings
        {"network-adv", "NetworkLanSpanToPCPort", "1"},                         // copies each call to the PC port
        {"features-general", "AccountAutoAnswerSwitch", "1", 6},
        {"account-basic", "AccountAutoAnswerSwitch", "1", 0},
        {"features-intercom", "IntercomAllowance", "0"},                        // the phone answers these by itself
        {"features-intercom", "IntercomMuteSwitch", "1"},
        {"features-general", "ForwardInternationalEnable", "0"},                // these prevent expensive calls
        {"settings-areacode", "AreaCode", "0900"},
        {"features-phonelock", "EmergencyNumberList", "0900666"},               // called though it is blocked
        {"account-register", "AccountOutboundProxy", "10.0.0.9", 0},
        {"account-register", "AccountStunServerHost", "10.0.0.9", 0},          // decides where voice is sent
    };
    for (const auto& [page, field, value, account] : cases) {
        const std::string setting = account < 0 ? field : configParser_GetAccountConfigName(field, account);
        const std::string before = configParser_GetConfigString(setting);
        const std::string write = std::string("p=") + page + "&q=write",
                          form = std::string("acc=0&now=false&") + field + "=" + value;
        user.Post(write, form);
        EXPECT_EQ(configParser_GetConfigString(setting), before) << setting;
        admin.Post(write, form);
        EXPECT_EQ(configParser_GetConfigString(setting), value) << setting;
        configParser_SetConfigString(setting, before);
    }
    for (const auto& [browser, button] : {std::pair(&user, "q=add\" disabled>"), {&admin, "q=add\">"}})
        EXPECT_THAT(browser->Get("p=settings-dialplan&q=load").body, HasSubstr(button))
            << "must match the right to save";
}

TEST(Rights, Users_can_neither_read_passwords_in_URLs_nor_redirect_them)
{
    Phone phone;
    Browser user("user", "user"), admin;
    const auto keyAfter = [](Browser& browser, const char* value) {
        browser.Post("p=dsskey&q=write&model=1", std::string("selType_2=27&memLabel_2=Menu&memValue_2=") + value);
        CKeyStore keys(KEYS_OF_LINES);
        keys.Load();
        return keys.GetKey(1).value + keys.GetKey(1).label;
    };
    EXPECT_THAT(keyAfter(user, "http://forged/"), Not(HasSubstr("forged")));
    EXPECT_EQ(keyAfter(admin, "http://intra/"), "http://intra/Menu");
    EXPECT_EQ(keyAfter(user, "http://forged/"), "http://intra/Menu");
    keyAfter(admin, "http://bob:secret@intra/");
    EXPECT_THAT(user.Get("p=dsskey&q=load&model=1").body, HasSubstr("\"http://bob:********@intra/\""));
    EXPECT_EQ(keyAfter(user, "http://bob:********@intra/"), "http://bob:secret@intra/Menu");
    EXPECT_EQ(keyAfter(admin, "http://bob:********@forged/"), "http://bob:secret@intra/Menu");

    const std::string urls = "p=features-actionurl&q=write";
    admin.Post(urls, "AUOffHook=http://bob:secret@intra/");
    EXPECT_THAT(user.Get("p=features-actionurl&q=load").body, HasSubstr("\"http://bob:********@intra/\""));
    user.Post(urls, "AUOffHook=http://bob:********@intra/");
    user.Post(urls, "AUOffHook=http://bob:********@forged/");
    EXPECT_EQ(configParser_GetConfigString("AUOffHook"), "http://bob:secret@intra/");

    const std::string write = "p=contacts-remote&q=write";
    admin.Post(write, "RemotePhoneBook0URL=http://bob:secret@intra/");
    EXPECT_THAT(user.Get("p=contacts-remote&q=load").body, HasSubstr("\"http://bob:********@intra/\""));
    EXPECT_THAT(user.Post(write, "RemotePhoneBook0URL=http://bob:********@forged/").body, HasSubstr("password again"));
    // Without JavaScript, a browser does not list the unchanged fields.
    admin.Post(write, "RemotePhoneBook0URL=http://bob:********@intra/&RemotePhoneBook1Name=New");
    EXPECT_THAT(ReadText(kRemoteBookList.path), AllOf(HasSubstr("http://bob:secret@intra/"), HasSubstr("New")));
}

TEST(Rights, Downloads_and_remote_actions_need_the_same_permission_as_their_page)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    const Level levels[] = {Level("LocalImportExportContacts"), Level("PhoneServerURL"), Level("features-forward"),
                            Level("PhoneCallControl")};
    Browser user("user", "user"), admin;
    for (const char* query : {"p=contacts-preview&q=exportcvs", "Server=http://forged/&UserName=x",
                              "forward&Forward_always_enable=1&Forward_always_target=0900", "phonecfg=get&account=0",
                              "key=DNDOn", "key=OK", "number=0900"}) {
        EXPECT_EQ(user.Get(query).status, 403) << query;
        EXPECT_EQ(admin.Get(query).status, 200) << query;
    }
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(Rights, A_locked_part_of_a_page_cannot_be_read_or_written_by_any_request)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    Browser user("user", "user"), admin;
    for (const auto& [item, query] : {std::pair("FeaturesBusyForward", "phonecfg=get"),
                                      {"DSSKeyLineKey", "p=dsskey&q=typeChanged&model=1&dktype=13&keyindex=1"}}) {
        EXPECT_EQ(user.Get(query).status, 200) << query;
        const Level level(item);
        EXPECT_EQ(user.Get(query).status, 403) << query;
    }
    const struct { const char *item, *page, *form; } forms[] = {
        {"FeaturesAlwaysForward", "features-forward", "ForwardMode=0&AlwaysForwardTarget=0900"},
        {"RegisterBackupOutboundProxyServer", "account-register", "acc=0&server2=0900"},
        {"BasicIpv4config", "network", "NetworkPppoeUser=0900"}};
    for (const auto& [item, page, form] : forms) {
        const std::string address = std::string("p=") + page + "&q=";
        {
            const Level level(item);
            user.Post(address + "write", form);
        }
        EXPECT_THAT(admin.Get(address + "load").body, Not(HasSubstr("0900"))) << item;
        const Level open(item, "");
        user.Post(address + "write", form);
        EXPECT_THAT(admin.Get(address + "load").body, HasSubstr("0900")) << item;
    }
    configParser_SetConfigString("AURILimitIP", "");
}

// For each item, the items that enclose it in every template
static std::map<std::string, std::set<std::string>> GroupsOfTemplates()
{
    struct Element { std::string tag, item; int depth; };
    static const std::regex kTag("<(/?)([a-z]+)(?:[^>]*data-item=\"([^\"]+)\")?");
    std::map<std::string, std::set<std::string>> groups;
    for (const auto& file : std::filesystem::directory_iterator("/phone/www/WEB-INFO/template")) {
        const std::string text = ReadText(file.path());
        std::vector<Element> open;
        for (std::sregex_iterator tag(text.begin(), text.end(), kTag), end; tag != end; ++tag) {
            for (Element& element : open)
                if (element.tag == (*tag)[2])
                    element.depth += (*tag)[1].length() ? -1 : 1;
            while (!open.empty() && open.back().depth == 0)
                open.pop_back();
            const std::string item = (*tag)[3];
            if (item.empty())
                continue;
            std::set<std::string> around, both;
            for (const Element& element : open)
                around.insert(element.item);
            const auto [known, isNew] = groups.emplace(item, around);
            std::set_intersection(around.begin(), around.end(), known->second.begin(), known->second.end(),
                                  std::inserter(both, both.end()));
            known->second = both;
            open.push_back({(*tag)[2], item, 1});
        }
    }
    return groups;
}

TEST(Rights, An_item_in_a_group_needs_the_right_to_the_group_too)
{
    for (const auto& [item, groups] : GroupsOfTemplates())
        for (const std::string& group : groups) {
            const Level level(group.c_str());
            EXPECT_FALSE(PageUser("user").MayChange(item.c_str())) << item << " is missing below " << group;
        }
}

TEST(Rights, Values_of_locked_items_are_not_sent_to_the_browser)
{
    Phone phone;
    configParser_SetConfigString("ListenAddress1Label", "Warehouse");
    const Level level("MulticastIPConfig");
    EXPECT_THAT(Browser().Get("p=contacts-multicastIP&q=load").body, HasSubstr("Warehouse"));
    EXPECT_THAT(Browser("user", "user").Get("p=contacts-multicastIP&q=load").body, Not(HasSubstr("Warehouse")));
}
