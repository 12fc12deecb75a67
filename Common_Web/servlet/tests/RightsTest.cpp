#include <gmock/gmock.h>
#include "Browser.h"
#include "configParser.h"

using testing::HasSubstr, testing::Not;

// Until the end of the test
class Level {
public:
    explicit Level(const char* item) : m_item(item) { configParser_SetConfigString(item, "2"); }
    ~Level() { configParser_SetConfigString(m_item, ""); }

private:
    const char* const m_item;
};

TEST(Rights, Of_a_new_phone_keep_passwords_and_programs_from_the_user)
{
    Phone phone;
    Browser user("user", "user");
    EXPECT_EQ(user.Get("p=settings-config&q=export").status, 403);
    for (const char* upload : {"p=settings-config&q=import", "p=network-adv&q=upload", "p=settings-upgrade&q=upgrade"})
        EXPECT_EQ(user.Upload(upload, "file", "a.tar", "").status, 403) << upload;
}

TEST(Rights, Hold_for_files_and_actions_as_for_their_pages)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    const Level levels[] = {Level("LocalImportExportContacts"), Level("PhoneServerURL"), Level("features-forward")};
    Browser user("user", "user"), admin;
    for (const char* query : {"p=contacts-preview&q=exportcvs", "Server=http://forged/&UserName=x",
                              "forward&Forward_always_enable=1&Forward_always_target=0900", "phonecfg=get&account=0",
                              "key=DNDOn"}) {
        EXPECT_EQ(user.Get(query).status, 403) << query;
        EXPECT_EQ(admin.Get(query).status, 200) << query;
    }
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(Rights, Decide_what_leaves_the_phone_and_not_what_the_browser_shows)
{
    Phone phone;
    configParser_SetConfigString("ListenAddress1Label", "Warehouse");
    const Level level("MulticastIPConfig");
    EXPECT_THAT(Browser().Get("p=contacts-multicastIP&q=load").body, HasSubstr("Warehouse"));
    EXPECT_THAT(Browser("user", "user").Get("p=contacts-multicastIP&q=load").body, Not(HasSubstr("Warehouse")));
}
