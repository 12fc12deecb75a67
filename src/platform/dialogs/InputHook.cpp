#include "InputHook.h"
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QThread>
#include <algorithm>
#include <utility>
#include <vector>
#include "BaseDialog.h"
#include "KeyGuardTimer.h"
#include "LineKeyPanel.h"
#include "MainWnd.h"
#include "PopupBox.h"
#include "SoftKeyBar.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "etlBase.h"

using HookProc = bool (*)(int key, bool pressed);

static std::vector<HookProc> g_hooks;
static bool (*g_phoneKeyProc)(int key) = nullptr;
static bool g_waitsForLoop = false;
static CPlace g_call;                           // on which the keys for calls act
static bool g_hadCall = false;                  // before it changed
constexpr int kNoKey = 0, kNoHand = -1;
static int g_key = kNoKey;                      // that is being pressed
static int g_changer = kNoHand;                 // whose press has changed the call, and when that was
static unsigned g_changed = 0;

// While it lives, the key is being pressed.
struct CPressed {
    explicit CPressed(int key) : former(std::exchange(g_key, key)) {}
    ~CPressed() { g_key = former; }
    const int former;
};

static bool IsRegistered(HookProc proc) { return std::count(g_hooks.begin(), g_hooks.end(), proc) > 0; }

std::string inputHook_TextOf(int key)
{
    const bool isCharacter = key >= ' ' && key <= 0xFFFF && QChar(key).isPrint();
    return isCharacter ? QString(QChar(key)).toStdString() : "";
}

void inputHook_SetCall(int session)
{
    static int shown = -1;
    if (session != shown) {
        g_hadCall = std::exchange(shown, session) != -1;
        g_changer = CHand::Acts() ? g_key : kNoHand;
        g_changed = etlGetTickCount();
    }
    g_call.Means(std::to_string(session));
}

void inputHook_SetPhoneKeyProc(bool (*proc)(int key)) { g_phoneKeyProc = proc; }

bool inputHook_RegisterKeyPadHookProc(HookProc proc)
{
    if (!proc || IsRegistered(proc))
        return false;
    g_hooks.push_back(proc);
    return true;
}

bool inputHook_UnRegisterKeyPadHookProc(HookProc proc)
{
    const auto hook = std::find(g_hooks.begin(), g_hooks.end(), proc);
    if (hook == g_hooks.end())
        return false;
    g_hooks.erase(hook);
    return true;
}

static bool IsDelivering()
{
    if (g_waitsForLoop && QThread::currentThread()->loopLevel() > 0)
        g_waitsForLoop = false;
    return !g_waitsForLoop;
}

// Sees the event loop run, also when no key comes meanwhile.
struct CLoopWatch : QObject {
    void timerEvent(QTimerEvent*) override
    {
        if (IsDelivering())
            deleteLater();
    }
};

void inputHook_EnableHook(int on)
{
    g_waitsForLoop = !on;
    if (g_waitsForLoop)
        (new CLoopWatch)->startTimer(0);
}

static bool UsedByHook(int key, bool pressed)
{
    const std::vector<HookProc> hooks = g_hooks;        // a procedure may register and remove some
    return std::any_of(hooks.begin(), hooks.end(),
                       [=](HookProc proc) { return IsRegistered(proc) && proc(key, pressed); });
}

static bool UsedByDialog(CBaseDialog* dialog, int key)
{
    QWidget* focus = dialog->focusWidget();
    QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier, toQString(inputHook_TextOf(key)));
    return dialog->eventFilter(focus ? focus : dialog, &press);
}

static bool UsedByEdit(QLineEdit* edit, int key)
{
    if (!edit || edit->isReadOnly() || !edit->isEnabled())
        return false;
    if (const std::string text = inputHook_TextOf(key); !text.empty())
        edit->insert(toQString(text));
    else if (key == PHONE_KEY_BACKSPACE)
        edit->backspace();
    else if (key == PHONE_KEY_LEFT)
        edit->cursorBackward(false);
    else if (key == PHONE_KEY_RIGHT)
        edit->cursorForward(false);
    else
        return false;
    return true;
}

static bool UsedBySoftKey(int key)
{
    return key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4 &&
           GetMainWndInstance()->SoftKeys()->Press(key - PHONE_KEY_HOTKEY1);
}

static bool UsedByScreen(int key)
{
    const QPointer<CBaseDialog> dialog = UIManager_GetTopWindow();
    if (!dialog)
        return false;
    if (UsedByDialog(dialog, key) || !dialog || dialog != UIManager_GetTopWindow())
        return true;
    return UsedBySoftKey(key) || UsedByEdit(qobject_cast<QLineEdit*>(dialog->focusWidget()), key);
}

// Null for keys that always mean the same.
static const CPlace* PlaceOf(int key)
{
    constexpr int kForCalls[] = {PHONE_KEY_OK,         PHONE_KEY_CANCEL,   PHONE_KEY_HOLD,    PHONE_KEY_TRANSFER,
                                 PHONE_KEY_CONFERENCE, PHONE_KEY_HANDFREE, PHONE_KEY_HEADSET, PHONE_KEY_REDIAL};
    if (std::count(std::begin(kForCalls), std::end(kForCalls), key))
        return &g_call;
    const CMainWnd& window = *GetMainWndInstance();
    if (key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4)
        return &window.SoftKeys()->Place(key - PHONE_KEY_HOTKEY1);
    if (key >= PHONE_KEY_LINE1 && key < PHONE_KEY_LINE1 + CLineKeyPanel::kPlaces)
        return &window.LineKeys()->Place(key - PHONE_KEY_LINE1);
    return nullptr;
}

// Somebody types on while the call that took the first digits ends by itself. The rest would call a part of the number,
// or go to another call.
static bool BelongsToLostNumber(int key)
{
    constexpr unsigned kBetweenDigits = 1000;   // ms at most
    static unsigned last = 0;                   // 0: any other key begins anew
    static bool lost = false;
    const bool isDigit = (key >= '0' && key <= '9') || key == '*' || key == '#';
    const unsigned now = etlGetTickCount(), pause = now - std::exchange(last, isDigit ? now : 0);
    lost = (isDigit || key == PHONE_KEY_OK) && pause < kBetweenDigits &&
           (lost || (g_hadCall && g_call.HasChanged(pause)));
    return lost;
}

// Keys of colleagues, and those to park or to forward, act on the call in front, though they look the same for each.
static bool WasMeantForFormerCall(int key)
{
    const bool isProgrammable = key >= PHONE_KEY_MODULE || dsskey_GetLinekeyIndex(key) >= 0;
    return isProgrammable && CHand::Acts() && (g_changer == kNoHand || g_changer == key) &&
           etlGetTickCount() - g_changed < kHandPause;
}

static bool WasMeantForSomethingElse(int key)
{
    if (WasMeantForFormerCall(key))
        return true;
    if (CHand::Acts() && BelongsToLostNumber(key))
        return true;
    if ((key == PHONE_KEY_OK || key == PHONE_KEY_CANCEL) && GetMainWndInstance()->Front().IsDeaf())
        return true;                            // they act on what is in front
    const CPlace* place = PlaceOf(key);
    if (!place || place->IsDeaf())
        return place;
    place->Press();
    return false;
}

void inputHook_SendKey(int key, bool pressed)
{
    if (key == -1 || !IsDelivering() || (pressed && WasMeantForSomethingElse(key)))
        return;
    const CPressed now(key);
    if (pressed)
        keyGuard_RestartTimer();
    if (UsedByHook(key, pressed) || !pressed || CPopupBox::TopUses(key) || UsedByScreen(key))
        return;
    if (g_phoneKeyProc)
        g_phoneKeyProc(key);
}

int dsskey_GetLinekeyIndex(int key) { return GetMainWndInstance()->LineKeys()->KeyIndex(key - PHONE_KEY_LINE1); }
