// Requests to the line's thread in the SIP client.
#include "Account.h"
#include "DeviceLib.h"
#include "configParser.h"
#include "etlMessage.h"

bool CAccount::PostSIPClientThreadMsg(int msg, unsigned wParam, int lParam) const
{
    return PostSIPClientThreadMsgEx(msg, wParam, lParam, 0, nullptr);
}

// Looks the thread up by name for each message and releases the handle before returning, so no
// handle is left to go stale if the thread restarts. True means only that the message was posted;
// the outcome of the request arrives later as an event.
bool CAccount::PostSIPClientThreadMsgEx(int msg, unsigned wParam, int lParam, int size, const void* data) const
{
    chThreadRemote thread;
    if (!thread.CreateRemoteThread(m_threadName.c_str()))
        return false;
    const bool posted = thread.PostThreadMsgEx(msg, wParam, lParam, size, data);
    thread.DestroyRemoteThread();
    return posted;
}

// "200@fe80::1" becomes "200@[fe80::1]".
static std::string WithBrackets(const std::string& target)
{
    // Everything after the first @ has to be an IPv6 address. A target without an @ or with a host
    // name is returned unchanged.
    const size_t at = target.find('@');
    if (at == std::string::npos || !netIsValidIPV6(target.c_str() + at + 1))
        return target;
    return target.substr(0, at) + "@[" + target.substr(at + 1) + "]";
}

// Counts the closing NUL, so that the receiver gets a complete C string: "200@a" is sent as 6
// bytes.
static int SizeWithNul(const std::string& text) { return static_cast<int>(text.size()) + 1; }

void CAccount::RefreshAccountState() const
{
    // Special lines have no registration to renew, and a disabled line must not be registered by a
    // refresh.
    if (!IsSpecialAccount() && m_state != LINE_DISABLED)
        PostSIPClientThreadMsg(SIP_REQ_REGISTER, m_accountId, 0);
}

bool CAccount::CallInvite(int callId, CALL_AV_TYPE type, int flags, const std::string& target) const
{
    const std::string address = WithBrackets(target);
    // Mode and flags share one number: a video call without flags sends 2.
    return PostSIPClientThreadMsgEx(SIP_REQ_INVITE, callId, type + flags, SizeWithNul(address), address.c_str());
}

bool CAccount::AcceptCall(int callId, CALL_AV_TYPE type) const
{
    if (type == CALL_AV_DEFAULT)
        type = GetDefaultCallMode();
    // Anything other than the two audio modes is answered with video, so a mode added later would
    // count as video too.
    const bool video = type != CALL_AV_AUDIO && type != CALL_AV_AUDIO_ONLY;
    return PostSIPClientThreadMsg(SIP_REQ_ACCEPT, callId, video);
}

bool CAccount::RefuseCall(int callId) const { return PostSIPClientThreadMsg(SIP_REQ_REFUSE, callId, 0); }
bool CAccount::CallHangUp(int callId) const { return PostSIPClientThreadMsg(SIP_REQ_HANG_UP, callId, 0); }
bool CAccount::SendOEMFlash(int callId) const { return PostSIPClientThreadMsg(SIP_REQ_FLASH, callId, 0); }
bool CAccount::ControlAD(int callId, bool on) const { return PostSIPClientThreadMsg(SIP_REQ_AD, callId, on); }

bool CAccount::ControlVideoType(int callId, int type) const
{
    return PostSIPClientThreadMsg(SIP_REQ_VIDEO_TYPE, callId, type);
}

bool CAccount::SetHold(int callId, bool hold, bool second) const
{
    // Bit 0 is the hold and bit 1 the second flag: holding with second set sends 3, resuming with
    // it sends 2.
    return PostSIPClientThreadMsg(SIP_REQ_HOLD, callId, (hold ? 1 : 0) | (second ? 2 : 0));
}

// SIP lines get the number of the DTMF event, the PSTN line gets the character itself.
bool CAccount::SendDTMF(int callId, int key) const
{
    constexpr char kKeys[] = "0123456789*#ABCD";
    // Key 0 has to be excluded, because strchr would find the closing NUL and return 16. On a SIP
    // line '5' becomes 5, '*' 10, '#' 11 and 'D' 15. A character outside the table, such as a
    // small 'a', is sent as it is.
    const char* found = key > 0 && key < 128 ? strchr(kKeys, key) : nullptr;
    const int code = found && !IsPSTNAccount() ? static_cast<int>(found - kKeys) : key;
    return PostSIPClientThreadMsg(SIP_REQ_DTMF, callId, code);
}

bool CAccount::SendIFrameRequest(int callId) const
{
    // Travels as a DTMF request, with a number above the 0 to 15 of the keys. The data is sent
    // without a closing NUL, unlike the addresses.
    constexpr int kIFrameRequest = 20;
    const std::string data = configParser_GetConfigString("IFrameData");
    return PostSIPClientThreadMsgEx(SIP_REQ_DTMF, callId, kIFrameRequest, static_cast<int>(data.size()), data.data());
}

bool CAccount::RequestTransfer(int callId, int targetCallId, const std::string& target) const
{
    const std::string address = WithBrackets(target);
    return PostSIPClientThreadMsgEx(SIP_REQ_TRANSFER, callId, targetCallId, SizeWithNul(address), address.c_str());
}

bool CAccount::RequestForward(int callId, const std::string& target) const
{
    // A forward has no second call, so the number that carries the target call in a transfer is 0
    // here.
    const std::string address = WithBrackets(target);
    return PostSIPClientThreadMsgEx(SIP_REQ_FORWARD, callId, 0, SizeWithNul(address), address.c_str());
}

bool CAccount::SendTextMessage(const char* target, const char* text) const
{
    if (!target || !text)
        return false;
    // One message carries one block of data, so both strings are joined and their lengths tell
    // where to split. "hi" to "200" is sent as "hi200" with 2 and 3, and a size of 6 with the NUL.
    const std::string joined = std::string(text) + target;
    return PostSIPClientThreadMsgEx(SIP_REQ_TEXT_MESSAGE, strlen(text), static_cast<int>(strlen(target)),
                                    SizeWithNul(joined), joined.c_str());
}

bool CAccount::SendInfoRequest(int callId, int size, const void* data) const
{
    return PostSIPClientThreadMsgEx(SIP_REQ_INFO, callId, 0, size, data);
}
