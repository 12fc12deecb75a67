#include "InputHook.h"
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QThread>
#include <algorithm>
#include <climits>
#include <cstdio>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>
#include "BaseDialog.h"
#include "KeyGuard.h"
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
static void (*g_lateKeyProc)(int key) = nullptr;
static bool g_waitsForLoop = false;
static const CPressGuard* g_typedTo = nullptr;  // guard of the screen or call that got the last character

static bool IsRegistered(HookProc proc) { return std::count(g_hooks.begin(), g_hooks.end(), proc) > 0; }

std::string inputHook_TextOf(int key)
{
    const bool isCharacter = key >= ' ' && key <= 0xFFFF && QChar(key).isPrint();
    return isCharacter ? QString(QChar(key)).toStdString() : "";
}

void inputHook_SetPhoneKeyProc(bool (*proc)(int key)) { g_phoneKeyProc = proc; }
void inputHook_SetLateKeyProc(void (*proc)(int key)) { g_lateKeyProc = proc; }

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

// Notices that the event loop runs, even if no key is pressed.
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

static bool HandledByHook(int key, bool pressed)
{
    const std::vector<HookProc> hooks = g_hooks;        // a copy, since a procedure may change the list
    return std::any_of(hooks.begin(), hooks.end(),
                       [=](HookProc proc) { return IsRegistered(proc) && proc(key, pressed); });
}

static bool HandledByDialog(CBaseDialog* dialog, int key)
{
    QWidget* focus = dialog->focusWidget();
    QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier, toQString(inputHook_TextOf(key)));
    return dialog->eventFilter(focus ? focus : dialog, &press);
}

static bool HandledByEdit(QLineEdit* edit, int key)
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

static bool HandledBySoftKey(int key)
{
    return key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4 &&
           GetMainWndInstance()->SoftKeys()->Press(key - PHONE_KEY_HOTKEY1);
}

static bool HandledByScreen(int key)
{
    const QPointer<CBaseDialog> dialog = UIManager_GetTopWindow();
    if (!dialog)
        return false;
    if (HandledByDialog(dialog, key) || !dialog || dialog != UIManager_GetTopWindow())
        return true;
    return HandledBySoftKey(key) || HandledByEdit(qobject_cast<QLineEdit*>(dialog->focusWidget()), key);
}

CPressGuard& inputHook_GuardOf(int key)
{
    static std::map<int, CPressGuard> guards;
    return guards[key == PHONE_KEY_EHS_OPEN ? PHONE_KEY_EHS_CLOSE : key];       // the headset has one button for both
}

// True if the user is still typing, but the screen or call that got the first characters has closed or is covered by
// now. The remaining keys would dial an incomplete number, choose something, or go to another call. So they are dropped
// until a longer pause or another key.
static bool ContinuesLostInput(int key)
{
    static std::optional<unsigned> last;        // ms; none: any key begins anew
    static bool lost = false;
    const bool types = key == PHONE_KEY_BACKSPACE || !inputHook_TextOf(key).empty();
    const unsigned now = etlGetTickCount(), pause = last ? now - *last : UINT_MAX;
    last = types ? std::optional(now) : std::nullopt;
    const bool goesOn = types ? pause < (lost ? 3000 : 1000) : key == PHONE_KEY_OK && pause < 1000;
    const CPressGuard& screen = GetMainWndInstance()->ScreenGuard();
    const bool staysWithCall = g_typedTo != &screen && UIManager_IsInTalk();        // the page over the call has closed
    const unsigned previous = now - pause;
    lost = goesOn && (lost || (g_typedTo && g_typedTo->HasChangedSince(previous)) ||
                      (!staysWithCall && screen.HasChangedSince(previous)));
    g_typedTo = &screen;                        // unless the call gets the key, see inputHook_SendKey
    return lost;
}

static const char* WhyIgnored(int key)          // null: the press counts
{
    if (!CUserPress::IsActive())
        return nullptr;
    if (ContinuesLostInput(key))
        return "the text that it belongs to has gone";
    const bool isProgrammable = dsskey_GetLinekeyIndex(key) >= 0 || key >= PHONE_KEY_MODULE;
    const char* const reason = inputHook_GuardOf(key).WhyIgnored();
    return reason || !isProgrammable ? reason : inputHook_GuardOf(PHONE_KEY_PROGRAMMABLE).WhyIgnored();
}

// Does not name characters, which may be part of a password.
static std::string NameInLog(int key)
{
    char name[20];
    snprintf(name, sizeof name, "key 0x%x", key);
    return inputHook_TextOf(key).empty() ? name : "a character";
}

void inputHook_SendKey(int key, bool pressed)
{
    static std::set<int> ignored;               // until they are released
    if (key == -1 || !IsDelivering() || (!pressed && ignored.erase(key) > 0))
        return;
    CUserPress::SetPressed(inputHook_GuardOf(key));             // some keys act on release
    if (const char* const reason = pressed ? WhyIgnored(key) : nullptr) {
        CPressGuard::LogIgnored(NameInLog(key), reason);
        ignored.insert(key);
        if (g_lateKeyProc)
            g_lateKeyProc(key);
        return;
    }
    if (pressed)
        keyGuard_RestartTimer();
    if (HandledByHook(key, pressed) || !pressed || CPopupBox::TopHandlesKey(key) || HandledByScreen(key))
        return;
    g_typedTo = &inputHook_GuardOf(PHONE_KEY_EHS_CLOSE);        // the digits go to the active call
    if (g_phoneKeyProc)
        g_phoneKeyProc(key);
}

int dsskey_GetLinekeyIndex(int key) { return GetMainWndInstance()->LineKeys()->KeyIndex(key - PHONE_KEY_LINE1); }
