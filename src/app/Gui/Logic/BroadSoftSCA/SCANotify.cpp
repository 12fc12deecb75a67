/*
 * Turns the text of a server's report into a list of appearances. Semicolons separate the
 * parameters of one appearance, and commas separate the appearances. ParseSCAStatus cuts off one
 * parameter at a time with TakeParameter, lets ReadParameter enter it into the current SCA_Info,
 * and stores that when the appearance is complete. Parameters with other names change nothing.
 */
#include <algorithm>
#include <cstdlib>
#include "CommonAPI.h"
#include "FindRow.h"
#include "SCAStatusManager.h"

namespace {

bool StartsWith(const std::string& text, const std::string& start) { return text.compare(0, start.size(), start) == 0; }

// Reads up to the next separator. The value of "appearance-uri" may contain separators: it is quoted, and ends with the
// first quote that is followed by a separator.
std::string TakeParameter(const std::string& text, size_t& at)
{
    const size_t start = at;
    size_t end = text.find_first_of(",;", start);
    const size_t quote = text.find("appearance-uri=\"", start);
    // The quoted form counts only if it begins before the next separator; otherwise it belongs to
    // a later parameter.
    if (quote < end) {
        // The sizeof less one is the length of the name with its opening quote, so the search
        // starts behind that quote.
        size_t closing = text.find('"', quote + sizeof "appearance-uri=\"" - 1);
        while (closing != std::string::npos && closing + 1 < text.size() && text[closing + 1] != ',' &&
               text[closing + 1] != ';')
            closing = text.find('"', closing + 1);
        // Without a closing quote, the rest of the text is taken as the value.
        end = closing == std::string::npos ? closing : closing + 1;
    }
    at = std::min(end, text.size());
    return text.substr(start, at - start);
}

// Forms of the value, without its closing quote: """<URI>  ""NAME"<URI>  "\"NAME\"<URI>  "<URI>
void ReadUri(std::string value, SCA_Info& info)
{
    constexpr size_t kLongestName = 99, kLongestUri = 199;
    if (!value.empty() && value.back() == '"')
        value.pop_back();
    std::string name, uri;
    // The name lies between start and the end mark, and the URI follows the mark. In a value that
    // begins ""Desk" the name runs from position 2 to 6. If the mark is missing or the name is
    // empty, the URI stays empty and info is left unchanged.
    const auto named = [&](size_t start, const std::string& end) {
        const size_t stop = value.find(end, start);
        if (stop == std::string::npos || stop == start)
            return;
        name = value.substr(start, stop - start);
        uri = value.substr(stop + end.size());
    };
    // Must be tested before the form with two quotes, which it also matches: there the name would
    // be empty and the URI lost.
    if (StartsWith(value, "\"\"\"<"))
        uri = value.substr(4);
    else if (StartsWith(value, "\"\""))
        named(2, "\"<");
    else if (StartsWith(value, "\"\\\""))
        named(3, "\\\"<");
    else if (StartsWith(value, "\"<"))
        uri = value.substr(2);
    uri = uri.substr(0, uri.find('>'));
    if (uri.empty())
        return;
    info.displayName = CommonAPI_CutText(name, kLongestName);
    info.uri = uri.substr(0, kLongestUri);
}

BLF_STATUS_CODE StatusOf(const std::string& name)
{
    static constexpr struct { const char* id; BLF_STATUS_CODE status; } kNames[] = {
        {"idle", CN_BLF_STATUS_SCA_IDLE}, {"seized", CN_BLF_STATUS_SCA_SEIZED},
        {"progressing", CN_BLF_STATUS_SCA_PROGRESSING}, {"alerting", CN_BLF_STATUS_SCA_ALERTING},
        {"active", CN_BLF_STATUS_SCA_ACTIVE}, {"held", CN_BLF_STATUS_SCA_HELD},
        {"held-private", CN_BLF_STATUS_SCA_HELD_PRIVATE}, {"bridge-active", CN_BLF_STATUS_SCA_BRIDGE_ACTIVE},
        {"bridge-held", CN_BLF_STATUS_SCA_BRIDGE_HELD},
    };
    const auto* row = FindRow(kNames, name);
    return row ? row->status : CN_BLF_STATUS_SCA_UNKNOWN;
}

void ReadParameter(const std::string& parameter, SCA_Info& info)
{
    const auto valueOf = [&](const std::string& name, std::string& value) {
        // Found anywhere in the parameter, so spaces or other text before the name do no harm.
        const size_t at = parameter.find(name);
        if (at == std::string::npos)
            return false;
        value = parameter.substr(at + name.size());
        return true;
    };
    // The URI is tested first, because its quoted text could contain the other names. An index
    // that is negative or not a number becomes 0, which ParseSCAStatus drops; the upper limit
    // keeps it within an int.
    std::string value;
    if (valueOf("appearance-uri=", value))
        ReadUri(value, info);
    else if (valueOf("appearance-index=", value))
        info.index = static_cast<int>(std::clamp(strtol(value.c_str(), nullptr, 10), 0L, 1000000L));
    else if (valueOf("appearance-state=", value))
        info.status = StatusOf(value);
}

}

std::vector<SCA_Info> ParseSCAStatus(const std::string& text)
{
    std::vector<SCA_Info> appearances;
    SCA_Info info;
    for (size_t at = 0; at < text.size(); ++at) {           // skips the separator
        ReadParameter(TakeParameter(text, at), info);
        // A semicolon keeps the entry open. For example,
        // appearance-index=1;appearance-state=held,appearance-index=2 gives two entries, and only
        // the first has the state held.
        if (at < text.size() && text[at] == ';')
            continue;
        if (info.index > 0)
            appearances.push_back(info);
        // Starts afresh, so that a parameter missing from the next appearance is not taken over
        // from this one.
        info = SCA_Info();
    }
    return appearances;
}
