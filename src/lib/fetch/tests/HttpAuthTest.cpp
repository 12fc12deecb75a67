#include <gmock/gmock.h>
#include "Http/HttpAuth.h"

using testing::HasSubstr;
using testing::Not;

static AuthState StateOf(const std::string& user, const std::string& password)
{
    AuthState state;
    state.server.user = user;
    state.server.password = password;
    return state;
}

TEST(HttpAuth, Basic_answers_with_user_and_password)
{
    AuthState state = StateOf("Aladdin", "open sesame");
    EXPECT_EQ(Curl_output_auth(state, 0, "GET", "/"), ANSWER_NO_SCHEME);
    EXPECT_EQ(Curl_input_auth(state, 0, " basic realm=\"x\""), CHALLENGE_USABLE);
    EXPECT_EQ(Curl_output_auth(state, 0, "GET", "/"), ANSWER_BUILT);
    EXPECT_EQ(state.server.answer, "Authorization: Basic QWxhZGRpbjpvcGVuIHNlc2FtZQ==\r\n");
}

TEST(HttpAuth, Digest_answers_as_in_RFC_2617)
{
    AuthState state = StateOf("Mufasa", "Circle Of Life");
    ASSERT_EQ(
        Curl_input_auth(state, 0,
                        "Digest realm=\"testrealm@host.com\", qop=\"auth,auth-int\", "
                        "nonce=\"dcd98b7102dd2f0e8b11d0f600bfb0c093\", opaque=\"5ccc069c403ebaf9f0171e9517f40e41\""),
        CHALLENGE_USABLE);
    state.server.digest.cnonce = "0a4f113b";
    ASSERT_EQ(Curl_output_auth(state, 0, "GET", "/dir/index.html"), ANSWER_BUILT);
    EXPECT_EQ(
        state.server.answer,
        "Authorization: Digest username=\"Mufasa\", realm=\"testrealm@host.com\", "
        "nonce=\"dcd98b7102dd2f0e8b11d0f600bfb0c093\", uri=\"/dir/index.html\", cnonce=\"0a4f113b\", nc=00000001, "
        "qop=\"auth\", response=\"6629fae49393a05397450978507c4ef1\", opaque=\"5ccc069c403ebaf9f0171e9517f40e41\"\r\n");
    ASSERT_EQ(Curl_output_auth(state, 0, "GET", "/dir/index.html"), ANSWER_BUILT);
    EXPECT_THAT(state.server.answer, HasSubstr("nc=00000002"));

    state.server.digest.session = true;
    state.server.digest.nc = 1;
    ASSERT_EQ(Curl_output_auth(state, 0, "GET", "/dir/index.html"), ANSWER_BUILT);
    EXPECT_THAT(state.server.answer, HasSubstr("response=\"8e3825c57e897f5a0dec6c2d4e5059d0\""));
}

TEST(HttpAuth, A_Digest_user_may_contain_quotes_and_backslashes)
{
    AuthState state = StateOf("DOMAIN\\a\"b", "secret");
    Curl_input_auth(state, 0, "Digest realm=\"r\", nonce=\"n\"");
    ASSERT_EQ(Curl_output_auth(state, 0, "GET", "/"), ANSWER_BUILT);
    EXPECT_THAT(state.server.answer, HasSubstr("username=\"DOMAIN\\\\a\\\"b\", realm"));
}

TEST(HttpAuth, Selects_a_supported_qop_or_refuses_the_challenge)
{
    const struct {
        const char* challenge;
        int result;
        const char* qop;
    } cases[] = {
        {"Digest nonce=\"n\", qop=\"auth-int, auth\"", CHALLENGE_USABLE, "auth"},
        {"Digest nonce=\"n\", qop=\"auth-int\"", CHALLENGE_USABLE, "auth-int"},
        {"Digest nonce=\"n\", qop=\"token\"", CHALLENGE_USABLE, ""},
        {"Digest qop=auth-int,auth, nonce=\"n\", realm=\"\"", CHALLENGE_USABLE, "auth"},
        {"Digest nonce=n,qop=auth-int,auth", CHALLENGE_USABLE, "auth"},
        {"Digest nonce=n, algorithm=MD5-sess, stale=TRUE", CHALLENGE_USABLE, ""},
        {"Digest nonce=n , algorithm=MD5 , qop=auth", CHALLENGE_USABLE, "auth"},
        {"Digest nonce=\"n\", algorithm=SHA-256", CHALLENGE_OTHER_ALGORITHM, ""},
        {"Digest realm=\"x\"", CHALLENGE_WITHOUT_NONCE, ""},
        {"Digest nonce=\"", CHALLENGE_WITHOUT_NONCE, ""},
        {"Negotiate", CHALLENGE_OTHER_SCHEME, ""},
        {"", CHALLENGE_OTHER_SCHEME, ""},
    };
    for (const auto& each : cases) {
        AuthState state;
        EXPECT_EQ(Curl_input_auth(state, 0, each.challenge), each.result) << each.challenge;
        EXPECT_EQ(state.server.digest.qop, each.qop) << each.challenge;
    }
}

TEST(HttpAuth, Each_challenge_gets_a_new_client_nonce)
{
    AuthState first, second;
    for (AuthState* state : {&first, &second}) {
        Curl_input_auth(*state, 0, "Digest nonce=\"n\", qop=\"auth\"");
        Curl_output_auth(*state, 0, "GET", "/");
    }
    EXPECT_NE(first.server.digest.cnonce, second.server.digest.cnonce);
}
