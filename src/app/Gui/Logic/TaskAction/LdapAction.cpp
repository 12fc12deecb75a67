#include "LdapAction.h"
#include <strings.h>
#include "LdapClient.h"

namespace NS_TA {

constexpr size_t kLongestNumber = 49;
constexpr int kPatience = 15;                   // seconds

bool CLdapAction::Init() { return m_pHandle || vantoro_ldap_bind(&m_pHandle); }

void CLdapAction::Final()
{
    if (m_pHandle)
        vantoro_ldap_ubind(&m_pHandle);
    m_pHandle = nullptr;
}

static bool ComesBefore(const LDAPITEMINFO& a, const LDAPITEMINFO& b)
{
    const int names = strcasecmp(a.name.c_str(), b.name.c_str());
    return names < 0 || (names == 0 && strcasecmp(a.number.c_str(), b.number.c_str()) < 0);
}

bool CLdapAction::Read()
{
    m_vItems.clear();
    if (!Init() || !m_pHandle)
        return Fail(TA_LDAP_NOT_BOUND);
    if (m_sNumber.empty())
        return Fail(TA_LDAP_EMPTY_NUMBER);
    unsigned searchId = 0;
    if (m_sNumber.size() > kLongestNumber || !vantoro_ldap_search(&m_pHandle, &searchId, m_sNumber.c_str()))
        return Fail(TA_LDAP_SEARCH);
    VantoroLdapEntry* entries = nullptr;
    if (!vantoro_ldap_result(&m_pHandle, searchId, kPatience, 0, &entries))
        return Fail(TA_LDAP_NO_RESULT);

    for (const VantoroLdapEntry* entry = entries; entry; entry = entry->next)
        if (!m_bExactMatch || m_sNumber == entry->number)
            m_vItems.push_back({entry->name, entry->number});
    vantoro_ldap_memfree(entries);
    if (m_bSort)
        m_vItems.sort(ComesBefore);
    if (m_bExactMatch && m_vItems.size() > 1)
        m_vItems.resize(1);
    SetTaskActionErrorType(TA_SUCCESS);
    Final();
    return true;
}

}
