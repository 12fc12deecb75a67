// Answers to the challenges of servers and proxies, Basic and Digest (RFC 2617).
#pragma once
#include <string>
#include <string_view>

enum AUTH_SCHEME { AUTH_NONE = 0, AUTH_BASIC = 1, AUTH_DIGEST = 2 };

enum AUTH_CHALLENGE {
    CHALLENGE_OTHER_SCHEME = 0,
    CHALLENGE_WITHOUT_NONCE = 1,
    CHALLENGE_OTHER_ALGORITHM = 2,
    CHALLENGE_NO_MEMORY = 3,
    CHALLENGE_USABLE = 4,
};

enum AUTH_ANSWER { ANSWER_BUILT = 0, ANSWER_NO_SCHEME = 2, ANSWER_FAILED = 27 };

struct DigestChallenge {
    std::string nonce, cnonce, realm;
    bool session = false; // algorithm MD5-sess
    bool stale = false;
    std::string opaque, qop, algorithm;
    unsigned nc = 0;
};

struct AuthSide {
    int scheme = AUTH_NONE;
    DigestChallenge digest;
    bool done = false;  // there is an answer:
    std::string answer; // a header line with its CR LF
    std::string user, password;
};

struct AuthState {
    AuthSide server, proxy;
};

int Curl_input_auth(AuthState& state, int proxy, const char* challenge);
int Curl_output_auth(AuthState& state, int proxy, const char* method, const char* uri);
int Curl_output_digest(AuthState& state, int proxy, const char* method, const char* uri);
void Curl_digest_cleanup_one(DigestChallenge& challenge);

// Moves the items after the first comma of an unquoted list from the challenge to the end of value.
void get_all_qop_content(std::string_view& challenge, std::string_view name, std::string& value);
