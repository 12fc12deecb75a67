/*
 * Checks that passwords survive encryption and decryption, that unusable input is refused, and
 * that threads starting together agree on one key. The helpers turn a zero result into the text
 * "refused", so success and failure are compared alike. The tests share the real key file in
 * /data.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>
#include <future>
#include <string>
#include <vector>
#include "PasswordStore.h"

using testing::Le;
using testing::SizeIs;

namespace {

std::string Encrypted(const std::string& text)
{
    char out[256];
    return pw_data_encrypt(text.c_str(), out) ? out : "refused";
}

std::string Decrypted(const std::string& stored)
{
    char out[256];
    return pw_data_decrypt(stored.c_str(), out) ? out : "refused";
}
}

TEST(PasswordStore, Decrypts_what_it_has_encrypted)
{
    // 160 bytes is the longest password accepted; the next test has 161 refused.
    for (const std::string& text :
         {std::string(), std::string("secret"), std::string("pässwörd \"'#"), std::string(160, 'x')}) {
        const std::string stored = Encrypted(text);
        EXPECT_THAT(stored, SizeIs(Le(255u)));
        EXPECT_EQ(Decrypted(stored), text);
        EXPECT_NE(Encrypted(text), stored) << "equal passwords can be recognised by their stored texts";
    }
    struct stat key;
    ASSERT_EQ(stat("/data/pw_data.key", &key), 0);
    EXPECT_EQ(key.st_mode & 0777, 0600u);
}

TEST(PasswordStore, Refuses_foreign_damaged_and_too_long_texts)
{
    std::string changed = Encrypted("secret");
    // Picks a letter that surely differs from the present one.
    changed[20] = changed[20] == 'A' ? 'B' : 'A';
    for (const std::string& stored :
         {changed, std::string(), std::string("secret"), std::string("===="), std::string(400, 'A')})
        EXPECT_EQ(Decrypted(stored), "refused") << stored;
    EXPECT_EQ(Encrypted(std::string(161, 'x')), "refused");
    char out[256] = "old";
    EXPECT_EQ(pw_data_encrypt(nullptr, out), 0);
    EXPECT_STREQ(out, "");
}

TEST(PasswordStore, Concurrent_first_uses_create_a_single_key)
{
    truncate("/data/pw_data.key", 5);           // as after a power cut
    std::vector<std::future<std::string>> stored;
    // Real threads are forced, as deferred calls would run one by one in get(). Had two threads
    // kept different keys, some of these texts would be refused below.
    for (int i = 0; i < 8; ++i)
        stored.push_back(std::async(std::launch::async, Encrypted, "secret"));
    for (auto& each : stored)
        EXPECT_EQ(Decrypted(each.get()), "secret");
}
