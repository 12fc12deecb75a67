#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

CAccount* CTalklogicManager::GetUsableAccount(int accountId, const std::string& server)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::IsAccountEnableToCallout(const CAccount* account) const
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::FormatAccountAndNumber(CCallInfo* info, std::string& number, const std::string& name,
                                               bool dialPlan)
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::GetReplaceNumber(std::string& number, int accountId) const
{
    Absent(__func__);
}
