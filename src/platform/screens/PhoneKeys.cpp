#include "PhoneKeys.h"
#include <algorithm>
#include "DeviceLib.h"
#include "FeatureUI.h"
#include "InputHook.h"
#include "KeyPanel.h"
#include "Later.h"
#include "MainWnd.h"
#include "ScreenSaver.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "keypanel.h"
#include "messages.h"
#include "prefs.h"
#include "screenglow.h"

constexpr int kLoudest = 15;
constexpr int kLineKeys = 10;

// Sees every key first.
static bool WatchKey(int key, bool pressed)
{
    if (dsskey_IsEXPKey(key)) {
        CKeyPanel::GetInstance()->UseModuleKey(key, pressed);
        return true;
    }
    if (pressed) {
        screenSaver_End();
        backlight_Reset();
        voice_OnChannelKeyPress(key);
    }
    return false;
}

static void SendToCall(TALK_ACTION_TYPE action, unsigned wParam = 0)
{
    talkLogic_UIEvent(talkLogic_GetFocusedSessionID(), action, wParam, 0, nullptr);
}

// Its soft key is only there when it is possible.
static void JoinCalls(int)
{
    CTalklogicManager* calls = CTalklogicManager::GetInstance();
    CBaseSession* focused = calls->Sessions().GetFocusedSession();
    if (focused && !calls->ProcessDsskeyAction(focused, TALK_ACTION_CONF, 0, 0, nullptr))
        calls->ShowInfo(-1);
}

static void UseChannelKey(int key)
{
    if (!talkLogic_OnKeyPress(key))
        SendToCall(TALK_ACTION_KEYPRESS, key);
}

static void Redial(int)
{
    if (talkLogic_SessionExist(false))
        SendToCall(TALK_ACTION_REDIAL);
    else
        msgPostMsgToThread(msgGetThreadByName("app_phoneui"), PHONE_MSG_BT_REDIAL, 0, 0);
}

// For a moment, in place of the channel.
static void ShowVolume(int volume)
{
    static auto* const end = new CLater(talkUI_UpdateChannelIcon);
    end->Start(2000);
    GetMainWndInstance()->SetStatusText(QString("Volume %1").arg(volume));
}

static void ChangeVolume(int key)
{
    const int step = key == PHONE_KEY_INCREASE ? 1 : -1;
    const int volume = std::clamp(voice_GetVolume(VOLUME_CURRENT) + step, 0, kLoudest);
    voice_SetVolume(volume, VOLUME_CURRENT, true);
    ShowVolume(volume);
    SendToCall(TALK_ACTION_VOLUME_CHANGE, volume);
}

static void PressLineKey(int key)
{
    const int index = dsskey_GetLinekeyIndex(key);
    if (index >= 0)
        dsskey_OnDssKeyClick(DSSKEYINFO(DMT_LINEKEY_MODULE, index, -1));
    else
        CKeyPanel::GetInstance()->TurnPage();
}

// Takes what no screen used.
static bool UsePhoneKey(int key)
{
    static const struct {
        int key;
        void (*use)(int key);
    } keys[] = {
        {PHONE_KEY_HOLD, [](int) { SendToCall(TALK_ACTION_HOLD_SWITCH); }},
        {PHONE_KEY_TRANSFER, [](int) { SendToCall(TALK_ACTION_TRAN); }},
        {PHONE_KEY_CONFERENCE, JoinCalls},
        {PHONE_KEY_MUTE, [](int) { SendToCall(TALK_ACTION_MUTE); }},
        {PHONE_KEY_REDIAL, Redial},
        {PHONE_KEY_DECREASE, ChangeVolume},
        {PHONE_KEY_INCREASE, ChangeVolume},
        {PHONE_KEY_SMS, [](int) { Setting_OnMsgKeyPress(); }},
        {PHONE_KEY_PHONEBOOK, [](int) { DM_EnterLocalDir(0, 1, UIManager_IsInIdle()); }},
    };
    if (key >= PHONE_KEY_LINE1 && key < PHONE_KEY_LINE1 + kLineKeys)
        return PressLineKey(key), true;
    if (voice_IsChannelKey(key))
        return UseChannelKey(key), true;
    for (const auto& candidate : keys)
        if (candidate.key == key)
            return candidate.use(key), true;
    return false;
}

void phoneKeys_Init()
{
    inputHook_RegisterKeyPadHookProc(WatchKey);
    inputHook_SetPhoneKeyProc(UsePhoneKey);
}
