#include <gmock/gmock.h>
#include <map>
#include <regex>
#include "Browser.h"
#include "Files.h"
#include "configParser.h"

using testing::HasSubstr, testing::Not;

// Maps the level of each page to its address.
static std::map<std::string, std::string> MenuOf(const std::string& page)
{
    static const std::regex kLink("<a data-item=\"([^\"]+)\" href=\"/servlet.([^\"]+)\"");
    const std::string text = std::regex_replace(page, std::regex("&amp;"), "&");
    std::map<std::string, std::string> links;
    for (std::sregex_iterator link(text.begin(), text.end(), kLink), end; link != end; ++link)
        links[(*link)[1]] = (*link)[2];
    return links;
}

// Finds the places where a new page is still missing: docs/architecture.md, "How a web page works".
TEST(Menu, Links_all_pages_and_each_can_be_locked_by_its_permission_level)
{
    Phone phone;
    Browser admin, user("user", "user");
    const auto menu = MenuOf(admin.Get("p=status&q=load").body);
    EXPECT_EQ(menu.size(), MenuOf(ReadText("/phone/www/WEB-INFO/template/nav.htm")).size());
    configParser_SetConfigString("settings-dialplan", "2");                // one level for several pages
    EXPECT_EQ(user.Get(menu.at("area-code")).status, 403);
    configParser_SetConfigString("settings-dialplan", "");
    for (const auto& [item, query] : menu) {
        testing::internal::CaptureStderr();
        EXPECT_THAT(admin.Get(query).body, HasSubstr("<h1>")) << query;
        EXPECT_THAT(testing::internal::GetCapturedStderr(), Not(HasSubstr("has no level"))) << query;
        configParser_SetConfigString(item, "2");
        EXPECT_EQ(user.Get(query).status, 403)
            << item << " is missing in configuration-keys.tsv, or its page has another level";
        configParser_SetConfigString(item, "");
    }
}
