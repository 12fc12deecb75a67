/*
 * Packs a number and its search options into one asynchronous action and reports whether it was
 * started; the receiver gets the result later.
 */
#include "Ldap.h"
#include "configParser.h"
#include "jobrunner.h"

void Ldap_Init() {}
void Ldap_Final() {}

bool Ldap_IsOn() { return configParser_GetConfigInt("LDAPSwitch") == 1; }

bool Ldap_SearchAsync(const char* number, int sort, int exactMatch, NS_TA::CTaskActionCallbackBase* receiver, void*)
{
    // Null and empty text end here, so the receiver is not called.
    if (!number || !*number)
        return false;
    NS_TA::CLdapAction* action = TaskAction_CreateLdapAction();
    action->SetNumber(number);
    action->SetSort(sort != 0);
    action->SetExactMatch(exactMatch != 0);
    action->SetSync(false);
    action->SetCallback(receiver);
    const bool started = TaskAction_ExecAction(action);
    TaskAction_DestroyLdapAction(action);
    return started;
}
