#include "DialTarget.h"
#include <tuple>
#include "AccountManager.h"
#include "CallFunctions.h"
#include "KeyGuard.h"
#include "PhoneNumber.h"

bool DialTarget::operator==(const DialTarget& other) const
{
    return std::tie(strNumber, strName, account, server) ==
           std::tie(other.strNumber, other.strName, other.account, other.server);
}

DialTarget PartyOfCall(const std::string& number, const std::string& name, int account)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    const CAccount* const line = lines.GetAccountByAccountId(account);
    std::string user, server;
    GetSipInfoFromURI(number, user, server);
    const CAccount* const own = lines.GetAccountByServerName(server.c_str());
    if (own && (!line || line->GetServerName() != server))
        account = own->GetAccountId();          // the number belongs to this line, but the call used another
    return {number, name, account};
}

DialTarget PartyOfCall(const std::string& number, const std::string& name, const std::string& lineUser,
                       const std::string& lineServer)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    const CAccount* line = lines.GetAccountOfCall(lineUser, lineServer);
    DialTarget party = PartyOfCall(number, name, line ? line->GetAccountId() : -1);
    party.server = lineServer;
    if (party.account == -1 && IsValidIP(lineServer) && (line = lines.GetAccountBySIPName(lineUser.c_str(), nullptr))) {
        party.strNumber = NumberOn(nullptr, party);             // its server was an IP address then, and is a name now
        party.account = line->GetAccountId();
    }
    return party;
}

// The server that the party's number belongs to; "": that of the calling line.
static std::string ServerOf(const DialTarget& party)
{
    const std::string own = CAccountManager::GetInstance()->GetCurrentOrLastServer(party.account);
    std::string user, server = party.server;
    GetSipInfoFromURI(party.strNumber, user, server);           // the number may include a server
    return own.empty() ? server : own;
}

CAccount* LineFor(const DialTarget& party, CAccount* other)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    CAccount* const own = lines.GetAccountByAccountId(party.account);
    CAccount* const sameServer = lines.GetAccountByServerName(ServerOf(party).c_str());
    for (CAccount* line : {own, sameServer, other, lines.GetUsableAccount(false)})
        if (line && line->IsAccountUsable())
            return line;
    for (CAccount* line : {own, sameServer, other, lines.GetNoEmptyServerAccount()})
        if (line && !line->GetServerName().empty())             // not registered, but its server can be called directly
            return line;
    return lines.GetDirectIPAccount();
}

std::string NumberOn(const CAccount* line, const DialTarget& party)
{
    const std::string &number = party.strNumber, server = ServerOf(party);
    const bool isComplete = number.find('@') != std::string::npos || IsValidIP(number) ||
                            keyGuard_IsEmergencyNumber(number.c_str());
    if (number.empty() || isComplete || server.empty() || (line && line->GetServerName() == server))
        return number;
    return number + "@" + server;
}

bool IsSameParty(const DialTarget& a, const DialTarget& b)
{
    const std::string atA = ServerOf(a), atB = ServerOf(b);
    return IsSameNumber(a.strNumber, b.strNumber) && (atA.empty() || atB.empty() || atA == atB);
}
