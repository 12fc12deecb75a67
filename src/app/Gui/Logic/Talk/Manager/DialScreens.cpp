#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

bool CTalklogicManager::EnterDialUI(int accountId)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::EnterDialUI(const std::string& number, int accountId, TALK_CALLOUT_TYPE type)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::EnterDialUI(CDssKeyBindSession* key, const std::string& number)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::EnterPredialUI(int key, int accountId)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::EnterRetrieveParkUI(const ETL_StringHelper::chReferenceStringT<char>& number, int accountId)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::CallOutByDsskey(CDssKeyBindSession* key, bool skipCheck, const std::string& number)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::DialByDsskey(CDssKeyBindSession* key, bool skipCheck)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::CallOutBySCALine(int accountId, int index)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::StartByDsskey(CDssKey* key)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::SetNumberToCurrentSession(const std::string& number)
{
    Absent(__func__);
    return {};
}

CDialRoutine* CTalklogicManager::GetDialRoutineFromCurrentSession() const
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::ExitOtherModule()
{
    Absent(__func__);
}
