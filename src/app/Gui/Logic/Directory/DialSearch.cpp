#include "DialSearch.h"

#include <algorithm>
#include "BroadSoft/BroadSoftSearch.h"
#include "CallLog.h"
#include "Common/DirectoryShortcut.h"
#include "ContactBroadSoftModel.h"
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"
#include "Ldap.h"
#include "LdapAction.h"
#include "Local/ContactSearch.h"
#include "PhoneNumber.h"
#include "StoredList.h"
#include "configParser.h"
#include "contacts.h"
#include "phonekit.h"

namespace NS_DIRECTORY {

namespace {

constexpr int kMaxHits = 20;                    // of each directory
constexpr char kLocal[] = "local_directory_search", kCalls[] = "calllog_search", kRemote[] = "remote_directory_search",
               kLdap[] = "ldap_search", kNetwork[] = "BroadSoft_directory_search";

// Adds the contact with the number that matches, or with the first one if only the name does.
template <class Numbers>
void AddHit(CDialSearch::Hits& hits, const std::string& name, const Numbers& numbers, const std::string& text,
            int account = -1)
{
    std::string chosen;
    for (const std::string& number : numbers)
        if (!number.empty() && (chosen.empty() || (SearchedNumber(chosen).find(text) == std::string::npos &&
                                                   SearchedNumber(number).find(text) != std::string::npos)))
            chosen = number;
    if (!chosen.empty())
        hits.push_back({chosen, name, account});
}

// Calls of the phone, the latest first.
CDialSearch::Hits FindCalls(const std::string& text)
{
    const SearchKey key(text);
    CDialSearch::Hits hits;
    for (const CallLogAddItemData& call : NS_CALLLOG::CCallLogModel::GetInstance()->GetLogs(0)) {
        const bool isFound = text.empty() || key.IsInNumber(call.remoteNumber) ||
                             key.IsIn(key.isKeypad ? CommonUnits_ToKeyString(call.remoteName) : call.remoteName);
        if (isFound && !call.remoteNumber.empty() && !IsWithheld(call.remoteNumber) && hits.size() < kMaxHits)
            hits.push_back(CallLog_PartyOf(call));
    }
    return hits;
}

}

void CDialSearch::Start(const std::string& text)
{
    m_text = text;
    m_found.clear();
    m_directories.clear();
    if (text.empty()) {
        m_directories = {kCalls};
        Take(kCalls, configParser_GetConfigInt("FeaturesRecentCallEnable") == 1 ? FindCalls("") : Hits());
        return;
    }
    for (const auto& directory : CDirectoryShortcut::ReadChoice(kSearchList))
        if (directory.enable)
            m_directories.push_back(directory.idName);
    for (const std::string& directory : m_directories)
        Search(directory);
}

void CDialSearch::Search(const std::string& directory)
{
    if (directory == kCalls)
        return Take(directory, FindCalls(m_text));
    if (directory == kLocal) {
        ContactGeneralSearchItemListData window;
        window.count = kMaxHits;
        const std::string all = CContactGeneralModel::GetInstance()->MyGId2Name(kAllContacts);
        Directory_SearchWithMutlNumberAsync(&window, all.c_str(), m_text.c_str(), this);
    } else if (directory == kRemote) {
        CContactRemoteModel::GetInstance()->SearchAsync(m_text, 0, kMaxHits, this, "", true);
    } else if (directory == kNetwork && configParser_GetConfigInt("BSFTActive") == 1) {
        CContactBroadSoftModel::GetInstance()->SearchAsync(m_text, kMaxHits, this);
    } else if (directory == kLdap) {
        SearchLdap();
    }
}

// One query at a time: a slow server must not get one for each key, since it also has to look up incoming callers.
void CDialSearch::SearchLdap()
{
    if (m_ldapQuery.empty() && Ldap_IsOn() &&
        Ldap_SearchAsync(m_text.c_str(), configParser_GetConfigInt("LDAPSort"), 0, this, nullptr))
        m_ldapQuery = m_text;
}

void CDialSearch::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Hits hits;
    if (const auto* local = dynamic_cast<CLocalContactSearchAction*>(action)) {
        if (local->GetSearchString() != m_text)
            return;
        for (const ContactGeneralItemData& contact : local->GetResult().items)
            AddHit(hits, contact.name,
                   std::vector{contact.officeNumber, contact.mobileNumber, contact.otherNumber}, m_text, contact.line);
        Take(kLocal, hits);
    } else if (const auto* remote = dynamic_cast<CContactRemoteSearchAction*>(action)) {
        if (remote->GetKey() != m_text)
            return;
        for (const RemoteSearchItemData& contact : remote->GetResultList())
            AddHit(hits, contact.name, contact.numbers, m_text);
        Take(kRemote, hits);
    } else if (const auto* network = dynamic_cast<CContactBSTSearchAction*>(action)) {
        if (network->GetKey() != m_text)
            return;
        for (const auto& contact : network->GetFound())
            AddHit(hits, contact->name, std::vector{contact->number, contact->extension, contact->mobile}, m_text);
        Take(kNetwork, hits);
    } else if (const auto* ldap = dynamic_cast<NS_TA::CLdapAction*>(action)) {
        const bool isAnswer = std::exchange(m_ldapQuery, "") == m_text;
        if (!isAnswer && std::count(m_directories.begin(), m_directories.end(), kLdap) > 0 && !m_text.empty())
            return SearchLdap();
        for (const auto& entry : ldap->GetDataList())
            if (isAnswer && hits.size() < kMaxHits)
                hits.push_back({entry.number, entry.name});
        Take(kLdap, hits);
    }
}

void CDialSearch::Take(const std::string& directory, const Hits& hits)
{
    m_found[directory] = hits;
    m_onHits();
}

CDialSearch::Hits CDialSearch::GetHits() const
{
    Hits all;
    for (const std::string& directory : m_directories)
        if (const auto found = m_found.find(directory); found != m_found.end())
            for (const DialTarget& hit : found->second)
                if (std::none_of(all.begin(), all.end(),
                                 [&](const DialTarget& other) { return IsSameParty(other, hit); }))
                    all.push_back(hit);
    return all;
}

}
