/*
 * Checks which ringtone dl_distinctive_ringtone_download picks for a URL and an Alert-Info text,
 * and how downloaded rings are cached as files in /tmp. Find wraps the call, and RingFiles shows
 * the cache as it is on disk. The rings come from a ScriptedServer inside the test, whose handler
 * counts requests or looks at the cache in the middle of a download. Cached files outlive a test,
 * so the fixture removes them before the next one starts.
 */
#include <gmock/gmock.h>
#include <atomic>
#include <filesystem>
#include "FetchServers.h"
#include "fetch.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::Not;

namespace {

// The first 34 bytes of a WAV file. The length is given because a plain C string would end at the
// first NUL, after "RIFF". The format tag is at offset 20: 7 is mu-law, and a test below writes 1
// there for PCM.
const std::string kWave("RIFF\0\0\0\0WAVEfmt \x12\0\0\0\x07\0\x01\0\x40\x1f\0\0\x40\x1f\0\0\x01\0", 34);

struct Ring {
    int found, number;
    std::string path;
};

Ring Find(const char* url, const char* info)
{
    // The number starts at 0 and the path as a text, so an expected -1 or an empty path shows that
    // the function has written it.
    Ring ring{};
    char path[500] = "untouched";
    ring.found = dl_distinctive_ringtone_download(url, info, &ring.number, path, sizeof path);
    ring.path = path;
    return ring;
}

// The cached rings, and unfinished downloads.
std::vector<std::string> RingFiles()
{
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator("/tmp")) {
        // Finds .wav anywhere in the path, because the name of an unfinished download goes on
        // after it.
        if (entry.path().string().find(".wav") != std::string::npos)
            files.push_back(entry.path());
    }
    return files;
}

class DistinctiveRing : public testing::Test {
protected:
    DistinctiveRing() { Forget(); }

    static void Forget()
    {
        // The list is complete before the first unlink, so the folder does not change while it is
        // being read.
        for (const std::string& file : RingFiles())
            unlink(file.c_str());
    }
};

}

TEST_F(DistinctiveRing, Alert_Info_selects_a_built_in_ringtone)
{
    dl_ring_cfg entry{3, 7, "Family"};
    dl_set_option(DL_OPTIONS_RING_CFG, &entry);
    // The info wins over a built-in name in the URL: dr5 with dr1 gives 1. The configured name
    // matches in any case, so "fAMILY" gives 7. A custom melody counts as found but has no number,
    // hence 1 with -1.
    const struct {
        const char *url, *info;
        int found, number;
    } cases[] = {
        {nullptr,             "Bellcore-dr3",  1, 3},
        {"",                  "RINGTONE-12",   1, 12},
        {nullptr,             "MyMelody",      1, -1},
        {nullptr,             "MyMelody-2",    1, -1},
        {nullptr,             "fAMILY",        1, 7},
        {nullptr,             "Friends",       0, -1},
        {nullptr,             "",              0, -1},
        {"Bellcore-dr5",      nullptr,         1, 5},
        {"Bellcore-dr5",      "Bellcore-dr1",  1, 1},
        {"http://127.0.0.1/", "Bellcore-dr2",  1, 2},
        {"http://127.0.0.1/", "Friends",       0, -1},
    };
    for (const auto& each : cases) {
        const Ring ring = Find(each.url, each.info);
        EXPECT_EQ(ring.found, each.found) << each.info;
        EXPECT_EQ(ring.number, each.number) << each.info;
        EXPECT_EQ(ring.path, "");
    }
}

TEST_F(DistinctiveRing, Only_complete_mu_law_files_are_cached)
{
    const std::string ring = kWave + std::string(2000, 'r');
    const std::string ok = "HTTP/1.1 200 OK\r\n", chunked = ok + "Transfer-Encoding: chunked\r\n\r\n";
    const auto whole = [&](const std::string& body) {
        return ok + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    };
    // Limits the wait for the bodies that stop early.
    SetNumber(DL_OPTIONS_TIMEOUT, 1);
    std::string pcm = ring;
    pcm[20] = 1;
    // "truncated" keeps 1500 bytes, of which 41 are the header, so 1459 of the 2034 announced
    // bytes arrive. The 300 KiB cases cover both ways to learn the size: from the header, and
    // while chunks arrive (hexadecimal 4b000 is 307200).
    const struct {
        const char* server;
        std::string answer;
        bool found;
    } cases[] = {
        {"whole",            whole(ring),                                               true},
        {"PCM",              whole(pcm),                                                false},
        {"short",            whole("RIFF"),                                             false},
        {"truncated",        whole(ring).substr(0, 1500),                               false},
        {"announced 300 KiB", ok + "Content-Length: 307200\r\n\r\n",                     false},
        {"chunked 300 KiB",  chunked + "4b000\r\n" + kWave + std::string(307200 - 34, 'r') + "\r\n0\r\n\r\n", false},
        {"missing",          "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n",     false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.server);
        std::atomic<int> requests{0};
        const ScriptedServer server([&](int socket) {
            ScriptedServer::Hear(socket, "\r\n\r\n");
            requests++;
            ScriptedServer::Say(socket, each.answer);
        });
        // Not 127.0.0.1: servers use this address when they mean a built-in ringtone.
        const std::string url = "http://localhost:" + std::to_string(server.Port()) + "/ring.wav";
        // The count of files below holds only if the previous case has left none.
        Forget();
        // The second lookup shows whether the first one filled the cache: a good ring is requested
        // once, a rejected one twice. After a rejection the info still selects built-in ringtone
        // 4.
        for (int i = 0; i < 2; i++) {
            const Ring found = Find(url.c_str(), "Bellcore-dr4");
            EXPECT_EQ(found.found, 1);
            EXPECT_EQ(found.number, each.found ? -1 : 4);
            EXPECT_TRUE(ReadText(found.path) == (each.found ? ring : ""));
        }
        EXPECT_EQ(requests, each.found ? 1 : 2);
        EXPECT_EQ(RingFiles().size(), each.found ? 1u : 0u);
    }
}

TEST_F(DistinctiveRing, An_unfinished_download_is_not_in_the_cache)
{
    const ScriptedServer server([&](int socket) {
        ScriptedServer::Hear(socket, "\r\n\r\n");
        ScriptedServer::Say(socket, "HTTP/1.1 200 OK\r\nContent-Length: 1024\r\n\r\n" + kWave + std::string(600, 'r'));
        // Sends 634 of 1024 bytes, then waits up to about 0.9 seconds for a file to appear. That
        // is well within the client's timeout of 5 seconds, so the download can still be completed
        // with the other 390 bytes.
        for (int i = 0; i < 900 && RingFiles().empty(); i++)
            usleep(1000);
        EXPECT_THAT(RingFiles(), ElementsAre(Not(EndsWith(".wav"))));
        ScriptedServer::Say(socket, std::string(1024 - 634, 'r'));
    });
    SetNumber(DL_OPTIONS_TIMEOUT, 5);
    EXPECT_NE(Find(("http://localhost:" + std::to_string(server.Port()) + "/").c_str(), "").path, "");
    EXPECT_THAT(RingFiles(), ElementsAre(EndsWith(".wav")));
}

TEST_F(DistinctiveRing, The_cache_is_limited_and_keeps_a_ringtone_in_use)
{
    std::atomic<int> favourites{0};
    const ScriptedServer server([&](int socket) {
        // The space after the name ends the path in the request line, so only this exact path is
        // counted.
        favourites += ScriptedServer::Hear(socket, "\r\n\r\n").find("/favourite ") != std::string::npos;
        ScriptedServer::Say(socket, "HTTP/1.1 200 OK\r\nContent-Length: 34\r\n\r\n" + kWave);
    });
    const std::string url = "http://localhost:" + std::to_string(server.Port()) + "/";
    const std::string favourite = Find((url + "favourite").c_str(), "").path;
    for (int i = 0; i < 50; i++) {
        const Ring ring = Find((url + std::to_string(i)).c_str(), "");
        EXPECT_TRUE(Exists(ring.path));
        // Each lookup has to count as a use. If the oldest download were dropped first, the
        // favourite would go after some 20 new rings and be requested again, and the count below
        // would exceed 1.
        EXPECT_EQ(Find((url + "favourite").c_str(), "").path, favourite);
    }
    EXPECT_EQ(RingFiles().size(), 20u);
    EXPECT_EQ(favourites, 1);
}
