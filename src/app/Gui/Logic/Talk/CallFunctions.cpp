/*
 * Helpers for the call screens: they clean and format dialled numbers, hide secret digits, explain
 * failed calls, remember numbers for redialling, compare media parameters and interpret keys. Most
 * work on their arguments and read the settings afresh at each call, so a changed setting takes
 * effect at once. SaveCallLogEntry writes the values that LastDialled and LastCaller later turn
 * into a target. HidePSW and VisiblePrefix have to agree on what a masked number looks like.
 */
#include "CallFunctions.h"
#include <algorithm>
#include <climits>
#include <cstring>
#include <list>
#include <random>
#include "CallInfo.h"
#include "CallLog.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "DssKeyTypes.h"
#include "FindRow.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "DialTarget.h"
#include "PhoneNumber.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "UIManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "messageData.h"
#include "threadTimer.h"
#include "trace.h"

void SetTimer(int& timer)
{
    // CancelTimer marks an idle timer with -1, so the value is raised to at least 1 before it is
    // started.
    timer = std::max(timer, 1);
    startTimer(timer);
}

// True only if the timer was marked as running. The mark is reset, so a second call does nothing.
bool CancelTimer(int& timer)
{
    if (timer == -1)
        return false;
    stopTimer(timer);
    timer = -1;
    return true;
}

// Numbers

bool IsAllDigit(const std::string& text) { return text.find_first_not_of("0123456789") == std::string::npos; }

bool IsValidIP(const std::string& text) { return netIsValidIP(text.c_str()); }

void ReplaceChar(std::string& text, char from, char to) { std::replace(text.begin(), text.end(), from, to); }

void ReplaceSubString(std::string& text, const std::string& from, const std::string& to)
{
    text = CommonAPI_TranslateString(text, from, to);
}

// Removes the characters listed in CallNumFilter, but only before an '@', so the host stays
// intact.
void RemoveInvalidChar(std::string& number)
{
    const std::string filter = configParser_GetConfigString("CallNumFilter");
    number = PlainNumber(number);
    for (size_t at = 0; at < number.size() && number[at] != '@';) {
        size_t length = 1;                      // of the UTF-8 character
        // Continuation bytes have the form 10xxxxxx. Counting them in keeps a character of several
        // bytes whole, whether it is kept or removed.
        while (at + length < number.size() && (number[at + length] & 0xC0) == 0x80)
            ++length;
        // The whole character is looked up in the filter. After an erase the position stays,
        // because the next character has moved there; with the filter "-", "12-34" becomes "1234".
        if (filter.find(number.data() + at, 0, length) == std::string::npos)
            at += length;
        else
            number.erase(at, length);
    }
}

// Masks the digits after the prefix: with the prefix "*50" and a length of 4, "*50123456" is shown
// as "*50****56". The result is for display only and can't be dialled.
std::string HidePSW(const std::string& number)
{
    const std::string prefix = configParser_GetConfigString("PSWDialPrefix");
    const int digits = configParser_GetConfigInt("PSWDialLength");
    if (!configParser_GetConfigInt("EnablePSWDial") || prefix.empty() || digits <= 0 || number.find(prefix) != 0)
        return number;
    std::string shown = number;
    // While the number is still being typed, fewer digits than configured may be there; "*5012"
    // gives "*50**".
    const size_t hidden = std::min<size_t>(digits, number.size() - prefix.size());
    return shown.replace(prefix.size(), hidden, hidden, '*');
}

// Recognises a number that HidePSW has already masked and returns its readable part: "*50****56"
// gives "*50", and "*50123456" gives an empty text.
std::string VisiblePrefix(const std::string& number)
{
    const std::string prefix = configParser_GetConfigString("PSWDialPrefix");
    // An unchanged result of HidePSW alone proves nothing, since it is also unchanged when masking
    // is off. The trial with prefix + "0" rules that out, and the size check comes first so that
    // the index is valid.
    const bool hidden = number.size() > prefix.size() && number[prefix.size()] == '*' && HidePSW(number) == number &&
                        HidePSW(prefix + "0") != prefix + "0" && number.compare(0, prefix.size(), prefix) == 0;
    return hidden ? prefix : "";
}

std::string VisibleNumber(const std::string& typed)
{
    // The text is withheld only if both conditions hold; otherwise it comes back as typed.
    return UIManager_IsInPage() && keyGuard_MayBeColleague(typed) ? "" : typed;
}

// compare gives 0 on a match, so the first branch is the one without the scheme. "sips:" doesn't
// match and stays.
static std::string WithoutScheme(const std::string& uri) { return uri.compare(0, 4, "sip:") ? uri : uri.substr(4); }

void GetSipInfoFromURI(const std::string& uri, std::string& user, std::string& host)
{
    const std::string address = WithoutScheme(uri);
    const size_t at = address.find('@');
    // Without an '@' the whole address becomes the user and host keeps its old value, so callers
    // should pass an empty one. "sip:12@host:5070" gives "12" and "host:5070".
    user = address.substr(0, at);
    if (at != std::string::npos)
        host = address.substr(at + 1);
}

bool BeginsEmergencyCall(const std::string& number)
{
    const std::list<std::string> numbers = keyGuard_GetEmergencyNumbers();
    return std::any_of(numbers.begin(), numbers.end(), [&](const std::string& emergency) {
        // Only a true beginning counts: with 112 in the list, "11" matches but "112" doesn't, as
        // it is already complete. An empty number matches any non-empty entry.
        return emergency.size() > number.size() && emergency.compare(0, number.size(), number) == 0;
    });
}

// Not a mere query: a refusal also shows an error to the user, so call it when a call is really
// attempted.
bool MayReach(const std::string& number)
{
    const bool may = keyGuard_MayCall(number);
    if (!may) {
        Error_Info reason{-1, "The phone is locked: only emergency calls."};
        talkUI_UpdateErrorInfo(reason);
    }
    return may;
}

std::string FormatSIPNumber(const std::string& number, const std::string& server)
{
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    // Without both parts this is no full address, so it is tried as an IP address and then as a
    // number at the given server.
    if (user.empty() || host.empty()) {
        std::string address = WithoutScheme(number);
        ReplaceChar(address, '*', '.');         // dots are dialled as "*"
        if (IsValidIP(address)) {
            const size_t port = address.find(':');
            return "sip:" + address.substr(0, port) + "@" + address + (port == std::string::npos ? ":5060" : "");
        }
        if (server.empty())
            return number;
        // Taken from number, not from address, where each '*' has become a dot; a code such as
        // "*72" has to keep its star.
        user = WithoutScheme(number);
        host = server;
    } else {
        ReplaceChar(host, '*', '.');
    }
    // Only the user part is filtered, since the filter could contain characters that the host
    // needs.
    RemoveInvalidChar(user);
    return "sip:" + user + "@" + host;
}

int GetRefuseCode(const char* setting, int otherwise)
{
    const int code = configParser_GetConfigInt(setting);
    // Accepts only SIP's final answers other than success, 300 to 699. A setting of 0 or 200 gives
    // the fallback.
    return code >= 300 && code < 700 ? code : otherwise;
}

int GetRand()
{
    // Seeded once and then kept, so successive calls continue one sequence. Results lie between 11
    // and INT_MAX.
    static std::mt19937 generator{std::random_device{}()};
    return std::uniform_int_distribution<int>(11, INT_MAX)(generator);
}

uint32_t GetCurrentTick()
{
    const time_t now = netGetLocalTime();
    tm t{};
    // gmtime_r applies no time zone, so the fields are those of the time as delivered.
    gmtime_r(&now, &t);
    // Packs the time into 32 bits: 6 for the year, 4 for the month, 5 each for day and hour, 6
    // each for minute and second. A tm_year of 124 gives 24. Later times give larger values until
    // the two-digit year exceeds 63, but the difference of two values is not a number of seconds.
    return static_cast<uint32_t>(t.tm_year % 100) << 26 | (t.tm_mon + 1) << 22 | t.tm_mday << 17 | t.tm_hour << 12 |
           t.tm_min << 6 | t.tm_sec;
}

std::string GetCodeShowInfo(msgObject& msg)
{
    // The phrase in SIP, and the text for the user.
    static const struct { int id; const char *phrase, *text = "Call failed"; } kReasons[] = {
        {400, "Bad Request"},                                 {401, "Unauthorized"},
        {402, "Payment Required"},                            {403, "Forbidden", "Forbidden"},
        {404, "Not Found", "Not found"},                      {405, "Method Not Allowed"},
        {406, "Not Acceptable"},                              {407, "Proxy Authentication Required"},
        {408, "Request Timeout", "No answer"},                {410, "Gone", "Not found"},
        {413, "Request Entity Too Large"},                    {414, "Request-URI Too Long"},
        {415, "Unsupported Media Type"},                      {416, "Unsupported URI Scheme"},
        {420, "Bad Extension"},                               {421, "Extension Required"},
        {423, "Interval Too Brief"},                          {480, "Temporarily Unavailable", "Not available"},
        {481, "Call/Transaction Does Not Exist"},             {482, "Loop Detected"},
        {483, "Too Many Hops"},                               {484, "Address Incomplete", "Number incomplete"},
        {485, "Ambiguous", "Wrong number"},                   {486, "Busy Here", "Busy"},
        {487, "Request Terminated"},                          {488, "Not Acceptable Here"},
        {491, "Request Pending"},                             {493, "Undecipherable"},
        {500, "Server Internal Error"},                       {501, "Not Implemented"},
        {502, "Bad Gateway"},                                 {503, "Service Unavailable"},
        {504, "Server Time-out"},                             {505, "Version Not Supported"},
        {513, "Message Too Large"},                           {600, "Busy Everywhere", "Busy"},
        {603, "Decline", "Declined"},                         {604, "Does Not Exist Anywhere", "Not found"},
        {606, "Not Acceptable"},
    };
    // A configured text for 403 takes precedence over what the server sent.
    const std::string forbidden = msg.lParam == 403 ? configParser_GetConfigString("Code403Info") : "";
    const std::string reason = forbidden.empty() ? textOf(msg) : forbidden;
    const auto* known = FindRow(kReasons, static_cast<int>(msg.lParam));
    // A text from the server is shown unless it merely repeats the standard phrase, in any case of
    // letters. For 486, "Busy Here" becomes "Busy", while "In a meeting" is shown as it is. An
    // unknown code without a text gives "Call failed".
    const bool isTold = !reason.empty() && !(known && strcasecmp(reason.c_str(), known->phrase) == 0);
    return isTold ? reason : known ? known->text : "Call failed";
}

// For the redial and call return keys
static void SaveForRedialKeys(const CallLogAddItemData& log)
{
    // Every type other than an outgoing call is stored for call return.
    const bool out = log.type == CALL_TYPE_OUT;
    const DialTarget party = CallLog_PartyOf(log);
    // The name is kept only for outgoing calls, which is why LastCaller passes an empty one.
    if (out)
        configParser_SetConfigString("RedialName", log.remoteName);
    configParser_SetConfigString(out ? "RedialUser" : "CallReturnUser", log.localUser);
    configParser_SetConfigString(out ? "RedialNumber" : "CallReturnNumber", log.remoteNumber);
    configParser_SetConfigString(out ? "RedialServer" : "CallReturnServer", party.server);
}

void SaveCallLogEntry(const CallLogAddItemData& log)
{
    if (log.type != CALL_TYPE_PARK_NOTIFY)      // nobody has called
        SaveForRedialKeys(log);
    // The redial keys are served above even if the call log is switched off.
    if (configParser_GetConfigInt("SaveCallLogSwitch") == 1)
        CallLog_AddLog(&log);
}

// Builds the target from the settings that SaveForRedialKeys wrote, so both have to use the same
// names.
DialTarget LastDialled()
{
    return PartyOfCall(configParser_GetConfigString("RedialNumber"), configParser_GetConfigString("RedialName"),
                       configParser_GetConfigString("RedialUser"), configParser_GetConfigString("RedialServer"));
}

DialTarget LastCaller()
{
    return PartyOfCall(configParser_GetConfigString("CallReturnNumber"), "",
                       configParser_GetConfigString("CallReturnUser"),
                       configParser_GetConfigString("CallReturnServer"));
}

// Media parameters

bool VoiceParamCompare(const VOICE_PARAM* a, const VOICE_PARAM* b)
{
    constexpr size_t kCompared = sizeof(VOICE_PARAM) - 4;       // the end of the last text is never used
    // Compares bytes, including any padding and whatever follows the end of a text, so both
    // structures have to be filled in the same way, for instance zeroed first. Two null pointers
    // don't count as equal.
    return a && b && memcmp(a, b, kCompared) == 0;
}

// The log tells only whether there is a key, never the key itself.
static const char* IsSet(const char* secret) { return *secret ? "set" : "none"; }

void PrintVoice(const VOICE_PARAM* param)
{
    if (!param) {
        etlErrorMessage(false, __FILE__, __LINE__, "no voice parameters");
        return;
    }
    const VOICE_PARAM& p = *param;
    // The precision in formats such as %.48s limits how much is read, even if a text has no
    // terminating zero.
    app_log(MODULE_TALK, 6, "[TALK] voice: local %.48s, DTMF payload %d\n", p.localIP, p.dtmfPayload);
    app_log(MODULE_TALK, 6, "[TALK] audio: port %d, RTCP %d, far end %.48s:%d, RTCP %d, sends %.16s (%d) %.100s, "
            "gets %.16s (%d) %.100s, packet %d ms, bandwidth %d, %d, direction %d, SRTP %s, %s\n",
            p.audioLocalPort, p.audioLocalRtcpPort, p.audioRemoteIP, p.audioRemotePort, p.audioRemoteRtcpPort,
            p.audioEncCodec, p.audioEncPayload, p.audioEncParam, p.audioDecCodec, p.audioDecPayload, p.audioDecParam,
            p.audioRate, p.audioLocalBandwidth, p.audioRemoteBandwidth, p.audioDirection, IsSet(p.audioSrtpEnc),
            IsSet(p.audioSrtpDec));
    // A call without video ports gets no second line.
    if (!p.videoLocalPort && !p.videoRemotePort)
        return;
    app_log(MODULE_TALK, 6, "[TALK] video: port %d, RTCP %d, far end %.48s:%d, RTCP %d, sends %.16s (%d) %.100s, "
            "gets %.16s (%d) %.100s, rate %d, bandwidth %d, %d, direction %d, SRTP %s, %s\n",
            p.videoLocalPort, p.videoLocalRtcpPort, p.videoRemoteIP, p.videoRemotePort, p.videoRemoteRtcpPort,
            p.videoEncCodec, p.videoEncPayload, p.videoEncParam, p.videoDecCodec, p.videoDecPayload, p.videoDecParam,
            p.videoRate, p.videoLocalBandwidth, p.videoRemoteBandwidth, p.videoDirection, IsSet(p.videoSrtpEnc),
            IsSet(p.videoSrtpDec));
}

// One port is enough, so a stream that only one side has set up so far also counts.
static bool HasAudio(const VOICE_PARAM& p) { return p.audioRemotePort || p.audioLocalPort; }
static bool HasVideo(const VOICE_PARAM& p) { return p.videoRemotePort || p.videoLocalPort; }

static int CompareAudio(const VOICE_PARAM& a, const VOICE_PARAM& b)
{
    // Payload and codec have to agree in both directions. Two sides without audio are not the same
    // and give 0.
    const bool same = HasAudio(a) && HasAudio(b) && a.audioDecPayload == b.audioDecPayload &&
                      a.audioEncPayload == b.audioEncPayload && textOf(a.audioDecCodec) == textOf(b.audioDecCodec) &&
                      textOf(a.audioEncCodec) == textOf(b.audioEncCodec);
    return same ? 2 : 0;
}

static int CompareVideo(const VOICE_PARAM& a, const VOICE_PARAM& b)
{
    // Video on one side only means that it was added or removed, which has its own result of 4.
    // Otherwise 3 stands for the same video, and 0 for different video or none on either side.
    if (HasVideo(a) != HasVideo(b))
        return 4;
    const bool same = HasVideo(a) && a.videoDecPayload == b.videoDecPayload && a.videoEncPayload == b.videoEncPayload &&
                      textOf(a.videoDecCodec) == textOf(b.videoDecCodec) &&
                      textOf(a.videoEncCodec) == textOf(b.videoEncCodec);
    return same ? 3 : 0;
}

// Results are 0 for no match or a null pointer, 2 for the same audio, 3 for the same video and 4
// for video on one side only.
int NegotiationParamCodec(const VOICE_PARAM* a, const VOICE_PARAM* b, CODEC_TYPE type)
{
    if (!a || !b)
        return 0;
    if (type == CODEC_VIDEO)
        return CompareVideo(*a, *b);
    const int audio = CompareAudio(*a, *b);
    // When both streams are asked for, differing audio decides at once and video isn't looked at.
    if (type == CODEC_AUDIO || audio != 2)
        return audio;
    const int video = CompareVideo(*a, *b);
    // With matching audio, 3 or 4 from the video takes precedence. If neither side has video, or
    // the video differs, the audio's 2 remains.
    return video ? video : audio;
}

// Keys

bool IsSendDigitKey(int key)
{
    const int sendKey = configParser_GetConfigInt("KeyAsSendSwitch");
    // The setting selects one key at most: 1 for '#', 2 for '*'; with other values neither sends.
    return (key == '#' && sendKey == 1) || (key == '*' && sendKey == 2);
}

bool IsChannelKeyToExit(int key)
{
    // The hands-free and on-hook keys count as an exit only if neither hands-free nor handset is
    // active any more.
    const bool noneActive = !voice_GetHandfreeStatus() && !voice_GetHandsetStatus();
    const bool onHeadset = voice_GetCurrentChannel() == CHANNEL_HEADSET;
    switch (key) {
        case PHONE_KEY_HANDFREE:
            return noneActive;
        case PHONE_KEY_ON_HOOK:
            return !voice_IsCallCenterMode() && noneActive && !onHeadset;
        case PHONE_KEY_EHS_CLOSE:
            // The reverse of the on-hook key: this one counts only while the headset is the
            // current channel.
            return !voice_IsCallCenterMode() && onHeadset;
        default:
            return false;
    }
}

std::string GetDigitKeyString(int key)
{
    // The same key can give different characters, depending on the input method set for dialling.
    return talkUI_GetInputChar(configParser_GetConfigString("DialingIMEName").c_str(), key);
}

bool IsCallKey(DssKey_Type type) { return HasTrait(type, CALLS); }
