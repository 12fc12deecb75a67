#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

int CTalklogicManager::ProcessIncomingCall(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::ProcessCallForward(CAccount* account, int callId, ForwardType type)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::RefuseCallByDNDOn(const CAccount* account) const
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::IsRefuseIntercomCall() const
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::IsMaxSessionNum() const
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::SaveNoTalkingCallLog(CAccount* account, const sipua_ext_user_info_t* caller, CALL_TYPE kind,
                                             int callId, ForwardType type)
{
    Absent(__func__);
}

void CTalklogicManager::ProcessBeforeAnswerCall(CSingleSession* answering)
{
    Absent(__func__);
}
