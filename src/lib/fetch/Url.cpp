/*
 * Splits an http or https URL into newly allocated parts and provides the small string helpers
 * this needs. Parse escapes the text first; then ParseHost and ParsePort take their parts from the
 * front and advance a shared `rest` pointer, so their order is fixed. What remains is the path. A
 * failure at any step makes dl_url_parse free whatever was already filled in.
 */
#include <strings.h>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <string>
#include "TransferResult.h"
#include "TransferSettings.h"

// The index is the `scheme` of a dl_url, so the order is part of the interface, and
// scheme_default_port expects 0 or 1.
static const struct {
    const char* prefix;
    int port;
} kSchemes[] = {{"http://", 80}, {"https://", 443}};

int scheme_default_port(int scheme)
{
    return kSchemes[scheme].port;
}

void str2lower(char* text, int length, char stop)
{
    for (char* end = text + length; text < end && *text && *text != stop; text++)
        *text = char(tolower(static_cast<unsigned char>(*text)));
}

char* strdupdelim(const char* begin, const char* end)
{
    // Requires begin <= end: a negative difference would turn into a huge size_t, and the copy
    // would run on to the next NUL.
    return strndup(begin, size_t(end - begin));
}

void Curl_safefree(void* memory)
{
    free(memory);
}

static int FindScheme(const char* url)
{
    for (int scheme = 0; scheme < int(std::size(kSchemes)); scheme++) {
        if (strncasecmp(url, kSchemes[scheme].prefix, strlen(kSchemes[scheme].prefix)) == 0)
            return scheme;
    }
    return -1;
}

// Blanks and control characters would end the request line or add headers; what follows a "#" is not sent.
std::string dl_encode_url(const char* url)
{
    static const char digits[] = "0123456789ABCDEF";
    std::string encoded;
    for (; *url && *url != '#'; url++) {
        const auto letter = static_cast<unsigned char>(*url);
        // Bytes from 0x80 and an existing "%" pass unchanged, so escapes are not escaped twice. A
        // blank, 0x20, becomes "%20".
        if (letter > ' ' && letter != 0x7f)
            encoded += *url;
        else
            encoded.append({'%', digits[letter >> 4], digits[letter & 15]});
    }
    return encoded;
}

// Reads the host at `rest` and moves `rest` past it.
static int ParseHost(const char*& rest, dl_url& url)
{
    const bool literal = *rest == '[';
    const char* begin = literal ? rest + 1 : rest;
    // For "[::1]:80" the host is "::1" and `rest` ends up at ":80"; without brackets the first
    // colon ends the host.
    const char* end = begin + strcspn(begin, literal ? "]" : "/:?");
    if (end == begin || (literal && !*end))
        return Refuse(LIBD_COMMON, DL_ERR_URL, "Invalid Host\n");
    if (literal && !CurrentSettings().useIPv6)
        return Refuse(LIBD_COMMON, DL_ERR_IPV6, "can't use ipv6 when ipv6 is diable\n");
    url.host = strdupdelim(begin, end);
    rest = literal ? end + 1 : end;
    return DL_OK;
}

static int ParsePort(const char*& rest, dl_url& url)
{
    url.port = scheme_default_port(url.scheme);
    if (*rest != ':')
        return DL_OK;
    const char* begin = rest + 1;
    rest = begin + strcspn(begin, "/");
    if (rest == begin)
        return DL_OK;
    url.port = 0;
    for (const char* digit = begin; digit < rest; digit++) {
        url.port = url.port * 10 + (*digit - '0');
        // Checking after each digit keeps the number small however long the text is: "65536" is
        // refused at 6553 * 10 + 6.
        if (!isdigit(static_cast<unsigned char>(*digit)) || url.port > 65535)
            return Refuse(LIBD_COMMON, DL_ERR_URL, "BAD_PORT_NUMBER\n");
    }
    return DL_OK;
}

static int Parse(const char* text, dl_url& url)
{
    url.scheme = FindScheme(text);
    if (url.scheme < 0)
        return Refuse(LIBD_COMMON, DL_ERR_URL, "Invalid URL\n");
    const std::string encoded = dl_encode_url(text);
    // The prefix has the same length in the escaped text, since it contains nothing that gets
    // escaped.
    const char* rest = encoded.c_str() + strlen(kSchemes[url.scheme].prefix);
    if (const int code = ParseHost(rest, url))
        return code;
    if (const int code = ParsePort(rest, url))
        return code;
    if (*rest && *rest != '/')
        return Refuse(LIBD_COMMON, DL_ERR_URL, "Bad file name\n");
    url.path = strdup(*rest ? rest : "/");
    return url.host && url.path ? DL_OK : DL_ERR_MEMORY;
}

dl_url* dl_url_parse(const char* url, const char* user, const char* password, int* code)
{
    // Zeroed, since dl_url_free may have to free it half filled.
    auto* parsed = new dl_url{};
    const int result = Parse(url, *parsed);
    if (code)
        *code = result;
    if (result != DL_OK) {
        dl_url_free(parsed);
        return nullptr;
    }
    parsed->user = user ? strdup(user) : nullptr;
    parsed->password = password ? strdup(password) : nullptr;
    return parsed;
}

void dl_url_free(dl_url* url)
{
    if (!url)
        return;
    for (char* text : {url->host, url->path, url->user, url->password})
        Curl_safefree(text);
    delete url;
}
