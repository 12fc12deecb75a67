/*
 * Feeds tables of inputs to the plain helper functions behind a call and compares the results: SIP
 * addresses, masked password digits, the text shown for a failed call and the match between two
 * codec sets. Settings are written with Set first, because the functions take them into account.
 */
#include "CallFunctions.h"
#include <cstring>
#include "CallTest.h"

class CallFunctions : public CallTest {};

TEST_F(CallFunctions, Numbers_become_valid_SIP_addresses)
{
    // Each character of the filter is dropped by itself: (0)55-1ü2 loses (, - and ü but keeps ),
    // which gives 0)5512.
    Set("CallNumFilter", "- (ü");
    // A host in the number wins over the given server. A bare IP address becomes both user and
    // host, with port 5060 if it has none. Without a server 2-00 comes back unfiltered.
    const struct { const char *number, *server, *address; } kRows[] = {
        {"200",                "pbx", "sip:200@pbx"},
        {"(0)55-1ü2",          "pbx", "sip:0)5512@pbx"},
        {"030\u20111\u00a02",    "pbx", "sip:03012@pbx"},
        {"200@10*0*0*1",       "pbx", "sip:200@10.0.0.1"},
        {"sip:2-00@other",     "pbx", "sip:200@other"},
        {"sip:200",            "pbx", "sip:200@pbx"},
        {"2-00",               "",    "2-00"},
        {"@",                  "",    "@"},
        {"10*0*0*1",           "pbx", "sip:10.0.0.1@10.0.0.1:5060"},
        {"10.0.0.1:5070",      "",    "sip:10.0.0.1@10.0.0.1:5070"},
    };
    for (const auto& row : kRows)
        EXPECT_EQ(FormatSIPNumber(row.number, row.server), row.address);
}

TEST_F(CallFunctions, The_optional_trunk_zero_is_removed_from_an_address)
{
    // (0) goes as a whole; dropping just the brackets would leave the wrong number +490301.
    std::string address = "sip:+49(0)301@pbx";
    RemoveInvalidChar(address);
    EXPECT_EQ(address, "sip:+49301@pbx");
}

TEST_F(CallFunctions, Password_digits_are_hidden)
{
    // Masking starts after the prefix and stops at the end of the number, so length 9 hides just
    // the four digits left in 91235.
    const struct { const char *enabled, *prefix, *length, *shown; } kRows[] = {
        {"1", "9", "3", "9***5"},
        {"1", "9", "9", "9****"},
        {"0", "9", "3", "91235"},
        {"1", "8", "3", "91235"},
        {"1", "",  "3", "91235"},
        {"1", "9123567", "3", "91235"},
    };
    for (const auto& row : kRows) {
        Set("EnablePSWDial", row.enabled);
        Set("PSWDialPrefix", row.prefix);
        Set("PSWDialLength", row.length);
        EXPECT_EQ(HidePSW("91235"), row.shown);
    }
}

TEST_F(CallFunctions, A_failed_call_shows_the_most_specific_reason_available)
{
    // The setting counts for 403 alone. A server's own wording beats the built-in text; a standard
    // phrase or an empty reason does not.
    const struct { const char* setting; int status; const char *reason, *shown; } kRows[] = {
        {"Not allowed", 403, "Forbidden", "Not allowed"},
        {"Not allowed", 486, "Busy here", "Busy"},              // the server sent only the standard phrase
        {"",            486, "In a meeting", "In a meeting"},
        {"",            503, "Service Unavailable", "Call failed"},
        {"",            503, "No free trunk", "No free trunk"},
        {"",            403, "Forbidden", "Forbidden"},
        {"Not allowed", 486, "",          "Busy"},
        {"",            499, "",          "Call failed"},
    };
    for (const auto& row : kRows) {
        Set("Code403Info", row.setting);
        msgObject msg(0, 0, row.status, static_cast<int>(strlen(row.reason)), row.reason);      // without a NUL
        EXPECT_EQ(GetCodeShowInfo(msg), row.shown);
    }
}

TEST_F(CallFunctions, Codecs_of_two_calls_are_compared_for_audio_and_video)
{
    VOICE_PARAM audio{};
    audio.audioRemotePort = 4000;
    strcpy(audio.audioEncCodec, "PCMU");
    strcpy(audio.audioDecCodec, "PCMU");
    VOICE_PARAM video = audio, other = audio;
    video.videoLocalPort = 4002;
    strcpy(other.audioEncCodec, "G722");
    const VOICE_PARAM none{};
    // Equal audio gives 2, with video on both sides 3, with video on one side 4. Two empty sets do
    // not match and give 0.
    const struct { const VOICE_PARAM &a, &b; CODEC_TYPE type; int result; } kRows[] = {
        {audio, audio, CODEC_AUDIO, 2},       {audio, other, CODEC_AUDIO, 0},
        {none,  none,  CODEC_AUDIO, 0},       {audio, audio, CODEC_VIDEO, 0},
        {audio, audio, CODEC_AUDIO_VIDEO, 2}, {audio, video, CODEC_AUDIO_VIDEO, 4},
        {video, video, CODEC_AUDIO_VIDEO, 3}, {audio, other, CODEC_AUDIO_VIDEO, 0},
    };
    for (const auto& row : kRows)
        EXPECT_EQ(NegotiationParamCodec(&row.a, &row.b, row.type), row.result);
}
