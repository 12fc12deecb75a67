#include "AccessManager.h"
#include "IdleScreenUI.h"
#include "SettingRules.h"
#include "UIManager.h"
#include "callcore.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

CAccessManager* CAccessManager::GetInstance()
{
    static auto* const instance = new CAccessManager;
    return instance;
}

// A call that shows the configured display name: PHONE_MSG_MAKE_CALL with an account id + 100 or + 1100.
static bool UsesDisplayName(uint32_t id, uintptr_t wParam)
{
    return id == PHONE_MSG_MAKE_CALL && ((wParam > 90 && wParam < 1000) || (wParam > 1000 && wParam < 2000));
}

static bool IsRemoteRequest(uint32_t id)
{
    return id == PHONE_MSG_MAKE_CALL || id == PHONE_MSG_ACTION_URI || id == PHONE_MSG_REDIRECT_CALL ||
           id == PHONE_MSG_SETPHONE_CFG;
}

bool CAccessManager::ProcessMsg(msgObject& msg)
{
    if (!IsRemoteRequest(msg.id))
        return true;
    app_log(MODULE_PHONEKIT, 6, "CAccessManager::ProcessMsg:0X%x, wParam:%d, lParam:%d\n", msg.id, int(msg.wParam),
            int(msg.lParam));
    if (!AsksBeforeRemoteControl())
        return true;
    if (m_waiting || talkLogic_SessionExist(false)) {
        app_log(MODULE_PHONEKIT, 6, "CAccessManager: Ignore Request On Waiting Authorization !\n");
        msg.ReplyMessage(403);
        return false;
    }
    m_request = {msg.id, msg.wParam, msg.lParam, textOf(msg),
                 UsesDisplayName(msg.id, msg.wParam) ? configParser_GetConfigString("DisplayNameValue") : ""};
    m_delayNotify = true;
    Ask();
    return false;
}

void CAccessManager::Ask()
{
    m_waiting = UIManager_IsInIdle();           // otherwise ClearDelayNotifyFlag sets it later
    if (!m_waiting)
        UIManager_ReturnToIdle(false);          // a half-filled form stays open below the question
    IdleScreenUI_PopupRemoteControlMessage();
}

void CAccessManager::ClearDelayNotifyFlag()
{
    m_delayNotify = false;
    m_waiting = m_request.id != 0;
}

void CAccessManager::SetPermissions(bool allow)
{
    const ActionURIMsg request = std::exchange(m_request, {});
    if (!std::exchange(m_waiting, false) || !allow)
        return;
    configParser_SetConfigInt("AURIShowMsgBoxEnable", 0);
    if (UsesDisplayName(request.id, request.wParam))
        configParser_SetConfigString("DisplayNameValue", request.displayName.c_str());
    EtlMsgHandler_NotifyAppEx(false, request.id, request.wParam, request.lParam, int(request.data.size() + 1),
                              request.data.c_str());
}
