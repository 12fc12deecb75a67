/*
 * Parses a Basic or Digest challenge into one side of an AuthState and builds the matching header
 * line from it. The order is Curl_input_auth, then the caller's user and password, then
 * Curl_output_auth, which picks the scheme that the challenge left behind. The nonce, cnonce and
 * counter stay in the side between answers, so one challenge can serve several requests until the
 * next one replaces them. The parser works on string views that it shortens from the front as it
 * goes.
 */
#include "HttpAuth.h"
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <strings.h>
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <vector>
#include "Md5.h"

static const size_t kLongestLogin = 511; // user, colon and password of a Basic answer

static bool SameText(std::string_view one, std::string_view other)
{
    // The sizes are compared first because views have no terminating zero, and strncasecmp could
    // otherwise read past the shorter one.
    return one.size() == other.size() && strncasecmp(one.data(), other.data(), one.size()) == 0;
}

static bool StartsWith(std::string_view text, std::string_view start)
{
    return SameText(text.substr(0, start.size()), start);
}

static void SkipBlanks(std::string_view& text)
{
    // isspace is undefined for negative values, which a plain char above 127 may have.
    while (!text.empty() && isspace(static_cast<unsigned char>(text.front())))
        text.remove_prefix(1);
}

static std::string_view Take(std::string_view& text, size_t length)
{
    // A length of npos takes all the rest, so callers can pass the result of a find unchecked.
    const std::string_view taken = text.substr(0, length);
    text.remove_prefix(taken.size());
    return taken;
}

static void SkipSeparator(std::string_view& text)
{
    // Every part is optional: the closing quote that TakeParameter leaves behind, blanks, one
    // comma, more blanks.
    if (!text.empty() && text.front() == '"')
        text.remove_prefix(1);
    SkipBlanks(text);
    if (!text.empty() && text.front() == ',')
        text.remove_prefix(1);
    SkipBlanks(text);
}

void get_all_qop_content(std::string_view& challenge, std::string_view name, std::string& value)
{
    if (!SameText(name, "qop"))
        return;
    for (;;) {
        // Works on a copy and commits it only once an item is accepted. With value "auth" and the
        // challenge at `,auth-int, nonce="x"`, the first round makes value "auth,auth-int". The
        // second sees an equals sign and returns, so nonce is still there for the next
        // TakeParameter.
        std::string_view rest = challenge;
        SkipSeparator(rest);
        const std::string_view item = Take(rest, rest.find(','));
        if (item.empty() || item.find('=') != item.npos)
            return;
        value.append(",").append(item);
        challenge = rest;
    }
}

// Takes the next name="value" or name=value.
static bool TakeParameter(std::string_view& challenge, std::string& name, std::string& value)
{
    const size_t equals = challenge.find('=');
    // An empty name or a rest without an equals sign ends the list; ParseDigest then judges what
    // it has.
    if (equals == 0 || equals == challenge.npos)
        return false;
    name = Take(challenge, equals);
    challenge.remove_prefix(1);
    if (!challenge.empty() && challenge.front() == '"') {
        challenge.remove_prefix(1);
        value = Take(challenge, challenge.find('"'));
    } else {
        value = Take(challenge, challenge.find_first_of("\r\n,"));
        // For a value of blanks only, npos + 1 wraps to 0 and the whole value is erased.
        value.erase(value.find_last_not_of(" \t") + 1);
        get_all_qop_content(challenge, name, value);
    }
    SkipSeparator(challenge);
    return true;
}

static std::string SelectQop(std::string_view offered)
{
    // "auth" wins wherever it stands, so "auth-int,auth" gives "auth". Unknown items are passed
    // over, and if nothing is known the result is empty and the answer goes without a qop.
    std::string chosen;
    while (!offered.empty()) {
        std::string_view item = Take(offered, offered.find(','));
        SkipSeparator(offered);
        SkipBlanks(item);
        item = item.substr(0, item.find_last_not_of(" \t") + 1);
        if (SameText(item, "auth"))
            return "auth";
        if (SameText(item, "auth-int"))
            chosen = "auth-int";
    }
    return chosen;
}

static int ParseDigest(std::string_view text, DigestChallenge& challenge)
{
    std::string name, value;
    while (TakeParameter(text, name, value)) {
        if (SameText(name, "nonce")) {
            challenge.nonce = value;
        } else if (SameText(name, "realm")) {
            challenge.realm = value;
        } else if (SameText(name, "opaque")) {
            challenge.opaque = value;
        } else if (SameText(name, "stale") && SameText(value, "true")) {
            challenge.stale = true;
            challenge.nc = 1;
        } else if (SameText(name, "qop")) {
            challenge.qop = SelectQop(value);
        } else if (SameText(name, "algorithm")) {
            // Kept as the server wrote it, since the answer repeats it. An unknown algorithm ends
            // the parsing at once.
            challenge.algorithm = value;
            challenge.session = SameText(value, "MD5-sess");
            if (!challenge.session && !SameText(value, "MD5"))
                return CHALLENGE_OTHER_ALGORITHM;
        }
    }
    return challenge.nonce.empty() ? CHALLENGE_WITHOUT_NONCE : CHALLENGE_USABLE;
}

void Curl_digest_cleanup_one(DigestChallenge& challenge)
{
    challenge = {};
}

int Curl_input_auth(AuthState& state, int proxy, const char* challenge)
{
    AuthSide& side = proxy ? state.proxy : state.server;
    // Reset before parsing, so that a refused challenge doesn't leave an earlier scheme or answer
    // in force. The user and password stay.
    side.scheme = AUTH_NONE;
    side.done = false;
    std::string_view text = challenge;
    SkipBlanks(text);
    if (StartsWith(text, "Basic")) {
        side.scheme = AUTH_BASIC;
        return CHALLENGE_USABLE;
    }
    if (!StartsWith(text, "Digest"))
        return CHALLENGE_OTHER_SCHEME;
    side.scheme = AUTH_DIGEST;
    text.remove_prefix(6);
    SkipBlanks(text);
    // The old cnonce and counter belong to the old nonce. Without them, the next answer draws a
    // new cnonce and counts from 1.
    Curl_digest_cleanup_one(side.digest);
    return ParseDigest(text, side.digest);
}

static std::string Base64(std::string_view data)
{
    // Four characters for each started group of three bytes, and one for the zero that
    // EVP_EncodeBlock appends but doesn't count. Five bytes need 4 * 2 + 1 = 9.
    std::vector<unsigned char> encoded(4 * (data.size() / 3 + 1) + 1);
    const int length =
        EVP_EncodeBlock(encoded.data(), reinterpret_cast<const unsigned char*>(data.data()), int(data.size()));
    return {encoded.begin(), encoded.begin() + length};
}

static std::string Quoted(std::string_view name, std::string_view value)
{
    return std::string(name).append("=\"").append(value).append("\"");
}

// A quote would end the user's name, and the backslash of "DOMAIN\\user" would vanish.
static std::string Escaped(std::string_view text)
{
    std::string escaped;
    for (const char letter : text) {
        if (letter == '"' || letter == '\\')
            escaped += '\\';
        escaped += letter;
    }
    return escaped;
}

static int Answer(AuthSide& side, int proxy, const std::string& value)
{
    side.answer = (proxy ? "Proxy-Authorization: " : "Authorization: ") + value + "\r\n";
    side.done = true;
    return ANSWER_BUILT;
}

static std::string RandomText()
{
    // 18 is a multiple of 3, so the text has 24 characters and no "=" padding.
    std::string bytes(18, '\0');
    // Only 1 means success. The empty string tells Curl_output_digest to give up rather than send
    // a predictable cnonce.
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) != 1)
        return "";
    return Base64(bytes);
}

// The response to a challenge. `counted` is "NC:CNONCE:QOP:" if the challenge has a qop, else empty.
static std::string DigestResponse(const AuthSide& side, const std::string& counted, const char* method, const char* uri)
{
    const DigestChallenge& digest = side.digest;
    std::string login = CMd5::Of(side.user + ":" + digest.realm + ":" + side.password);
    // MD5-sess mixes both nonces into the login hash, so the cnonce has to be set before this
    // call.
    if (digest.session)
        login = CMd5::Of(login + ":" + digest.nonce + ":" + digest.cnonce);
    const std::string request = CMd5::Of(std::string(method) + ":" + uri);
    return CMd5::Of(login + ":" + digest.nonce + ":" + counted + request);
}

int Curl_output_digest(AuthState& state, int proxy, const char* method, const char* uri)
{
    AuthSide& side = proxy ? state.proxy : state.server;
    DigestChallenge& digest = side.digest;
    digest.nc = std::max(digest.nc, 1u);
    if (digest.cnonce.empty())
        digest.cnonce = RandomText();
    if (digest.cnonce.empty())
        return ANSWER_FAILED;

    // The name is escaped only here, for the quoted string; DigestResponse hashes it as it is.
    std::string line = Quoted("username", Escaped(side.user)) + ", " + Quoted("realm", digest.realm) + ", " +
                       Quoted("nonce", digest.nonce) + ", " + Quoted("uri", uri) + ", ";
    std::string counted;
    if (!digest.qop.empty()) {
        // Eight hexadecimal digits and the final zero: a count of 26 becomes "0000001a".
        char nc[9];
        snprintf(nc, sizeof nc, "%08x", digest.nc);
        // The hash and the header must carry the same count, cnonce and qop, because the server
        // recomputes the response from the header.
        counted = nc + (":" + digest.cnonce) + ":" + digest.qop + ":";
        line += Quoted("cnonce", digest.cnonce) + ", nc=" + nc + ", " + Quoted("qop", digest.qop) + ", ";
    }
    line += Quoted("response", DigestResponse(side, counted, method, uri));
    if (digest.qop == "auth")
        digest.nc++;
    if (!digest.opaque.empty())
        line += ", " + Quoted("opaque", digest.opaque);
    if (!digest.algorithm.empty())
        line += ", " + Quoted("algorithm", digest.algorithm);
    return Answer(side, proxy, "Digest " + line);
}

int Curl_output_auth(AuthState& state, int proxy, const char* method, const char* uri)
{
    AuthSide& side = proxy ? state.proxy : state.server;
    if (side.scheme == AUTH_DIGEST)
        return Curl_output_digest(state, proxy, method, uri);
    // Also the result if no challenge was parsed before.
    if (side.scheme != AUTH_BASIC)
        return ANSWER_NO_SCHEME;
    const std::string login = (side.user + ":" + side.password).substr(0, kLongestLogin);
    return Answer(side, proxy, "Basic " + Base64(login));
}
