// What the user does on the talk screen, and with programmable keys.
#include "InputHook.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "callcore.h"

bool CTalklogicManager::ProcessAction(int sessionId, const DataUI2Logic& action)
{
    if (action.eAction == TALK_ACTION_FOCUS_CHANGE) {
        MoveFocus(static_cast<int>(action.wParam));
        return false;
    }
    CBaseSession* session = Sessions().GetSession(sessionId);
    if (!session)
        return false;
    if (action.eAction == TALK_ACTION_KEYPRESS)
        return ProcessKeyPress(session, static_cast<int>(action.wParam), action.pData.As<std::string>());
    ProcessDsskeyAction(session, action.eAction, action.wParam, action.lParam, action.pData);
    return false;
}

// True when nobody else may use the key.
bool CTalklogicManager::ProcessKeyPress(CBaseSession* session, int key, const std::string* softkey)
{
    bool unread = true, passOn = true;
    bool used = session->ProcessFuncKey(key, softkey ? *softkey : "", unread, passOn);
    if (voice_IsChannelKey(key)) {
        if (voice_IsCallCenterMode() && (key == PHONE_KEY_ON_HOOK || key == PHONE_KEY_OFF_HOOK))
            return true;
        used |= session->ProcessChannelKey(key, unread);
    }
    if (used)
        UpdateWnd(UPDATE_ALL);
    return !passOn;
}

bool CTalklogicManager::MoveFocus(int sessionId)
{
    if (Sessions().IsFocusedSession(sessionId))
        return false;
    const bool ended = Sessions().ProcessBeforeSwitchSession();
    const bool moved = Sessions().SetFocusSessionByID(sessionId);
    if (ended || moved)
        UpdateWnd(UPDATE_ALL);
    return ended || moved;
}

bool CTalklogicManager::ProcessDsskeyAction(CBaseSession* session, TALK_ACTION_TYPE action, unsigned wParam, int lParam,
                                            TalkActionData data)
{
    bool unread = true;
    if (!session || !session->OnActionEvent({action, wParam, lParam, data}, unread))
        return false;
    UpdateWnd(UPDATE_ALL);
    return true;
}

bool CTalklogicManager::ProcessClickToDial(uintptr_t wParam, intptr_t lParam)
{
    if (wParam == 0) {
        if (talkLogic_AcceptIncomingCall())
            voice_SwitchChannel(CHANNEL_HANDFREE);
        return true;
    }
    if (lParam != 2)
        return false;
    if (Sessions().GetSessionListSize(true) == 2)
        ProcessAction(static_cast<int>(wParam), {TALK_ACTION_CONF, 0, 0, nullptr});
    return true;
}
