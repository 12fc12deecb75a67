#include "PhoneKeys.h"
#include <QApplication>
#include <QEvent>
#include <QLineEdit>
#include <algorithm>
#include <string>
#include <utility>
#include "BaseDialog.h"
#include "DialTarget.h"
#include "FeatureUI.h"
#include "FindRow.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "KeyPanel.h"
#include "PopupBox.h"
#include "ScreenSaver.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "etlBase.h"
#include "keypanel.h"
#include "prefs.h"
#include "screenglow.h"

constexpr int kMaxVolume = 15;
constexpr int kLineKeys = 10;

static bool ActsOnScreenContent(int key)
{
    return key == PHONE_KEY_OK || key == PHONE_KEY_CANCEL || (key >= PHONE_KEY_LEFT && key <= PHONE_KEY_DOWN) ||
           (key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4);
}

static void OnUserActivity()
{
    backlight_Reset();
    keyGuard_RestartTimer();
    screenSaver_Postpone();
}

constexpr char kNext = '>';                     // separates numbers in g_typed, but see EmergencyNumberIn
static std::string g_typed;                     // digits since the last other key, touch or pause
static bool g_hasLateKeys = false;              // the press guard has dropped some of these digits

// False if a message box covers the text field.
static bool IsTypedIntoText()
{
    const CBaseDialog* const screen = UIManager_GetTopWindow();
    return screen && !UIManager_IsInTalk() && qobject_cast<QLineEdit*>(screen->focusWidget()) && !CPopupBox::Top();
}

static void CollectDigit(int key)
{
    constexpr char kTypedIntoTextField = 'A';   // no digit: rules out an emergency number
    constexpr unsigned kPause = 10000;          // ms: older digits, as in a menu, do not count
    constexpr unsigned kPauseWhenLate = 1000;   // ms: begins a new number, since dropped digits are invisible
    static unsigned last = 0;
    const unsigned now = etlGetTickCount(), pause = now - std::exchange(last, now);
    const bool isHeard = UIManager_IsInTalk() && talkLogic_TakesDigits();
    if (pause > kPause || isHeard)
        g_typed.clear();
    if (isHeard)                                // as DTMF, by the far end
        return;
    if (g_hasLateKeys && pause > kPauseWhenLate)
        g_typed += kNext;
    if (g_typed.empty() && UIManager_IsInTalk())
        g_typed = talkUI_GetInputContent();     // continues the number on the dial screen
    g_typed += IsTypedIntoText() ? kTypedIntoTextField : static_cast<char>(key);
}

// Returns the emergency number in the text: the whole text, or its end from a kNext on. "" if there is none.
static std::string EmergencyNumberIn(const std::string& typed)
{
    for (size_t begin = 0; begin != std::string::npos; begin = typed.find(kNext, begin + 1)) {
        std::string number = typed.substr(begin);
        number.erase(std::remove(number.begin(), number.end(), kNext), number.end());
        if (keyGuard_IsEmergencyNumber(number.c_str()))
            return number;
    }
    return "";
}

// 112 and OK place an emergency call on any screen, even if others come up meanwhile.
static bool DialTypedEmergency(int key)
{
    if (IsDigitKey(key)) {
        CollectDigit(key);
        return false;
    }
    const std::string typed = std::exchange(g_typed, "");
    const std::string shown = UIManager_IsInTalk() ? talkUI_GetInputContent() : "";
    const std::string next = typed.substr(typed.rfind(kNext) + 1);
    const bool hasLateKeys = std::exchange(g_hasLateKeys, false);
    const std::string number = (next.empty() || next == shown) && !hasLateKeys ? shown : EmergencyNumberIn(typed);
    const bool isLonger = shown.size() > number.size() && shown.substr(shown.size() - number.size()) == number;
    const bool isScattered = hasLateKeys ? !isLonger : shown.size() < number.size();
    const bool isForCall = !shown.empty() && !isScattered && !CPopupBox::Top();             // the dial screen calls it
    return key == PHONE_KEY_OK && !isForCall && keyGuard_IsEmergencyNumber(number.c_str()) &&
           talkLogic_CallOut(DialTarget{number, ""});
}

void phoneKeys_NoteSent()
{
    if (!g_typed.empty())
        g_typed += kNext;
}

static DSSKEYINFO LineKeyOf(int key)            // invalid if there is none
{
    const int index = dsskey_GetLinekeyIndex(key);
    return index >= 0 ? DSSKEYINFO(DMT_LINEKEY_MODULE, index, -1) : DSSKEYINFO();
}

// An emergency key calls, whatever has just happened to another call. But if the key itself has just changed, the user
// may have meant what the key did before.
static void PressLateEmergencyKey(int key)
{
    const DSSKEYINFO pressed = dsskey_IsEXPKey(key) ? CKeyPanel::GetInstance()->ModuleKeyAt(key) : LineKeyOf(key);
    if (dsskey_IsEmergencyKey(pressed) && !inputHook_GuardOf(key).IgnoresPress())
        dsskey_OnDssKeyClick(pressed);
}

static void OnLateKey(int key)
{
    g_hasLateKeys = true;
    DialTypedEmergency(key);
    PressLateEmergencyKey(key);
    if (key == PHONE_KEY_EHS_OPEN || key == PHONE_KEY_EHS_CLOSE) {      // the headset has switched its link: undoes it
        if (talkLogic_SessionExist(false))
            voice_SwitchEHSStatus();
        else
            voice_CloseEHS();
    }
}

// Sees every touch first, and passes it on to the screen, or to the screen saver over it.
class CTouchWatch : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::MouseButtonPress) {
            OnUserActivity();
            g_typed.clear();
        }
        return false;
    }
};

// Sees every key first, since an emergency key works on every screen.
static bool PreviewKey(int key, bool pressed)
{
    if (dsskey_IsEXPKey(key)) {
        CKeyPanel::GetInstance()->HandleModuleKey(key, pressed);
        return true;
    }
    if (!pressed)
        return false;
    CTalklogicManager::GetInstance()->DrawForProgram();
    OnUserActivity();
    if (screenSaver_End() && ActsOnScreenContent(key))          // the user could not see what the key does
        return true;
    voice_OnChannelKeyPress(key);
    return DialTypedEmergency(key) || (dsskey_IsEmergencyKey(LineKeyOf(key)) && dsskey_OnDssKeyClick(LineKeyOf(key)));
}

static void SendToCall(TALK_ACTION_TYPE action, unsigned wParam = 0)
{
    talkLogic_UIEvent(talkLogic_GetFocusedSessionID(), action, wParam, 0, nullptr);
}

// Unlike soft keys, these keys are there even if the action is not possible: tells the user.
static void RequestCallAction(TALK_ACTION_TYPE action)
{
    CTalklogicManager* calls = CTalklogicManager::GetInstance();
    CBaseSession* focused = calls->Sessions().GetFocusedSession();
    if (focused && !calls->ProcessDsskeyAction(focused, action, 0, 0, nullptr))
        calls->ShowInfo(-1);
}

static void HandleChannelKey(int key)
{
    if (!talkLogic_OnKeyPress(key))
        SendToCall(TALK_ACTION_KEYPRESS, key);
}

static void ChangeVolume(int key)
{
    const int step = key == PHONE_KEY_INCREASE ? 1 : -1;
    const bool isAtRest = !talkLogic_SessionExist(false);
    const VOLUME_TYPE type = isAtRest ? VOLUME_RING : VOLUME_CURRENT;
    const int volume = std::clamp(voice_GetVolume(type) + step, 0, kMaxVolume);
    voice_SetVolume(volume, type, true);
    talkUI_TellHere((isAtRest ? "Ring volume " : "Volume ") + std::to_string(volume));
    SendToCall(TALK_ACTION_VOLUME_CHANGE, volume);
}

static void PressLineKey(int key)
{
    if (const DSSKEYINFO lineKey = LineKeyOf(key); lineKey.valid())
        dsskey_OnDssKeyClick(lineKey);
    else
        CKeyPanel::GetInstance()->TurnPage();
}

// Handles the keys that no screen has used.
static bool HandlePhoneKey(int key)
{
    static const struct {
        int id;
        void (*use)(int key);
    } keys[] = {
        {PHONE_KEY_HOLD, [](int) { RequestCallAction(TALK_ACTION_HOLD_SWITCH); }},
        {PHONE_KEY_TRANSFER, [](int) { RequestCallAction(TALK_ACTION_TRAN); }},
        {PHONE_KEY_CONFERENCE, [](int) { RequestCallAction(TALK_ACTION_CONF); }},
        {PHONE_KEY_MUTE, [](int) { SendToCall(TALK_ACTION_MUTE); }},
        {PHONE_KEY_REDIAL, [](int) { talkLogic_Redial(); }},
        {PHONE_KEY_DECREASE, ChangeVolume},
        {PHONE_KEY_INCREASE, ChangeVolume},
        {PHONE_KEY_SMS, [](int) { Setting_OnMsgKeyPress(); }},
        {PHONE_KEY_PHONEBOOK, [](int) { DM_EnterLocalDir(0, 1, UIManager_IsInIdle()); }},
    };
    const bool isForCall = talkLogic_SessionExist(false) || voice_IsChannelKey(key);
    if (keyGuard_IsLock() && !isForCall)        // the page for the PIN is already open
        return true;
    if (key >= PHONE_KEY_LINE1 && key < PHONE_KEY_LINE1 + kLineKeys) {
        PressLineKey(key);
        return true;
    }
    if (voice_IsChannelKey(key)) {
        HandleChannelKey(key);
        return true;
    }
    if (const auto* row = FindRow(keys, key)) {
        row->use(key);
        return true;
    }
    const bool isForFarEnd = !inputHook_TextOf(key).empty() && !UIManager_IsInTalk() && talkLogic_TakesDigits();
    if (isForFarEnd)                                            // the talk screen has sent its digits itself
        SendToCall(TALK_ACTION_KEYPRESS, key);
    return isForFarEnd;
}

void phoneKeys_Init()
{
    qApp->installEventFilter(new CTouchWatch(qApp));
    inputHook_RegisterKeyPadHookProc(PreviewKey);
    inputHook_SetPhoneKeyProc(HandlePhoneKey);
    inputHook_SetLateKeyProc(OnLateKey);
}
