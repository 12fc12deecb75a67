// The LDAP directory that the phone's settings name. One search at a time.
#pragma once

struct VantoroLdapEntry {
    char name[100];                             // UTF-8
    char number[32];                            // only what is dialled
    VantoroLdapEntry* next;                     // null after the last entry
};

// 1 is success.
int vantoro_ldap_bind(void** handle);           // 0 and a null handle if the server refuses or does not answer
int vantoro_ldap_search(void** handle, unsigned* searchId, const char* number);         // or the beginning of a name
int vantoro_ldap_result(void** handle, unsigned searchId, int seconds, int microseconds, VantoroLdapEntry** list);
void vantoro_ldap_memfree(VantoroLdapEntry* list);

int vantoro_ldap_ubind(void** handle);          // 0; the handle becomes null
