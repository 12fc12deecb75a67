/*
 * Tests the LDAP client against a real slapd server, and against small scripted servers for
 * answers that a real one would not give. The suite starts slapd once, fills it with people and
 * points the settings to it. Most tests run the whole sequence from bind to unbind through one
 * helper, which turns the outcome into a text to compare. The last test goes through the
 * asynchronous interface instead. Settings outlast a test, so one that changes the port or the
 * password must put it back.
 */
#include <gtest/gtest.h>
#include <string>
#include "Ldap.h"
#include "LdapClient.h"
#include "Peer.h"
#include "Servers.h"
#include "configParser.h"
#include "etlMessage.h"
#include "jobrunner.h"

// A real directory with some hundred people.
class Ldap : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        mkdir("/tmp/ldap", 0700);
        WriteText("/tmp/slapd.conf", R"(
include /servers/etc/ldap/schema/core.schema
include /servers/etc/ldap/schema/cosine.schema
include /servers/etc/ldap/schema/inetorgperson.schema
modulepath /servers/usr/lib/ldap
moduleload back_mdb
database mdb
suffix "dc=test"
rootdn "cn=admin,dc=test"
rootpw secret
directory /tmp/ldap
)");
        // The base entry comes first, because the server accepts people only below an existing
        // entry.
        std::string people = "dn: dc=test\nobjectClass: dcObject\nobjectClass: organization\no: t\n";
        const auto add = [&](const std::string& name, const std::string& numbers) {
            // The surname is the first byte of the name, which works because each name here begins
            // with an ASCII letter.
            people +=
                "\ndn: cn=" + name + ",dc=test\nobjectClass: inetOrgPerson\nsn: " + name.substr(0, 1) + "\n" + numbers;
        };
        for (int i = 0; i < 300; ++i)
            add("Person " + std::to_string(i), "telephoneNumber: " + std::to_string(1000 + i) + "\n");
        // Two numbers under different attributes, with punctuation that must be gone from the
        // result.
        add("Jörg Müller", "telephoneNumber: +49 (30) 12-34\nmobile: 0170/55\n");
        add("Star", "employeeNumber: *77\n");
        // 98 letters and a two-byte character make 100 bytes, one more than the name field can
        // hold beside its final zero.
        add(std::string(98, 'x') + "ü", "telephoneNumber: 88\n");
        WriteText("/tmp/people.ldif", people);
        g_server = new ServerProgram({"slapd", "-d", "0", "-f", "/tmp/slapd.conf", "-h", "ldap://127.0.0.1:3890"},
                                      3890);
        ASSERT_EQ(system("ldapadd -x -H ldap://127.0.0.1:3890 "
                         "-D cn=admin,dc=test -w secret -f /tmp/people.ldif >/dev/null"), 0);
        configParser_SetConfigString("LDAPhost", "127.0.0.1");
        configParser_SetConfigInt("LDAPport", 3890);
        configParser_SetConfigString("LDAPbase", "dc=test");
        configParser_SetConfigString("LDAPuser", "cn=admin,dc=test");
        configParser_SetConfigString("LDAPpswd", "secret");
    }
    static void TearDownTestSuite() { delete g_server; }

    void SetUp() override
    {
        // Empty means the default. LDAPNameFilter is not reset and keeps its last value, which
        // matters only to searches for text with letters.
        for (const char* key : {"LDAPNumbAttr", "LDAPDisplayName", "LDAPNumberFilter"})
            configParser_SetConfigString(key, "");
        configParser_SetConfigInt("LDAPMaxHits", 50);
    }

    // Gives "name=number " for each entry, an empty text for no hits and "failed" if a step fails.
    // The steps after a failed one are skipped, but freeing and unbinding run in any case, as both
    // accept null.
    static std::string Search(const char* number)
    {
        void* handle = nullptr;
        unsigned id = 0;
        VantoroLdapEntry* list = nullptr;
        std::string found;
        if (!vantoro_ldap_bind(&handle) || !vantoro_ldap_search(&handle, &id, number) ||
            !vantoro_ldap_result(&handle, id, 5, 0, &list))
            found = "failed";
        for (VantoroLdapEntry* entry = list; entry; entry = entry->next)
            found += std::string(entry->name) + "=" + entry->number + " ";
        vantoro_ldap_memfree(list);
        vantoro_ldap_ubind(&handle);
        return found;
    }
    static ServerProgram* g_server;
};
ServerProgram* Ldap::g_server;

TEST_F(Ldap, A_search_finds_people_by_number_or_name)
{
    EXPECT_EQ(Search("1007"), "Person 7=1007 ");
    EXPECT_EQ(Search("999"), "");
    // Unescaped, the bracket would end the condition and "cn=*" would match everybody.
    EXPECT_EQ(Search("1007)(cn=*"), "");
    EXPECT_EQ(Search("88"), std::string(98, 'x') + "=88 "); // cut before the last character, not inside it

    configParser_SetConfigString("LDAPNumbAttr", "employeeNumber");
    EXPECT_EQ(Search("*77"), "Star=*77 ");
    EXPECT_EQ(Search("*"), "");                             // a star is no wildcard

    configParser_SetConfigString("LDAPNumbAttr", "telephoneNumber mobile");
    configParser_SetConfigString("LDAPDisplayName", "%sn (100%): %cn");
    configParser_SetConfigString("LDAPNumberFilter", "(|(mobile=*%)(telephoneNumber=*%))");
    // One person with two numbers gives two entries. They follow the order in LDAPNumbAttr, not
    // the one in the filter.
    EXPECT_EQ(Search("0170/55"), "J (100%): Jörg Müller=+49301234 J (100%): Jörg Müller=017055 ");
    configParser_SetConfigString("LDAPDisplayName", "%cn");
    // The default filter and "(cn=%)" get a star appended, while "(cn=*%*)" has its own. The name
    // is found in lower case because the directory ignores case in cn.
    for (const char* filter : {"", "(cn=%)", "(cn=*%*)"}) {
        configParser_SetConfigString("LDAPNameFilter", filter);
        EXPECT_EQ(Search("jörg m"), "Jörg Müller=+49301234 Jörg Müller=017055 ") << filter;
    }
}

TEST_F(Ldap, A_search_with_too_many_hits_returns_as_many_as_allowed)
{
    configParser_SetConfigInt("LDAPMaxHits", 5);
    // All 300 numbers from 1000 to 1299 contain a 1, so the server stops at its limit of 5. That
    // must count as success.
    configParser_SetConfigString("LDAPNumberFilter", "(telephoneNumber=*%*)");
    const std::string found = Search("1");
    EXPECT_EQ(std::count(found.begin(), found.end(), '='), 5) << found;
}

// Writes the tag, then the length in four bytes with the highest first, then the content. The
// fixed width suits short and very long contents alike.
static std::string Element(char tag, const std::string& content)
{
    const uint32_t size = htonl(static_cast<uint32_t>(content.size()));
    return std::string{tag, '\x84'} + std::string(reinterpret_cast<const char*>(&size), sizeof size) + content;
}

// The search's answer: a person who has this number.
static std::string Person(const std::string& number)
{
    // Built from the inside out, because each length covers everything within the element.
    const std::string attribute = Element(0x30, Element(4, "telephoneNumber") + Element(0x31, Element(4, number)));
    return Element(0x30, "\x02\x01\x02" + Element(0x64, Element(4, "") + Element(0x30, attribute)));
}

TEST_F(Ldap, An_endless_result_is_limited_and_an_oversized_entry_is_rejected)
{
    // The first case fills the list up to its limit of 1000. The second is longer than the 262144
    // bytes allowed for a message, so the search yields "failed", which has no "=" to count.
    const struct { std::string number; int found; } cases[] = {{"1", 1000}, {std::string(300000, '1'), 0}};
    for (const auto& each : cases) {
        ScriptedServer endless([person = Person(each.number)](int client) {
            char request[100];
            recv(client, request, sizeof request, 0);
            // The length is given because the answer contains zero bytes.
            ScriptedServer::Say(client, {"\x30\x0C\x02\x01\x01\x61\x07\x0A\x01\0\x04\0\x04\0", 14});   // bound
            recv(client, request, sizeof request, 0);
            // Sends the same person until the client hangs up. MSG_NOSIGNAL turns that into an
            // error that ends the loop, where SIGPIPE would end the test program.
            while (send(client, person.data(), person.size(), MSG_NOSIGNAL) > 0) {
            }
        });
        configParser_SetConfigInt("LDAPport", endless.Port());
        const std::string found = Search("1");
        EXPECT_EQ(std::count(found.begin(), found.end(), '='), each.found);
    }
    // SetUp does not restore the port, and later tests need the real directory.
    configParser_SetConfigInt("LDAPport", 3890);
}

TEST_F(Ldap, A_search_fails_if_the_server_refuses_or_disconnects)
{
    configParser_SetConfigString("LDAPpswd", "wrong");
    EXPECT_EQ(Search("1007"), "failed");
    configParser_SetConfigString("LDAPpswd", "secret");
    // The bracket is never closed, so the bind succeeds and the search itself fails.
    configParser_SetConfigString("LDAPNumberFilter", "(broken");
    EXPECT_EQ(Search("1007"), "failed");
    configParser_SetConfigString("LDAPNumberFilter", "");

    // Accepts the bind and then leaves, so the failure comes only after a successful login.
    ScriptedServer leaving([](int client) {
        char request[100];
        recv(client, request, sizeof request, 0);
        ScriptedServer::Say(client, {"\x30\x0C\x02\x01\x01\x61\x07\x0A\x01\0\x04\0\x04\0", 14});   // bound
    });
    // The second port is one on which this suite starts no server, so there the bind already
    // fails.
    for (const int port : {leaving.Port(), 3891}) {
        configParser_SetConfigInt("LDAPport", port);
        EXPECT_EQ(Search("1007"), "failed");
    }
    configParser_SetConfigInt("LDAPport", 3890);
}

TEST_F(Ldap, An_asynchronous_search_passes_its_result_to_the_callback)
{
    struct Receiver : NS_TA::CTaskActionCallbackBase {
        void OnTaskActionCallback(NS_TA::CTaskAction* action) override
        {
            for (const auto& item : static_cast<NS_TA::CLdapAction*>(action)->GetDataList())
                found += item.name;
        }
        std::string found;
    };
    // The asking thread has to be registered before it can receive the result.
    chThreadLocal self("asking");
    uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&self);
    {
        // The receiver lives in a block of its own: longer than the wait for the result, but not
        // beyond the registration of the thread.
        Receiver receiver;
        // Starts nothing, so the one message awaited below belongs to the second search.
        EXPECT_FALSE(Ldap_SearchAsync("", 0, 0, &receiver, nullptr));
        EXPECT_TRUE(Ldap_SearchAsync("1042", 0, 0, &receiver, nullptr));
        EXPECT_TRUE(self.ProcessOne(10000));
        EXPECT_EQ(receiver.found, "Person 42");
    }
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&self);
}
