// Looks a telephone number up in the LDAP directory.
#pragma once
#include <list>
#include <string>
#include "TaskAction.h"

namespace NS_TA {

struct LDAPITEMINFO {
    std::string name, number;
};

class CLdapAction : public CTaskAction {
public:
    CLdapAction() : CTaskAction(TA_LDAP) {}
    bool Exec() override { return IsRead() ? Read() : Write(); }
    bool Read();
    bool Write() { return Fail(TA_LDAP_NO_WRITE); }

    const std::string& GetNumber() const { return m_number; }
    void SetNumber(const char* number) { m_number = number ? number : ""; }
    void SetSort(bool sort) { m_sort = sort; }                  // by name, then number, ignoring case
    void SetExactMatch(bool exact) { m_exactMatch = exact; }    // returns only the first entry with exactly this number
    const std::list<LDAPITEMINFO>& GetDataList() const { return m_items; }

private:
    std::list<LDAPITEMINFO> m_items;
    std::string m_number;
    bool m_sort = false;
    bool m_exactMatch = false;
};

}
