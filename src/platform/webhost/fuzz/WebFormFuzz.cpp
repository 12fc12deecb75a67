#include "WebForm.h"

// The first line is the content type with its boundary, the rest the body.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    const size_t end = std::min(text.find('\n'), size);
    const std::string_view body = text.substr(std::min(end + 1, size));
    for (const WebField& field : ParseFormParts(body, std::string(text.substr(0, end))))
        if (field.fileName && !field.content.empty() &&
            (field.content.data() < body.data() || field.content.end() > body.end()))
            __builtin_trap();
    ParseFormText(text);
    return 0;
}
