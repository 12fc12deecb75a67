#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

bool CTalklogicManager::EnterCallOut(const std::string& number, const std::string& name, int accountId, bool confOnTalk,
                                     const CallOut_Param* param)
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::ProcessCallOut(CSingleSession* session, CCallInfo* info, const std::string& number,
                                       const std::string& name, const CallOut_Param* param, bool seizeLine)
{
    Absent(__func__);
}

bool CTalklogicManager::CallOut(CCallInfo* info, const std::string& number, const std::string& name,
                                std::string& failure, const CallOut_Param* param)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::DialByCurrentSession(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

int CTalklogicManager::ProcessMakeCallMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}
