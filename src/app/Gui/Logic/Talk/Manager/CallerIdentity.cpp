// Name and picture of the far end.
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "InTalkHelpers.h"
#include "Ldap.h"
#include "LdapAction.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "contacts.h"
#include "keypanel.h"

// Asks the sources in turn and stops at the first name: local contacts, then the remote directory
// if both the caller and the setting allow it, then the BSFT directory. The result is empty if
// none knows the number.
std::string CTalklogicManager::GetNameFromContact(const std::string& number, bool searchRemote)
{
    if (number.empty())
        return "";
    std::string name = Directory_GetContactNameByNumber(number.c_str());
    if (name.empty() && searchRemote && configParser_GetConfigInt("SearchNameFromRemoteSwitch") == 1)
        name = Directory_GetRemoteContactNameByNumber(number);
    if (name.empty() && configParser_GetConfigInt("BSFTActive") == 1)
        name = Directory_GetBstContactNameByNumber(number);
    return name;
}

std::string CTalklogicManager::NameOf(const std::string& number)
{
    const std::string party = WithoutOwnServer(number);
    // A contact's name wins over a key's. Both are looked up before the loop starts.
    for (const std::string& name : {GetNameFromContact(party), dsskey_GetNameOfParty(party)})
        if (!name.empty())
            return name;
    return HidePSW(number);
}

// Drops the host only if it is the server of one of the phone's accounts. Any other address stays
// whole, since its user part alone could mean somebody else.
std::string CTalklogicManager::WithoutOwnServer(const std::string& number)
{
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    return CAccountManager::GetInstance()->GetAccountByServerName(host.c_str()) ? user : number;
}

bool CTalklogicManager::SearchFromLDAP(CSingleSession* session)
{
    CCallInfo* info = session ? session->GetCallInfo() : nullptr;
    if (!info || configParser_GetConfigInt("LDAPSwitch") != 1)
        return false;
    const LDAPSearchInfo search{info->m_tRemoteInfo.m_strNumber};
    // Registered before the search starts, so that a result finds its call, and removed again if
    // the search cannot start.
    NameSearches().SetSearchCallInfo(info, search);
    if (!Ldap_SearchAsync(search.strKey.c_str(), 0, 0, &NameSearches(), nullptr))
        NameSearches().RemoveCallInfo(info);
    return true;
}

// True only if the displayed name has changed. Entries with another number or with the name
// already shown are passed over.
bool CTalklogicManager::ProcessLdap(const LDAPSearchInfo* search, CCallInfo* info,
                                    const std::list<NS_TA::LDAPITEMINFO>* results)
{
    if (!search || !info || !results)
        return false;
    std::string& name = info->m_tRemoteInfo.m_strDisplayName;
    for (const NS_TA::LDAPITEMINFO& item : *results)
        if (item.number == search->strKey && item.name != name) {
            name = item.name;
            return true;
        }
    return false;
}

void CTalklogicManager::UpdateCallerImage(int callId, const std::string& url)
{
    if (CCallInfo* info = Sessions().GetBaseSessionCallInfo(Sessions().GetSessionByCallID(callId))) {
        // A known address is not fetched twice for the same call.
        if (info->GetCallerImageURL() == url)
            return;
        info->SetCallerImageURL(url);
    }
    // Other kinds of address are stored with the call but not fetched.
    if (url.compare(0, 7, "http://") == 0 || url.compare(0, 8, "https://") == 0)
        Pictures().Fetch(callId, url);
}
