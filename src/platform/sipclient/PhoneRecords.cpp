#include "PhoneRecords.h"

#include "CommonAPI.h"
#include "RtpEcho.h"
#include "messages.h"
#include "standinMessages.h"

namespace {

// Truncates the text to the size of the field, without splitting a character.
template <size_t Size>
void Fill(char (&field)[Size], const std::string& text)
{
    CommonAPI_CutText(text, Size - 1).copy(field, Size - 1);
}

void FillUser(sipua_user_info_t& user, const Party& party)
{
    Fill(user.display, party.name);
    Fill(user.user, party.number);
    Fill(user.server, party.host);
}

}

std::string VoiceParameters(const Call& call)
{
    VOICE_PARAM voice{};
    Fill(voice.localIP, "127.0.0.1");
    Fill(voice.audioRemoteIP, "127.0.0.1");
    voice.audioLocalPort = GetRtpEchoPort() + 10 + 2 * (call.count % 100);
    voice.audioRemotePort = GetRtpEchoPort();
    Fill(voice.audioEncCodec, "PCMU");
    Fill(voice.audioDecCodec, "PCMU");
    voice.audioRate = 20;
    voice.dtmfPayload = 101;
    return BytesOf(voice);
}

std::string UserRecord(const Party& party)
{
    sipua_user_info_t user{};
    FillUser(user, party);
    return BytesOf(user);
}

std::string CallerRecord(const Party& party, const CallerDetails& details)
{
    sipua_ext_user_info_t caller{};
    FillUser(caller, party);
    Fill(caller.answerInfo, details.answerInfo);
    Fill(caller.ringInfo, details.ring);
    Fill(caller.urlKind, details.ringUrl.empty() ? "" : "Alert-Info");
    Fill(caller.urls, details.ringUrl.empty() ? details.picture : WithNul(details.ringUrl) + details.picture);
    Fill(caller.alertText, details.alertText);
    Fill(caller.forwarderDisplay, details.forwarderName);
    Fill(caller.forwarderNumber, details.forwarder);
    caller.hasPicture = !details.picture.empty();
    caller.skipForward = details.skipsForward == "1";
    return BytesOf(caller);
}
