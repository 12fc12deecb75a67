// One telephone line: a SIP account, or the PSTN line. GUI thread.
//
// Each function reads its setting anew, so a change takes effect at once. Requests go to the line's thread in the SIP
// client, which answers by events; false only means that there is no such thread.
#pragma once
#include <cstdint>
#include <string>
#include "messages.h"

// CallInvite adds this value to its flags and posts the sum, so the numbers are part of the
// request and must not be renumbered. AcceptCall replaces CALL_AV_DEFAULT with the line's
// GetDefaultCallMode.
enum CALL_AV_TYPE : int { CALL_AV_DEFAULT = -1, CALL_AV_AUDIO = 1, CALL_AV_VIDEO = 2, CALL_AV_AUDIO_ONLY = 3 };

enum BLA_TYPE : int { BLA_NONE, BLA_APPEARANCES, BLA_ONE_NUMBER };      // of a shared line
enum CONF_TYPE : int { CONF_ON_PHONE = 0, CONF_ON_SERVER = 2 };
enum DTMF_TYPE : int { DTMF_IN_VOICE, DTMF_RTP_EVENTS, DTMF_SIP_INFO, DTMF_RTP_EVENTS_AND_SIP_INFO };

// Differs from -1, the id of an account that is not loaded yet. Being negative, it also fails the
// manager's slot check, so a lookup by this id finds nothing there.
constexpr int PSTN_ACCOUNT = -2;

// A plain value that the manager copies into its slots and into the lists it hands out. A change
// to a copy does not reach the manager's record, so state has to be set through the manager's
// pointers.
class CAccount {
public:
    // With id -1, takes the id from the path: 3 from "…/sipAccount3.cfg". False if the path has none.
    bool LoadAccountFromConfig(const char* path, int id);
    bool LoadAccountFromPSTN();
    void PrintAccoutInfo() const;

    // State
    int GetAccountId() const { return m_accountId; }
    LINE_STATE GetAccountState() const { return m_state; }
    void SetAccountState(LINE_STATE state);                     // announces a new state
    // After loading a line the manager passes the line's current state as the old one, so old and
    // new may be equal here.
    void NotifyAccountStatusChanged(LINE_STATE old) const;
    // May leave the line in a state other than the reported one: the manager reads GetAccountState
    // again afterwards instead of relying on what it passed in.
    bool LineStateChange(LINE_STATE state, const std::string& data);    // a report of the SIP client
    void SendActionURL(LINE_STATE state) const;
    int GetRegisterFailId() const { return m_failId; }
    const std::string& GetRegisterFailInfo() const { return m_failInfo; }
    // The default line carries LINE_DEFAULT in place of LINE_REGISTERED, so a test for
    // LINE_REGISTERED alone would miss it.
    bool IsAccountUsable() const { return m_state == LINE_REGISTERED || m_state == LINE_DEFAULT; }
    bool IsPSTNAccount() const { return m_accountId == PSTN_ACCOUNT || m_pstn; }
    // Special lines do not register with a server: RefreshAccountState skips them, and the
    // manager's search for a new default passes over them.
    bool IsSpecialAccount() const { return IsPSTNAccount() || IsDirectIPAccount(); }
    const std::string& GetServerName() const { return m_serverName; }
    void SetServerName(const char* name);
    const std::string& GetLineThreadName() const { return m_threadName; }
    unsigned GetUnReadVoiceMailCount() const { return m_unread; }
    void SetUnReadVoiceMailCount(unsigned count) { m_unread = count; }
    // Compares whole strings, so a new user name or a new server both count as another mailbox.
    // The manager asks this on a reload to decide whether the old message counts still apply.
    bool HasMailboxOf(const CAccount& other) const { return m_mailbox == other.m_mailbox; }
    unsigned GetReadedVoiceMailCount() const { return m_read; }
    void SetReadedVoiceMailCount(unsigned count) { m_read = count; }
    bool GetSyncSubscribeResult() const { return m_syncSubscribed; }
    void SetSyncSubscribeResult(bool result) { m_syncSubscribed = result; }

    // Settings
    bool GetHotelingSwitch() const;
    bool GetACDSwitch() const;
    bool IsSaveMissCallLog() const;
    bool IsTLSEncrypt() const;
    CONF_TYPE GetConfType() const;
    BLA_TYPE GetBLAType() const;
    CALL_AV_TYPE GetDefaultCallMode() const;
    DTMF_TYPE GetDTMFType() const;
    bool IsOpenLocalVideo() const;
    bool IsAutoAnswerEnable() const;
    int GetAutoAnswerTime() const;                              // ms, 0 when auto answer is off
    bool IsAccountEnable() const;
    bool IsDirectIPAccount() const;
    bool IsActivation() const;
    std::string GetAuthCallNumber() const;
    std::string GetConfURI() const;
    std::string GetPickupCode(int type) const;                  // PICKUP_TYPE of lines.h
    std::string GetBLFListBargeInCode() const;
    std::string GetBLFListCode() const;
    std::string GetBLANumber() const;
    std::string GetRingFile() const;
    std::string GetVoiceMailNumber() const;
    std::string GetRegisterName() const;
    std::string GetUserName() const;
    std::string GetDisplayName() const;
    std::string GetLabel() const;

    // Requests
    bool PostSIPClientThreadMsg(int msg, unsigned wParam, int lParam) const;
    bool PostSIPClientThreadMsgEx(int msg, unsigned wParam, int lParam, int size, const void* data) const;
    void RefreshAccountState() const;
    bool CallInvite(int callId, CALL_AV_TYPE type, int flags, const std::string& target) const;
    bool AcceptCall(int callId, CALL_AV_TYPE type) const;
    bool CallHangUp(int callId) const;
    // hold and second travel as separate bits of one number, so all four combinations reach the
    // SIP client.
    bool SetHold(int callId, bool hold, bool second = false) const;
    bool SendDTMF(int callId, int key) const;
    bool RequestTransfer(int callId, int targetCallId, const std::string& target) const;      // -1: blind
    bool RequestForward(int callId, const std::string& target) const;
    bool SendTextMessage(const char* target, const char* text) const;
    bool SendInfoRequest(int callId, int size, const void* data) const;
    bool SendOEMFlash(int callId) const;

    // ---- Not called in this phone

    const std::string& GetConfigPath() const { return m_configPath; }
    int GetServerType() const { return m_serverType; }
    std::string GetBLFListURL() const;
    bool RefuseCall(int callId) const;
    bool SendIFrameRequest(int callId) const;
    bool ControlAD(int callId, bool on) const;
    bool ControlVideoType(int callId, int type) const;

private:
    std::string Key(const char* key) const;
    int Number(const char* key) const;
    std::string Text(const char* key) const;
    void SetFailure(const std::string& data);
    void CorrectAccount();

    int m_accountId = -1;
    // Disabled until loading or a report says otherwise, so a fresh account is not usable and
    // RefreshAccountState sends nothing for it.
    LINE_STATE m_state = LINE_DISABLED;
    std::string m_mailbox;                      // "user@server", as loaded: owner of the counted voice mail
    std::string m_serverName;
    // The manager returns this number to whoever asks for a line's state with lParam 1.
    int m_failId = 0;
    std::string m_failInfo;
    // Marks the line as PSTN even if its id is not PSTN_ACCOUNT, which is why IsPSTNAccount tests
    // both.
    bool m_pstn = false;
    // A newly built account starts at zero. The counts outlive a reload only if the manager copies
    // them over from the former record.
    unsigned m_read = 0, m_unread = 0;
    // m_threadName is the address of each request: the thread is looked up by this name whenever a
    // message is posted.
    std::string m_threadName, m_configPath;
    bool m_syncSubscribed = false;
    int m_serverType = 0;
};

inline bool operator==(const CAccount& a, const CAccount& b) { return a.GetAccountId() == b.GetAccountId(); }
inline bool operator!=(const CAccount& a, const CAccount& b) { return a.GetAccountId() != b.GetAccountId(); }
inline bool operator<(const CAccount& a, const CAccount& b) { return a.GetAccountId() < b.GetAccountId(); }
inline bool operator>(const CAccount& a, const CAccount& b) { return a.GetAccountId() > b.GetAccountId(); }
inline bool operator<=(const CAccount& a, const CAccount& b) { return a.GetAccountId() <= b.GetAccountId(); }
inline bool operator>=(const CAccount& a, const CAccount& b) { return a.GetAccountId() >= b.GetAccountId(); }
