// Parses any bytes as a URL and as a login challenge. Those that are accepted must result in a valid request.
#include <cstdlib>
#include <string>
#include "Http/HttpAuth.h"
#include "fetch.h"

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    const uint32_t yes = 1;
    dl_set_option(DL_OPTIONS_USEIPV6, &yes);
    dl_log_init(0, nullptr);
    return 0;
}

static bool FitsIntoLine(const std::string& text)
{
    for (const unsigned char letter : text) {
        if (letter <= ' ' || letter == 0x7f)
            return false;
    }
    return !text.empty();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const std::string text(reinterpret_cast<const char*>(data), size);
    dl_url* url = dl_url_parse(text.c_str(), "user", nullptr, nullptr);
    if (url && !(FitsIntoLine(url->host) && FitsIntoLine(url->path) && url->path[0] == '/' && url->port >= 0 &&
                 url->port <= 65535))
        abort();
    dl_url_free(url);

    AuthState state;
    if (Curl_input_auth(state, 0, text.c_str()) == CHALLENGE_USABLE &&
        Curl_output_auth(state, 0, "GET", "/") != ANSWER_BUILT)
        abort();
    return 0;
}
