// Rules for the forms of all pages, including new ones.
#include <gmock/gmock.h>
#include <filesystem>
#include <list>
#include <map>
#include <regex>
#include <set>
#include "Browser.h"
#include "Files.h"
#include "configParser.h"

using testing::ContainerEq, testing::HasSubstr, testing::Not;

// The tags of a page, without their brackets
static std::vector<std::string> TagsOf(const std::string& page)
{
    std::vector<std::string> tags;
    for (size_t at = page.find('<'); at != std::string::npos; at = page.find('<', at + 1))
        tags.push_back(page.substr(at + 1, page.find('>', at) - at - 1));
    return tags;
}

static std::string Attribute(const std::string& tag, const std::string& name)
{
    const std::string start = " " + name + "=\"";
    const size_t at = tag.find(start);
    if (at == std::string::npos)
        return "";
    const size_t begin = at + start.size();
    return tag.substr(begin, tag.find('"', begin) - begin);
}

// "p=status&q=load" of "/servlet?p=status&amp;q=load"
static std::string Query(const std::string& address)
{
    return std::regex_replace(address.substr(address.find('?') + 1), std::regex("&amp;"), "&");
}

// The form by which a page stores settings, as the logged-in user gets it
struct Form {
    std::string address;                        // "" for none
    std::set<std::string> fields, secrets, items;
    std::string hidden;                         // fields that identify what the form edits
    std::string firstButton;                    // which the Enter key presses

    explicit Form(const std::string& page)
    {
        for (const std::string& tag : TagsOf(page)) {
            const std::string name = Attribute(tag, "name"), action = Attribute(tag, "action");
            if (address.empty() && action.find("q=write") != std::string::npos)
                address = Query(action);
            if (address.empty())
                continue;
            if (tag == "/form")
                return;
            if (const std::string item = Attribute(tag, "data-item"); !item.empty())
                items.insert(item);
            if (firstButton.empty() && tag.compare(0, 6, "button") == 0 && Attribute(tag, "type").empty())
                firstButton = tag;
            if (name.empty() || tag.find(" disabled") != std::string::npos)
                continue;
            if (Attribute(tag, "type") == "password")
                secrets.insert(name);
            if (Attribute(tag, "type") != "hidden")
                fields.insert(name);
            else if (!fields.count(name))
                hidden += "&" + name + "=" + Attribute(tag, "value");
        }
    }
    std::string Fill(const std::set<std::string>& some, const std::string& value) const
    {
        std::string text = "sent=1" + hidden;
        for (const std::string& field : some)
            text += "&" + field + "=" + value;
        return text;
    }
};

static std::map<std::string, std::string> StoredFiles()
{
    std::map<std::string, std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator("/config"))
        if (file.is_regular_file())
            files[file.path()] = ReadText(file.path());
    return files;
}

class Locked {                                  // for "user", until the end of the test
public:
    explicit Locked(const std::string& item) : m_item(item), m_before(configParser_GetConfigString(item))
    {
        configParser_SetConfigString(item, "2");
    }
    Locked(const Locked&) = delete;
    ~Locked() { configParser_SetConfigString(m_item, m_before); }

private:
    const std::string m_item, m_before;
};

TEST(EachPage, Stores_only_fields_that_the_user_has_edited_and_may_change)
{
    Phone phone;
    Browser admin, user("user", "user");
    std::vector<std::string> pages = {"p=contacts-calllog&q=load&z=0", "p=hidden&q=load"};
    for (const std::string& tag : TagsOf(admin.Get("p=status&q=load").body))
        if (const std::string link = Attribute(tag, "href"); link.find("q=load") != std::string::npos)
            pages.push_back(Query(link));
    int forms = 0;
    for (const std::string& address : pages) {
        const Form form(admin.Get(address).body);
        if (form.address.empty() || form.address == "p=security&q=write")       // that one asks for the password
            continue;
        ++forms;
        SCOPED_TRACE(form.address);
        EXPECT_EQ(Attribute(form.firstButton, "class"), "main") << "Enter does not save";
        std::string unchanged = "&unchanged=";
        for (const std::string& field : form.fields)
            unchanged += field + ",";
        admin.Post(form.address, form.Fill(form.fields, "0") + unchanged);      // the first save may add entries

        std::list<Locked> locked(form.items.begin(), form.items.end());
        std::set<std::string> forbidden = form.fields;
        for (const std::string& field : Form(user.Get(address).body).fields)
            forbidden.erase(field);
        const auto before = StoredFiles();
        const auto expectNothing = [&](Browser& browser, const std::string& text) {
            EXPECT_THAT(browser.Post(form.address, text).body, Not(HasSubstr("data-notice"))) << text;
            EXPECT_THAT(StoredFiles(), ContainerEq(before)) << text;
        };
        if (!form.secrets.empty() && address.find("calllog") == std::string::npos)
            expectNothing(admin, form.Fill(form.secrets, "********"));
        for (const char* value : {"0", "1"}) {
            expectNothing(admin, form.Fill(form.fields, value) + unchanged);
            if (!forbidden.empty())
                expectNothing(user, form.Fill(forbidden, value));
        }
    }
    EXPECT_GT(forms, 30);
}
