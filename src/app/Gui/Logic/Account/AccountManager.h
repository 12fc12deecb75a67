// The phone's lines, loaded from their files and updated by the SIP client's reports. One of them is the default.
// Pointers to a line stay valid until the process ends: calls may use an erased line that can no longer be found.
#pragma once
#include <array>
#include <list>
#include <vector>
#include "Account.h"
#include "etlMessage.h"
#include "lines.h"

class CAccountManager {
public:
    static CAccountManager* GetInstance();

    bool InitializeObject();
    void UninitializeObject() {}

    void LoadAllLineAccount();
    void LoadLineAccountById(int id);
    void RefreshAllLineState();
    void RefreshLineStateById(int id);
    void PrintAllAccountInfo();

    // Null when there is none. The account for calls to IP addresses is only found while these are allowed.
    CAccount* GetAccountByAccountId(int id);
    CAccount* GetAccountBySIPName(const char* user, const char* server);        // null server: any
    CAccount* GetAccountByServerName(const char* server);                       // preferably one that can call
    CAccount* GetAccountByFullName(const char* name);                           // "user@server"
    // The account of a past call, else another one on the same server. Null if no account is on that server any more.
    CAccount* GetAccountOfCall(const std::string& user, const std::string& server);
    // The account's server. If it has none now, the last one where it was registered, since the numbers of its keys and
    // contacts belong there; "" if it never was.
    std::string GetCurrentOrLastServer(int id);
    CAccount* GetDirectIPAccount();
    CAccount* GetNoEmptyServerAccount();

    void GetAccountList(std::list<CAccount>& out, bool skipSpecial);
    bool GetValidAccountList(std::list<CAccount>& out);
    int GetAccountNum(bool skipSpecial);
    int GetUsableAccountCount();
    int GetMaxAccountNum(bool onlySIP) const { return onlySIP ? SIP_LINES : kSlots; }
    bool IsAllAccountDisable();
    bool IsAllowIPCall() const;
    bool HasSeveralServers();                   // the same number may then belong to different people

    CAccount* GetDefaultAccount() const { return m_default; }
    int GetDefaultAccountID() const { return m_defaultId; }
    CAccount* GetUsableAccount(bool skipDefault);
    bool SetDefaultAccount(CAccount* account);
    bool SetDefaultAccount(int id) { return SetDefaultAccount(GetAccountByAccountId(id)); }
    void SaveDefaultAccount(int id);

    // For hot desking: Empty clears the settings of an account, Erase removes its record from the list.
    void EmptyAccountById(int id);
    void EmptyAllAccount();
    void EraseAccountById(int id);
    void EraseAllAccount();

    // ---- Not called in this phone

    CAccount* GetAccountByUserInfo(const sipua_user_info_t* info);
    int GetHotelingAccountId();                                                 // -1 when there is none
    int GetACDAccountId();
    int GetLastVMailAccountId() const { return m_lastVoiceMailId; }
    CAccount* SwitchDefaultAccount(bool) const { return m_default; }

private:
    static constexpr int kSlots = SIP_LINES + 1;        // the last one for calls to IP addresses
    struct Slot {
        CAccount account;
        bool listed = false;
    };

    static bool IsSlot(int id) { return id >= 0 && id < kSlots; }
    std::vector<CAccount*> GetListedAccounts(); // by id; the one for IP addresses only if such calls are allowed
    template <class Condition> CAccount* FindFirst(Condition condition);
    void Unlist(int id);
    void NotifyDefaultAccountChanged();
    void ProcessAccountDeviceTip();
    void AutoSetAccount();

    int OnNetworkEvent(msgObject& msg);
    int OnLineState(msgObject& msg);
    int OnConfigChange(msgObject& msg);
    int OnSaveStates(msgObject& msg);
    int OnGetState(msgObject& msg);
    int OnNewVoiceMessage(msgObject& msg);
    int OnServerChanged(msgObject& msg);

    std::array<Slot, kSlots> m_slots;           // by account id
    CAccount* m_default = nullptr;
    int m_defaultId = 0;                        // as last announced or saved
    int m_lastVoiceMailId = -1;
};
