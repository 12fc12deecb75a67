/*
 * Runs one blocking search by telephone number: bind, search, wait for the answer, then copy the
 * matches into the action's list. The list is cleared first and filled only after the last step
 * that can fail, so a failed search leaves it empty.
 */
#include "LdapAction.h"
#include <strings.h>
#include "LdapClient.h"

namespace NS_TA {

constexpr size_t kLongestNumber = 49;
constexpr int kTimeoutSeconds = 15;

static bool ComesBefore(const LDAPITEMINFO& a, const LDAPITEMINFO& b)
{
    const int names = strcasecmp(a.name.c_str(), b.name.c_str());
    return names < 0 || (names == 0 && strcasecmp(a.number.c_str(), b.number.c_str()) < 0);
}

namespace {

// The destructor unbinds on each early return of Read. A copy would unbind the same handle twice.
struct Directory {
    Directory() { vantoro_ldap_bind(&handle); }
    Directory(const Directory&) = delete;
    Directory& operator=(const Directory&) = delete;
    ~Directory() { vantoro_ldap_ubind(&handle); }
    void* handle = nullptr;
};

}

bool CLdapAction::Read()
{
    m_items.clear();
    if (m_number.empty())
        return Fail(TA_LDAP_EMPTY_NUMBER);
    if (m_number.size() > kLongestNumber)
        return Fail(TA_LDAP_SEARCH);
    Directory directory;
    if (!directory.handle)
        return Fail(TA_LDAP_NOT_BOUND);
    unsigned searchId = 0;
    if (!vantoro_ldap_search(&directory.handle, &searchId, m_number.c_str()))
        return Fail(TA_LDAP_SEARCH);
    VantoroLdapEntry* entries = nullptr;
    if (!vantoro_ldap_result(&directory.handle, searchId, kTimeoutSeconds, 0, &entries))
        return Fail(TA_LDAP_NO_RESULT);

    for (const VantoroLdapEntry* entry = entries; entry; entry = entry->next)
        if (!m_exactMatch || m_number == entry->number)
            m_items.push_back({entry->name, entry->number});
    vantoro_ldap_memfree(entries);
    if (m_sort)
        m_items.sort(ComesBefore);
    // Cut after sorting, so with both options set the entry that stays is the first by name, not
    // the first received.
    if (m_exactMatch && m_items.size() > 1)
        m_items.resize(1);
    SetTaskActionErrorType(TA_SUCCESS);
    return true;
}

}
