/*
 * Checks objects and locks that processes share by name, and then the helpers for text, files and
 * words. For the lock, a second process takes it and raises ready; a thread here then tries to get
 * it and raises entered once it has succeeded, which may happen only after the other process is
 * killed.
 */
#include <gtest/gtest.h>
#include <atomic>
#include <thread>
#include "Peer.h"
#include "etlFile.h"
#include "etlLock.h"

struct Shared {
    // No constructor runs for these: the memory is used as GetNamedObject returns it and has to
    // start out as zeros.
    std::atomic<int> ready, entered;
};

static Shared* Open(bool* created = nullptr)
{
    return static_cast<Shared*>(chNamedObjectManager::GetNamedObject("test/object", sizeof(Shared), created));
}

TEST(Peer, DISABLED_holds_lock_and_object)
{
    chMutex mutex, again;
    mutex.Create("TestLock");
    again.Create("TestLock");
    mutex.Lock();
    // The same thread locks the same name through a second object, which must not block. After the
    // single Unlock the lock is still held, so ready is raised by its owner.
    again.Lock();
    again.Unlock();
    Open()->ready = 1;
    for (;;)
        pause();
}

TEST(Shared, A_killed_process_releases_its_lock_and_the_shared_object_stays)
{
    EXPECT_EQ(chNamedObjectManager::FindNamedObject("test/object"), nullptr);
    Peer peer("holds_lock_and_object");
    ASSERT_TRUE(Eventually([] { return chNamedObjectManager::FindNamedObject("test/object") != nullptr; }));
    // Starts as true so that the false expected below has to come from the call.
    bool created = true;
    Shared* shared = Open(&created);
    EXPECT_FALSE(created);
    ASSERT_TRUE(Eventually([=] { return shared->ready == 1; }));
    chMutex mutex;
    ASSERT_TRUE(mutex.Create("TestLock"));
    std::thread waiter([&] {
        mutex.Lock();
        shared->entered = 1;
        mutex.Unlock();
    });
    // Gives the waiter 20 ms in which it could wrongly get through.
    usleep(20000);
    EXPECT_EQ(shared->entered, 0);
    peer.Kill();
    waiter.join();
    EXPECT_EQ(shared->entered, 1);
    // A larger size for an existing name gives the same address, not a new object.
    EXPECT_EQ(chNamedObjectManager::GetNamedObject("test/object", 4096), shared);      // keeps its size
}

TEST(Peer, DISABLED_finds_a_new_object)
{
    bool created = false;
    auto* count = static_cast<int*>(chNamedObjectManager::GetNamedObject("lonely", sizeof(int), &created));
    EXPECT_TRUE(created);
    // Leaves a 1 behind. A later process that still found this object would read 1 instead of 0.
    EXPECT_EQ((*count)++, 0);
}

TEST(Shared, A_shared_object_is_created_anew_once_nobody_uses_it)
{
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(Peer("finds_a_new_object").Succeeded());
}

TEST(Text, Converts_between_UTF8_and_UTF16)
{
    const char text[] = "a\xC3\xA9\xE4\xBD\xA0\xF0\x9F\x93\x9E";
    // The text has characters of 1, 2, 3 and 4 bytes. The last needs two UTF-16 units, so the
    // length is 1 + 1 + 1 + 2 = 5.
    EXPECT_EQ(chUTF82W(text).GetLength(), 5);
    EXPECT_STREQ(chW2UTF8(chUTF82W(text)), text);
    const char* broken = "\xC3(\xFF";
    // Each call moves the pointer on. A byte that starts no valid sequence is returned as it is,
    // and 0 marks the end.
    EXPECT_EQ(chUTF8Word(broken), 0xC3u);
    EXPECT_EQ(chUTF8Word(broken), unsigned('('));
    EXPECT_EQ(chUTF8Word(broken), 0xFFu);
    EXPECT_EQ(chUTF8Word(broken), 0u);
}

TEST(Files, Files_are_found_by_pattern_and_read_line_by_line)
{
    EXPECT_TRUE(pathCreateDirectory("/tmp/files/deep/down"));
    for (const char* name : {"b2.cfg", "a10.cfg", "c.txt"})
        EXPECT_TRUE(etlWriteBinFile(pathJoin("/tmp/files", name), "one\r\ntwo", 8));
    ETL_ListHelper::chObjList_dynamic<ETL_StringHelper::chReferenceStringT<char>, 16> names;
    EXPECT_TRUE(etlFindFile("/tmp/files", "*.cfg", names, 0));
    EXPECT_STREQ(*names.begin(), "a10.cfg");
    EXPECT_EQ(names.size(), 2);
    EXPECT_FALSE(etlFindFile("/tmp/none", "*", names, 0));

    ETL_FileHelper::chFileStdio file;
    ETL_StringHelper::chReferenceStringT<char> line, all;
    ASSERT_TRUE(file.Open("/tmp/files/c.txt", "r"));
    // Line ends are stripped and the last line counts without one: "one\r\ntwo" gives two lines.
    while (file.ReadString(line))
        all << line << "|";
    EXPECT_STREQ(all, "one|two|");
}

TEST(Words, Splits_text_into_words_and_finds_the_first_known_one)
{
    ETL_ArrayHelper::chObjArray<ETL_StringHelper::chReferenceStringT<char>, true, 4> words;
    EXPECT_EQ(etlGetWords(" 10.0.0.1\t10.0.0.2\n ", words), 2);
    EXPECT_STREQ(words[1], "10.0.0.2");
    ETL_StringHelper::chReferenceStringT<char> phrase;
    // The result is the position in the list, which the null pointer ends: "bound" is at 1. A mere
    // beginning such as "boun" does not match.
    EXPECT_EQ(etlPeekPhraseByStringTokens(" bound now", &phrase, "renew", "bound", (const char*)nullptr), 1);
    EXPECT_STREQ(phrase, "bound");
    EXPECT_EQ(etlPeekPhraseByStringTokens("boun", &phrase, "renew", "bound", (const char*)nullptr), -1);
}
