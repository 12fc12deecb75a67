// Notifications of random bytes and the tokens that the parser looks for: every call found must belong to a member.
#include <cstdlib>
#include <string>
#include "BLFList/BLFListParse.h"

// Each token is encoded as a single byte, since a fuzzer would hardly find whole ones.
static std::string Expand(const uint8_t* data, size_t size)
{
    static const char* const kMarks[] = {
        "application/rlmi+xml", "application/dialog-info+xml", "<?xml version='1.0'?>", "<list fullState='true'>",
        "</list>", "<resource uri='sip:", "@h'>", "</resource>", "<name>", "</name>", "<dialog-info entity='sip:",
        "</dialog-info>", "<dialog direction='", "'>", "</dialog>", "<state>", "confirmed", "early", "</state>",
        "<local>", "</local>", "<remote>", "</remote>", "<identity display='", "sip:", "</identity>", "ext=",
    };
    std::string text;
    for (size_t i = 0; i < size; ++i) {
        const size_t mark = data[i] - 128u;
        if (mark < std::size(kMarks))
            text += kMarks[mark];
        else
            text += static_cast<char>(data[i]);
    }
    return text;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    CBLFListParse list;
    if (!list.Parse(Expand(data, size)) && !list.GetList().empty())
        abort();
    for (const BLF_DATE& call : list.GetList()) {
        const BLF_DATE* member = list.GetElement(call.strUser);
        if (!member || member->strName != call.strName || call.strUser.size() > 127)
            abort();
    }
    return 0;
}
