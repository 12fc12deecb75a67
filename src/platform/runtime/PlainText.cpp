/*
 * Turns bytes of uncertain encoding into UTF-8 text with uniform line ends. ToUtf8 picks the
 * encoding from the first bytes or from the declared character set and lets Convert do the work
 * with iconv. If that fails, the bytes go on unchanged, and WithoutStrayBytes repairs what is not
 * UTF-8 before WithUnixLines unifies the line ends.
 */
#include "PlainText.h"
#include <iconv.h>
#include <strings.h>
#include <cerrno>
#include <optional>
#include <utility>
#include "etlFile.h"

// The Unicode replacement character, for bytes to which Windows-1252 assigns no sign.
static constexpr char kMark[] = "\uFFFD";

// Expects a byte from 0x80 on. Only 0x80 to 0x9F need the table; above, the byte equals the
// Unicode number and takes two bytes in UTF-8. 0xE9 becomes 0xC3 0xA9, the letter é.
static std::string FromWindows1252(unsigned char byte)
{
    static constexpr const char* kSigns[] = {
        "€", kMark, "‚", "ƒ", "„", "…", "†", "‡", "ˆ", "‰", "Š", "‹", "Œ", kMark, "Ž", kMark,
        kMark, "‘", "’", "“", "”", "•", "–", "—", "˜", "™", "š", "›", "œ", kMark, "ž", "Ÿ",
    };
    if (byte < 0xA0)
        return kSigns[byte - 0x80];
    return {static_cast<char>(0xC0 | byte >> 6), static_cast<char>(0x80 | (byte & 0x3F))};
}

// The text with each byte that belongs to no UTF-8 character read as Windows-1252.
static std::string WithoutStrayBytes(std::string text)
{
    std::string result;
    // `kept` is the start of the stretch that is not copied yet. For "a", 0xE9, "b" the stray byte
    // causes "a" and "é" to be appended, and "b" follows at the end.
    const char *at = text.c_str(), *const end = at + text.size(), *kept = at;
    while (at < end) {
        const char* const character = at;
        if (static_cast<unsigned char>(*at) < 0x80) {
            ++at;
        } else if (chUTF8Word(at); at - character == 1) {
            result.append(kept, character) += FromWindows1252(*character);
            kept = at;
        }
    }
    if (kept == text.c_str())
        return text;
    return result.append(kept, end);
}

// Converts to UTF-8. Nothing if the character set is unknown, or if the bytes are not valid in it.
static std::optional<std::string> Convert(std::string bytes, const char* charset)
{
    const iconv_t converter = iconv_open("UTF-8", charset);
    if (converter == iconv_t(-1))
        return std::nullopt;
    std::string text(bytes.size() * 3 + 4, 0);  // each byte becomes three at most
    char *from = bytes.data(), *to = text.data();
    size_t left = bytes.size(), room = text.size();
    // EINVAL: only the last character is incomplete.
    const bool isConverted = iconv(converter, &from, &left, &to, &room) != size_t(-1) || errno == EINVAL;
    // Closed only after errno was looked at, since closing may change it.
    iconv_close(converter);
    // `room` is the part of the buffer that iconv left unused.
    text.resize(text.size() - room);
    return isConverted ? std::optional(text) : std::nullopt;
}

static std::string WithUnixLines(std::string text)
{
    if (text.find('\r') == std::string::npos)
        return text;
    std::string result;
    // "a\r\nb\rc" becomes "a\nb\nc". Behind a final '\r' the string's terminating zero is read, so
    // it becomes a line end as well.
    for (size_t at = 0; at < text.size(); ++at)
        if (text[at] != '\r')
            result += text[at];
        else if (text[at + 1] != '\n')
            result += '\n';
    return result;
}

static std::string ToUtf8(std::string bytes, const std::string& charset)
{
    // The sizes are passed because some marks contain a zero byte. A text shorter than the mark
    // does not match.
    const auto begins = [&](const char* mark, size_t size) { return bytes.compare(0, size, mark, size) == 0; };
    std::optional<std::string> text;
    if (begins("\xEF\xBB\xBF", 3))
        return bytes.substr(3);
    // Text without a mark is taken for UTF-16 if it starts with "<" and a zero byte next to it;
    // the position of the zero gives the byte order.
    if (begins("\xFF\xFE", 2) || begins("<\0", 2))
        text = Convert(bytes, "UTF-16LE");
    else if (begins("\xFE\xFF", 2) || begins("\0<", 2))
        text = Convert(bytes, "UTF-16BE");
    else if (!charset.empty() && strncasecmp(charset.c_str(), "utf", 3) != 0)       // UTF-16 is handled above
        text = Convert(bytes, charset.c_str());
    return text ? std::move(*text) : std::move(bytes);
}

std::string PlainText(std::string bytes, const std::string& charset)
{
    // The encoding comes first, as in UTF-16 single bytes are not characters and neither later
    // step could work on them.
    return WithUnixLines(WithoutStrayBytes(ToUtf8(std::move(bytes), charset)));
}
