// Who is called, and on which line.
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DialRuleController.h"
#include "KeyGuard.h"
#include "PhoneNumber.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "configParser.h"

bool CTalklogicManager::IsAccountEnableToCallout(const CAccount* account) const
{
    if (!account)
        return false;
    return account->IsAccountUsable() ||
           (!account->GetServerName().empty() && configParser_GetConfigInt("EnableDirectIPCall") != 0);
}

void CTalklogicManager::GetReplaceNumber(std::string& number, int accountId) const
{
    const std::string dialled = DialledNumber(number);          // rules know neither blanks nor the "(0)" of contacts
    std::string replaced;
    if (DialRules().GetReplaceNumber(dialled, replaced, accountId) ||
        DialRules().GetAreaCodeNumber(dialled, replaced, accountId))
        number = replaced;
}

std::string CTalklogicManager::NumberToCall(const CAccount* line, DialTarget party) const
{
    const bool isForbidden = DialRules().IsBlockOutNumber(party.strNumber, party.account);      // and is to stay so
    if (NumberOn(line, party) != party.strNumber && !isForbidden)
        GetReplaceNumber(party.strNumber, party.account);
    return NumberOn(line, party);
}

static std::string WithoutInvalidChars(std::string number)
{
    RemoveInvalidChar(number);
    return number;
}

// A point cannot be dialled on all screens: "192*168*1*20" is an address, too.
static std::string WithPoints(std::string text)
{
    ReplaceChar(text, '*', '.');
    return text;
}

std::string CTalklogicManager::NumberByPlan(const CAccount& line, const std::string& number) const
{
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    if (!host.empty() || IsValidIP(WithPoints(user)) || keyGuard_IsEmergencyNumber(user.c_str()))
        return number;
    GetReplaceNumber(user, line.GetAccountId());
    return user;
}

bool CTalklogicManager::FormatAccountAndNumber(CCallInfo* info, std::string& number, const std::string& name,
                                               bool dialPlan)
{
    if (!info || !info->m_pSipAccount)
        return false;
    CAccount* const chosen = info->m_pSipAccount;
    std::string user, host, server = chosen->GetServerName();
    GetSipInfoFromURI(number, user, host);
    const std::string address = WithPoints(user);
    const bool toAddress = IsValidIP(address);
    CAccount* const forAddresses = CAccountManager::GetInstance()->GetDirectIPAccount();
    if (toAddress || (forAddresses && !chosen->IsAccountUsable()))
        info->m_pSipAccount = forAddresses;
    if (!info->m_pSipAccount)
        return false;

    if (toAddress) {
        number = FormatSIPNumber(address, "");
        GetSipInfoFromURI(number, user, server);
        info->m_strDialled = user == address ? "" : address;
    } else if (!host.empty()) {
        info->m_strDialled.clear();
        user = WithoutInvalidChars(user);
        number = "sip:" + user + "@" + WithPoints(host);
        if (host != server)
            user += "@" + host;
    } else {
        if (dialPlan) {
            const std::string dialled = user;
            GetReplaceNumber(user, chosen->GetAccountId());
            info->m_strDialled = user == dialled ? "" : dialled;
        }
        if (chosen->IsDirectIPAccount())
            server.clear();
        user = WithoutInvalidChars(user);
        number = "sip:" + user + "@" + server;
    }
    if (!chosen->IsAccountUsable())
        info->m_pChosenAccount = chosen;
    BeginCall(*info, user, name, server);
    if (toAddress)
        info->m_strCalled = address;            // with its port
    return true;
}

void CTalklogicManager::BeginCall(CCallInfo& info, const std::string& user, const std::string& name,
                                  const std::string& server)
{
    info.m_iCallID = -1;
    CheckProcesses();                           // else this call would end with those of a SIP client that has died
    info.m_iCallID = Sessions().NewCallID();
    info.m_eCallType = CALL_TYPE_OUT;
    info.m_tRemoteInfo = {user, name, server};
    info.m_strCalled = user;
    info.SetContactInfo();
    if (info.m_tRemoteInfo.m_strDisplayName.empty())
        info.m_tRemoteInfo.m_strDisplayName = user;
}
