// The SIP address of an outgoing call: dial plan, IP addresses, and the account that calls them.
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
    // A blocked number is not rewritten, so that the rule still matches when the call is placed.
    const bool isForbidden = DialRules().IsBlockOutNumber(party.strNumber, party.account);
    if (NumberOn(line, party) != party.strNumber && !isForbidden)
        GetReplaceNumber(party.strNumber, party.account);
    return NumberOn(line, party);
}

static std::string WithoutInvalidChars(std::string number)
{
    RemoveInvalidChar(number);
    return number;
}

// Not all dial screens have a dot, so "192*168*1*20" is an IP address, too.
static std::string StarsToDots(std::string text)
{
    ReplaceChar(text, '*', '.');
    return text;
}

std::string CTalklogicManager::AddressFor(const std::string& number, const CAccount& line, const std::string& server,
                                          bool dialPlan) const
{
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    if (!dialPlan || !host.empty() || IsValidIP(StarsToDots(user)) || keyGuard_IsEmergencyNumber(user.c_str()))
        return FormatSIPNumber(number, server);
    GetReplaceNumber(user, line.GetAccountId());
    return FormatSIPNumber(user, server);
}

bool CTalklogicManager::FormatAccountAndNumber(CCallInfo* info, std::string& number, const std::string& name,
                                               bool dialPlan)
{
    if (!info || !info->m_pSipAccount)
        return false;
    CAccount* const chosen = info->m_pSipAccount;
    std::string dialled, host, user, server;
    GetSipInfoFromURI(number, dialled, host);
    const bool toAddress = IsValidIP(StarsToDots(dialled));
    CAccount* const directIPAccount = CAccountManager::GetInstance()->GetDirectIPAccount();
    if (toAddress || (directIPAccount && !chosen->IsAccountUsable()))
        info->m_pSipAccount = directIPAccount;
    if (!info->m_pSipAccount)
        return false;

    if (toAddress)
        number = dialled = StarsToDots(dialled);
    const std::string own = chosen->IsDirectIPAccount() ? "" : chosen->GetServerName();
    GetSipInfoFromURI(AddressFor(number, *chosen, own, dialPlan), user, server);
    number = "sip:" + user + "@" + server;
    if (!host.empty())
        info->m_strDialled.clear();
    else if (toAddress || dialPlan)
        info->m_strDialled = user == WithoutInvalidChars(dialled) ? "" : dialled;
    if (!toAddress && server != own)
        user += "@" + server;
    if (!chosen->IsAccountUsable())
        info->m_pChosenAccount = chosen;
    BeginCall(*info, user, name, toAddress ? server : own);
    if (toAddress)
        info->m_strCalled = dialled;            // with its port
    return true;
}

void CTalklogicManager::BeginCall(CCallInfo& info, const std::string& user, const std::string& name,
                                  const std::string& server)
{
    info.m_iCallID = -1;
    CheckProcesses();                           // ends the calls of a crashed SIP client, but not this one
    info.m_iCallID = Sessions().NewCallID();
    info.SetMedia({});                          // all this is left from an earlier attempt
    info.m_bLocalHold = info.m_bRemoteHold = info.m_isReplaced = false;
    info.m_eCallType = CALL_TYPE_OUT;
    info.m_tRemoteInfo = {user, name, server};
    info.m_strCalled = user;
    info.SetContactInfo();
    if (info.m_tRemoteInfo.m_strDisplayName.empty())
        info.m_tRemoteInfo.m_strDisplayName = user;
}
