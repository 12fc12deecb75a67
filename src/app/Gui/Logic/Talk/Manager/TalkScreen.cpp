#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

void CTalklogicManager::UpdateWnd(UPDATE_REASON reason)
{
    Absent(__func__);
}

void CTalklogicManager::DelayUpdateUI(unsigned ms)
{
    Absent(__func__);
}

void CTalklogicManager::GetDataToUI(DataLogic2UI& data)
{
    Absent(__func__);
}

void CTalklogicManager::GetDataByAccountBlaIndex(int accountId, int blaIndex, DataLogic2UI& data)
{
    Absent(__func__);
}

std::list<DataLogic2UI> CTalklogicManager::GetSessionData(int start, int count)
{
    Absent(__func__);
    return {};
}

int CTalklogicManager::GetFocusedSessionIndex() const
{
    Absent(__func__);
    return {};
}

int CTalklogicManager::GetAmountOfSession(bool onlyVisible) const
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::ShowInfo(int code)
{
    Absent(__func__);
}

void CTalklogicManager::SetLight(const CBaseSession* session)
{
    Absent(__func__);
}
