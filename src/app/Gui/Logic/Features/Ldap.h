// Looking up people in the LDAP directory by their number, or by the beginning of their name. GUI thread.
#pragma once

namespace NS_TA {
class CTaskActionCallbackBase;
}

void Ldap_Init();                               // no effect
void Ldap_Final();                              // no effect
bool Ldap_IsOn();

// The receiver gets an NS_TA::CLdapAction and releases nothing. False when no search was started.
bool Ldap_SearchAsync(const char* number, int sort, int exactMatch, NS_TA::CTaskActionCallbackBase* receiver,
                      void* unused);
