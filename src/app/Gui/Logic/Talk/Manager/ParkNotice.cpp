#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

int CTalklogicManager::ProcessCallParkNotifyMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CTalklogicManager::EnterCallParkNotify(msgObject& msg)
{
    Absent(__func__);
    return {};
}
