// The settings of an account. The PSTN line has no settings: most functions return fixed values for it.
#include <algorithm>
#include "Account.h"
#include "CallCenter.h"
#include "LineServers.h"
#include "configParser.h"
#include "lines.h"

std::string CAccount::Key(const char* key) const { return configParser_GetAccountConfigName(key, m_accountId); }
int CAccount::Number(const char* key) const { return configParser_GetConfigInt(Key(key)); }
std::string CAccount::Text(const char* key) const { return configParser_GetConfigString(Key(key)); }

bool CAccount::GetHotelingSwitch() const { return Number("AccountEnableHoteling") == 1; }
bool CAccount::GetACDSwitch() const { return Number("AccountEnableACD") == 1; }
bool CAccount::IsDirectIPAccount() const { return Number("AccountDirectIP") != 0; }
bool CAccount::IsActivation() const { return Number("AccountAuthCallSwitch") == 0; }
std::string CAccount::GetBLFListURL() const { return Text("AccountBLFListURL"); }
std::string CAccount::GetAuthCallNumber() const { return Text("AccountAuthCallNumber"); }

bool CAccount::IsSaveMissCallLog() const { return IsPSTNAccount() || Number("AccountMissCallLog") == 1; }
bool CAccount::IsTLSEncrypt() const { return !IsPSTNAccount() && ServersOf(m_accountId).Main().IsEncrypted(); }
CONF_TYPE CAccount::GetConfType() const
{
    return IsPSTNAccount() ? CONF_ON_PHONE : CONF_TYPE(Number("AccountConfType"));
}
BLA_TYPE CAccount::GetBLAType() const { return IsPSTNAccount() ? BLA_NONE : BLA_TYPE(Number("AccountBLAType")); }
DTMF_TYPE CAccount::GetDTMFType() const
{
    return IsPSTNAccount() ? DTMF_SIP_INFO : DTMF_TYPE(Number("AccountDTMFType"));
}
bool CAccount::IsOpenLocalVideo() const { return !IsPSTNAccount() && Number("AccountActiveCamera") != 0; }
bool CAccount::IsAutoAnswerEnable() const { return !IsPSTNAccount() && Number("AccountAutoAnswerSwitch") != 0; }
bool CAccount::IsAccountEnable() const { return IsPSTNAccount() || Number("AccountEnable") != 0; }
std::string CAccount::GetConfURI() const { return IsPSTNAccount() ? "" : Text("AccountConfURI"); }
std::string CAccount::GetBLFListBargeInCode() const { return IsPSTNAccount() ? "" : Text("AccountBLFListBargeInCode"); }
std::string CAccount::GetBLFListCode() const { return IsPSTNAccount() ? "" : Text("AccountBLFListCode"); }
std::string CAccount::GetBLANumber() const { return IsPSTNAccount() ? "" : Text("AccountBLANumber"); }
std::string CAccount::GetRingFile() const { return IsPSTNAccount() ? "" : Text("AccountRingFile"); }
std::string CAccount::GetVoiceMailNumber() const { return IsPSTNAccount() ? "" : Text("AccountVoiceMailNumber"); }
std::string CAccount::GetRegisterName() const { return IsPSTNAccount() ? "PSTN" : Text("AccountRegisterName"); }
std::string CAccount::GetUserName() const { return IsPSTNAccount() ? "PSTN" : Text("AccountUserName"); }

CALL_AV_TYPE CAccount::GetDefaultCallMode() const
{
    if (IsPSTNAccount())
        return CALL_AV_AUDIO_ONLY;
    const int mode = Number("AccountCallMode");
    return mode == -1 ? CALL_AV_AUDIO : CALL_AV_TYPE(mode);
}

int CAccount::GetAutoAnswerTime() const
{
    return IsAutoAnswerEnable() ? std::max(Number("AccountAutoAnswerTimeout") * 1000, 100) : 0;
}

std::string CAccount::GetPickupCode(int type) const
{
    return type == DIRECTED_PICKUP ? Text("AccountDPickupCode")
         : type == GROUP_PICKUP    ? Text("AccountGPickupCode") : "";
}

std::string CAccount::GetDisplayName() const
{
    const std::string user = GetUserName();
    if (IsPSTNAccount() || user.empty())
        return user;
    const std::string name = Text("AccountDisplayName");
    return name.empty() ? user : name;
}

// While a guest is logged in to the line, returns the guest's name.
std::string CAccount::GetLabel() const
{
    if (IsPSTNAccount())
        return "PSTN";
    if (CallCenter_IsHotelingOn() && Hoteling_GetAccountId() == m_accountId && CallCenter_GetHotelingStatus() == 1) {
        std::string guest;
        Hoteling_GetDisplayName(guest);
        if (!guest.empty())
            return guest;
    }
    const std::string label = Text("AccountLabel");
    return label.empty() ? GetDisplayName() : label;
}
