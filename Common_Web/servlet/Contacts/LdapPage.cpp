#include "WebPage.h"

class ContactsLDAPServlet final : public WebPage {
public:
    ContactsLDAPServlet()
        : WebPage({"contacts-LDAP", "contacts-LDAP",
                   {
                       {"LDAPNameFilter", "ContactsLDAPNameFilter"},
                       {"LDAPNumberFilter", "ContactsLDAPNumberFilter"},
                       {"LDAPhost", "LDAPServerAddress"},
                       {"LDAPport", "LDAPPort"},
                       {"LDAPbase", "LDAPBase"},
                       {"LDAPuser", "LDAPUserName"},
                       {"LDAPpswd", "LDAPPassword", PageSetting::SECRET},
                       {"LDAPMaxHits", "LDAPMaxhits"},
                       {"LDAPNameAttr", "LDAPNameAttributes"},
                       {"LDAPNumbAttr", "LDAPNumberAttributes"},
                       {"LDAPDisplayName", "ContactsLDAPDisplayName"},
                       {"LDAPversion", "LDAPProtocol"},
                       {"LDAPCallInLookup", "LDAPLookupforIncomingCall"},
                       {"LDAPSort", "LDAPSortingResults"},
                       {"LDAPSwitch", "ContactsLDAPSwitch"},
                   },
                   ToPhone(ST_LDAP),
                   {"ContactsLDAPSearchDelay", "LDAPLookupforPreDial"},
                   {},
                   {{"LDAPpswd", {"LDAPhost", "LDAPport"}}}})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        SetVariables(list, {{"bM5xType", "true"}});
        return true;
    }
};

extern "C" HttpServlet* createContactsLDAPServlet() { return new ContactsLDAPServlet; }
