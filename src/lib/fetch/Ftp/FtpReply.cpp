/*
 * Turns the text of FTP replies into codes, sizes and ports, with an empty optional for text that
 * doesn't fit the expected form.
 */
#include "FtpReply.h"
#include <algorithm>
#include <charconv>
#include <cstdio>

static const char kDigits[] = "0123456789";

std::optional<FtpReply> ParseFtpReply(const std::string& line)
{
    // The first character that isn't a digit must be the space at index 3. "226 Done" passes,
    // while "226-Done" and a bare "226" don't. This also keeps std::stoi to three digits, so it
    // can't throw.
    if (line.find_first_not_of(kDigits) != 3 || line[3] != ' ')
        return std::nullopt;
    return FtpReply{std::stoi(line), line};
}

static std::optional<uint64_t> NumberAt(const std::string& text, size_t begin, uint64_t most)
{
    uint64_t number = 0;
    // A search that found nothing passes npos. The clamp makes that an empty range, which
    // from_chars reports as an error.
    begin = std::min(begin, text.size());
    const auto result = std::from_chars(text.data() + begin, text.data() + text.size(), number);
    if (result.ec != std::errc() || number > most)
        return std::nullopt;
    return number;
}

std::optional<uint64_t> ParseFtpSize(const std::string& reply)
{
    return NumberAt(reply, reply.find_first_not_of(' ', 3), INT64_MAX);
}

static std::string InBrackets(const std::string& reply)
{
    const size_t begin = reply.find('('), end = reply.find(')', begin);
    return end == reply.npos ? "" : reply.substr(begin + 1, end - begin - 1);
}

std::optional<int> ParseFtpPassive(const std::string& reply)
{
    unsigned n[6];
    const int found =
        sscanf(InBrackets(reply).c_str(), "%3u,%3u,%3u,%3u,%3u,%3u", &n[0], &n[1], &n[2], &n[3], &n[4], &n[5]);
    if (found != 6 || *std::max_element(n, n + 6) > 255)
        return std::nullopt;
    // The example's 19,137 gives 19 * 256 + 137 = 5001.
    return int(n[4] * 256 + n[5]);
}

std::optional<int> ParseFtpExtendedPassive(const std::string& reply)
{
    const std::string text = InBrackets(reply);
    const auto port = NumberAt(text, text.find_first_of(kDigits), 65535);
    if (!port)
        return std::nullopt;
    return int(*port);
}
