#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

bool CTalklogicManager::ProcessAction(int sessionId, const DataUI2Logic& action)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::ProcessDsskeyAction(CBaseSession* session, TALK_ACTION_TYPE action, unsigned wParam, int lParam,
                                            TalkActionData data)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::ProcessClickToDial(uintptr_t wParam, intptr_t lParam, bool& update)
{
    Absent(__func__);
    return {};
}
