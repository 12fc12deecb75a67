#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

std::string CTalklogicManager::GetNameFromContact(const std::string& number, bool searchRemote)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::SearchFromLDAP(CSingleSession* session)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::ProcessLdap(const LDAPSearchInfo* search, CCallInfo* info,
                                    const std::list<NS_TA::LDAPITEMINFO>* results)
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::UpdateCallerImage(int callId, const std::string& url)
{
    Absent(__func__);
}
