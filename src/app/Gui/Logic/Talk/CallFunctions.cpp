#include "absent.h"

#include "CallFunctions.h"

void SetTimer(int& timer)
{
    Absent(__func__);
}

bool CancelTimer(int& timer)
{
    Absent(__func__);
    return {};
}

bool IsAllDigit(const std::string& text)
{
    Absent(__func__);
    return {};
}

bool IsValidIP(const std::string& text)
{
    Absent(__func__);
    return {};
}

void ReplaceChar(std::string& text, char from, char to)
{
    Absent(__func__);
}

void ReplaceSubString(std::string& text, const std::string& from, const std::string& to)
{
    Absent(__func__);
}

void RemoveInvalidChar(std::string& number)
{
    Absent(__func__);
}

std::string HidePSW(const std::string& number)
{
    Absent(__func__);
    return {};
}

void GetSipInfoFromURI(const std::string& uri, std::string& user, std::string& host)
{
    Absent(__func__);
}

std::string FormatSIPNumber(const std::string& number, const std::string& server)
{
    Absent(__func__);
    return {};
}

int GetRand()
{
    Absent(__func__);
    return {};
}

uint32_t GetCurrentTick()
{
    Absent(__func__);
    return {};
}

std::string GetCodeShowInfo(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool VoiceParamCompare(const VOICE_PARAM* a, const VOICE_PARAM* b)
{
    Absent(__func__);
    return {};
}

void PrintVoice(const VOICE_PARAM* param)
{
    Absent(__func__);
}

int NegotiationParamCodec(const VOICE_PARAM* a, const VOICE_PARAM* b, CODEC_TYPE type)
{
    Absent(__func__);
    return {};
}

bool IsSendDigitKey(int key)
{
    Absent(__func__);
    return {};
}

bool IsChannelKeyToExit(int key)
{
    Absent(__func__);
    return {};
}

std::string GetDigitKeyString(int key)
{
    Absent(__func__);
    return {};
}

bool IsCallKey(DssKey_Type type)
{
    Absent(__func__);
    return {};
}
