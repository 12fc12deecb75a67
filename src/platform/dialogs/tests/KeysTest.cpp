/*
 * Follows key presses from the PC's keyboard, the mouse or a program through the hooks, the top
 * dialog and its text field to the phone. Watch and TakeUnused record the two ends of that path.
 * The other main subject is the guard that drops a user's press when its meaning has just changed:
 * tests set an action or a screen, call SkipPressGuard so that it counts as seen, change it and
 * press again. QTest clicks and CUserPress stand for the user, Press for a program. g_ahead moves
 * the clock forward without waiting.
 */
#include <QLineEdit>
#include <cstring>
#include <utility>
#include <vector>
#include "LineKeyPanel.h"
#include "PressGuard.h"
#include "Recorded.h"
#include "ScreenTest.h"
#include "standin.h"

using Codes = std::vector<int>;
static Codes g_pressed, g_released, g_unused;

// Returns false, so that the key goes on to the dialog as if nobody were watching.
static bool Watch(int key, bool pressed)
{
    (pressed ? g_pressed : g_released).push_back(key);
    return false;
}

// Comes last, so g_unused holds the keys that no hook, dialog or text field has taken.
static bool TakeUnused(int key)
{
    g_unused.push_back(key);
    return true;
}

// Tells the guards of these keys what a press would do now, such as "1 hold" for holding call 1.
// The empty text stands for no call. A text that differs from the last one is what makes a guard
// distrust the next press.
static void SetCall(const std::string& action)
{
    for (const int key : {PHONE_KEY_HOLD, PHONE_KEY_HANDFREE, PHONE_KEY_EHS_CLOSE, PHONE_KEY_PROGRAMMABLE})
        inputHook_GuardOf(key).SetAction(action);
}

struct KeyDialog : CBaseDialog {
    KeyDialog() : edit(new QLineEdit(this)) { edit->setFocus(); }
    // Notes each key with the object that it was meant for. If onKey returns true, the event stops
    // here and the text field does not get it; without onKey, it passes on.
    bool eventFilter(QObject* object, QEvent* event) override
    {
        if (event->type() == QEvent::MouseButtonPress)
            ++touches;
        if (event->type() != QEvent::KeyPress)
            return false;
        receiver = object;
        seen.push_back(static_cast<QKeyEvent*>(event)->key());
        return onKey && onKey(seen.back());
    }
    QLineEdit* edit;
    QObject* receiver = nullptr;
    Codes seen;
    int touches = 0;
    std::function<bool(int)> onKey;
};

class Keys : public ScreenTest {
protected:
    void SetUp() override
    {
        g_pressed.clear(), g_released.clear(), g_unused.clear();
        inputHook_RegisterKeyPadHookProc(Watch);
        inputHook_SetPhoneKeyProc(TakeUnused);
    }
    void TearDown() override
    {
        inputHook_UnRegisterKeyPadHookProc(Watch);
        ScreenTest::TearDown();
    }
};

TEST_F(Keys, PC_keys_act_as_phone_keys)
{
    const struct { int key; Qt::KeyboardModifiers modifiers; int code; } cases[] = {
        {Qt::Key_5, {}, '5'},                       {Qt::Key_Asterisk, {}, '*'},
        {Qt::Key_Return, {}, PHONE_KEY_OK},         {Qt::Key_Escape, {}, PHONE_KEY_CANCEL},
        {Qt::Key_Down, {}, PHONE_KEY_DOWN},         {Qt::Key_F4, {}, PHONE_KEY_HOTKEY4},
        {Qt::Key_F10, {}, PHONE_KEY_HANDFREE},      {Qt::Key_F11, {}, PHONE_KEY_DECREASE},
        {Qt::Key_H, Qt::ControlModifier, PHONE_KEY_HOLD},
        {Qt::Key_1, Qt::ControlModifier, PHONE_KEY_LINE1},
        {Qt::Key_0, Qt::ControlModifier, PHONE_KEY_LINE1 + 9},
        {Qt::Key_PageUp, {}, PHONE_KEY_OFF_HOOK},
    };
    Codes expected;
    for (const auto& c : cases) {
        QTest::keyClick(GetMainWndInstance(), Qt::Key(c.key), c.modifiers);
        expected.push_back(c.code);
    }
    EXPECT_EQ(g_pressed, expected);
    EXPECT_EQ(g_released, expected);
    // Page Up has to change the state of the handset as well, not just send its code.
    EXPECT_EQ(standin_get("device", "handset", "down"), "up");

    QTest::keyPress(GetMainWndInstance(), Qt::Key_Shift);
    EXPECT_EQ(g_pressed, expected);             // Shift is no phone key
}

TEST_F(Keys, An_accent_key_combines_with_the_next_letter)
{
    // An accent waits for the next character. Shift does not disturb it, but the cursor key drops
    // it, as does a letter that has no such form. A second accent makes the first one appear as a
    // plain sign and is used up by that, so the letter a stays bare.
    const struct { std::vector<int> keys; const char* text; } kCases[] = {
        {{Qt::Key_Dead_Acute, 'e'}, "\u00E9"},
        {{Qt::Key_Dead_Tilde, Qt::Key_Shift, 'N'}, "\u00D1"},
        {{Qt::Key_Dead_Acute, 'x', 'e'}, "xe"},                // there is no such letter
        {{Qt::Key_Dead_Circumflex, ' '}, "^"},
        {{Qt::Key_Dead_Grave, Qt::Key_Dead_Grave, 'a'}, "`a"},
        {{Qt::Key_Dead_Acute, Qt::Key_Left, 'e'}, "e"},
    };
    auto* dialog = Open<KeyDialog>("accents");
    // The dialog has just come up by itself, and the clicks below count as the user's, which the
    // guard could drop.
    SkipPressGuard();
    for (const auto& c : kCases) {
        dialog->edit->clear();
        for (const int key : c.keys) {
            // Codes below 256 are characters and carry themselves as text. Accent, Shift and
            // cursor keys have larger codes and carry none.
            const QString text = key < 256 ? QString(QChar(key)) : "";
            QTest::sendKeyEvent(QTest::Click, GetMainWndInstance(), Qt::Key(key), text, {});
        }
        EXPECT_EQ(dialog->edit->text(), c.text);
    }
}

TEST_F(Keys, A_key_goes_to_the_dialog_then_the_text_field_then_the_phone)
{
    auto* dialog = Open<KeyDialog>("Keys");
    dialog->onKey = [](int key) { return key == '#'; };
    constexpr int kUmlaut = 0xFC;
    // The dialog takes the #. The 1 and the umlaut are typed, the cursor goes back by one, the 3
    // is inserted between them and Backspace deletes it again. Nobody wants the mute key, so it
    // alone reaches the phone.
    for (int key : Codes{'1', '#', kUmlaut, PHONE_KEY_LEFT, '3', PHONE_KEY_BACKSPACE, PHONE_KEY_MUTE})
        Press(key);
    EXPECT_EQ(dialog->receiver, dialog->edit);
    EXPECT_EQ(dialog->seen.size(), 7u);         // once each
    EXPECT_EQ(dialog->edit->text(), "1\u00FC");
    EXPECT_EQ(g_unused, Codes{PHONE_KEY_MUTE});

    // A field that cannot be edited must leave the digit to the phone instead of swallowing it.
    dialog->edit->setReadOnly(true);
    Press('4');
    EXPECT_EQ(dialog->edit->text(), "1\u00FC");
    EXPECT_EQ(g_unused.back(), '4');
}

TEST_F(Keys, Ignores_a_call_key_when_another_call_has_just_taken_over)
{
    const auto hold = [] { QTest::keyClick(GetMainWndInstance(), Qt::Key_H, Qt::ControlModifier); };
    SetCall("1 hold");
    SkipPressGuard();
    SetCall("2 hold");                          // the first call has ended by itself
    hold();
    EXPECT_EQ(g_unused, Codes());
    Press(PHONE_KEY_HOLD);                      // presses by programs always count
    SkipPressGuard();
    hold();
    // The first entry comes from Press, the second from the user's press after the guard's time;
    // the first press of the user has left none.
    EXPECT_EQ(g_unused, (Codes{PHONE_KEY_HOLD, PHONE_KEY_HOLD}));
}

TEST_F(Keys, Ignores_further_digits_when_their_call_has_just_ended)
{
    const auto type = [](int digit) { QTest::keyClick(GetMainWndInstance(), Qt::Key(digit)); };
    SetCall("1 hold");
    SkipPressGuard();
    type('1');
    SetCall("");                                // the call has ended by itself
    Recorded();
    type('2');
    EXPECT_EQ(Recorded("press"), Lines{"press ignored: a character, the text that it belongs to has gone"});
    // At 2900 ms after the 2, the 3 still belongs to the lost number. The 4 follows after 3000 ms
    // without a digit and therefore counts.
    g_ahead += 2900;
    type('3');                                  // part of the same number
    EXPECT_EQ(g_unused, Codes{'1'});
    g_ahead += 3000;
    type('4');                                  // begins another number
    SetCall("2 answer");
    // The 5 continues the number begun with the 4, which the ringing call has interrupted, so it
    // is dropped. OK is no character, and 1000 ms after the change it counts again.
    type('5');
    g_ahead += 1000;
    QTest::keyClick(GetMainWndInstance(), Qt::Key_Return);      // answers the ringing call
    EXPECT_EQ(g_unused, (Codes{'1', '4', PHONE_KEY_OK}));
}

TEST_F(Keys, Ignores_further_typing_when_its_screen_has_just_been_replaced)
{
    // In the first case the form stays on top, because the call that ends lies below it. In the
    // second the call covers the form. In the third the dialog remains but its subject changes,
    // which has to count like another screen.
    const struct {
        const char* what;
        std::function<void(KeyDialog* form, KeyDialog* call)> happens;
        const char* text;                       // in the form after typing 1, the event, and typing 2 and 3
    } cases[] = {
        {"a call below it ends", [](auto*, auto* call) { UIManager_PutPrivateDlg(call); }, "123"},
        {"somebody is called", [](auto*, auto* call) { UIManager_UpdateWnd(call); }, "1"},
        {"it shows something else", [](auto* form, auto*) {
            form->m_subject = "pushed";
            GetMainWndInstance()->DrawSoftkey(form);
        }, "1"},
    };
    for (const auto& c : cases) {
        auto* call = Open<KeyDialog>("call");
        auto* form = Open<KeyDialog>("form");
        SkipPressGuard();
        QTest::keyClick(GetMainWndInstance(), Qt::Key_1);
        c.happens(form, call);
        QTest::keyClick(GetMainWndInstance(), Qt::Key_2);
        // The pause is too short to begin a new text, so the 3 shares the fate of the 2.
        g_ahead += 700;
        QTest::keyClick(GetMainWndInstance(), Qt::Key_3);
        EXPECT_EQ(form->edit->text(), c.text) << c.what;
        form->seen.clear(), call->seen.clear();
        QTest::keyClick(GetMainWndInstance(), Qt::Key_Return);
        // The division gives 1 for "123" and 0 for "1": OK reaches one dialog if the typing went
        // on, and neither of them if it was cut off.
        EXPECT_EQ(form->seen.size() + call->seen.size(), strlen(c.text) / 3) << c.what;
        UIManager_PutPrivateDlg(form);
        UIManager_PutPrivateDlg(call);
    }
}

TEST_F(Keys, Text_can_be_typed_on_a_screen_that_has_come_up_by_itself_weeks_ago)        // such as that for the PIN
{
    auto* dialog = Open<KeyDialog>("lock");
    // These are 2,592,000,000 ms, more than a signed 32-bit number can hold, so a comparison of
    // times that turns negative would show here. The u keeps the product itself from overflowing.
    g_ahead += 30u * 24 * 3600 * 1000;
    QTest::keyClick(GetMainWndInstance(), Qt::Key_1);
    QTest::keyClick(GetMainWndInstance(), Qt::Key_2);
    EXPECT_EQ(dialog->edit->text(), "12");
}

TEST_F(Keys, A_double_press_of_OK_opens_menus_but_never_calls)
{
    auto* dialog = Open<KeyDialog>("list");
    // Replaces the softkey and draws it, which is how the guard learns what OK would do now.
    const auto show = [=](const char* action, int tone) {
        dialog->m_softkeys = {{tone, action, action, {}, nullptr}};
        GetMainWndInstance()->DrawSoftkey(dialog);
    };
    const auto press = [](Qt::Key key) { QTest::keyClick(GetMainWndInstance(), key); };
    int calls = 0;
    // OK on a plain softkey opens the list, whose softkey then calls Anna; OK on such a calling
    // softkey counts as a call. The second of two quick presses must therefore be dropped.
    dialog->onKey = [&](int key) {
        if (key == PHONE_KEY_OK)
            dialog->m_softkeys[0].type == SOFTKEY_GOOD ? void(++calls) : show("Call Anna", SOFTKEY_GOOD);
        if (key == PHONE_KEY_DOWN)
            show("Call Bert", SOFTKEY_GOOD);
        return true;
    };
    show("Open", SOFTKEY_PLAIN);
    SkipPressGuard();
    show("Select", SOFTKEY_PLAIN);
    SkipPressGuard();
    press(Qt::Key_Return);
    press(Qt::Key_Return);
    EXPECT_EQ(calls, 0);
    // The softkey changes here too, from Anna to Bert, but through the user's own key, so the next
    // OK counts at once.
    press(Qt::Key_Down);                        // after moving the cursor the user has seen the list
    press(Qt::Key_Return);
    EXPECT_EQ(calls, 1);
}

TEST_F(Keys, A_line_key_ignores_a_press_when_it_has_just_got_another_action)
{
    auto* keys = GetMainWndInstance()->LineKeys();
    // A press straight after the change counts if it still does the same. The colleague's state
    // goes from 1 to 2 but the action stays "call 201"; when it becomes "pick up **201", the press
    // is dropped. A key with index -1 turns the pages, whatever its state.
    const struct {
        const char* what;
        LineKeyFace before, after;
        bool counts;
    } cases[] = {
        {"another call rings on the line", {7, "100", 1}, {7, "100", 4}, false},
        {"a colleague talks", {7, "Anna", 1, false, true, "call 201"}, {7, "Anna", 2, false, true, "call 201"}, true},
        {"a colleague's phone rings", {7, "Anna", 1, false, true, "call 201"},
         {7, "Anna", 4, false, true, "pick up **201"}, false},
        {"a key on another page flashes", {-1, "More", 0}, {-1, "More", 4}, true},
    };
    for (const auto& c : cases) {
        keys->SetFace(0, c.before);
        SkipPressGuard();
        keys->SetFace(0, c.after);
        g_unused.clear();
        QTest::keyClick(GetMainWndInstance(), Qt::Key_1, Qt::ControlModifier);
        // The bool compares as 0 or 1, the number of presses that reached the phone.
        EXPECT_EQ(g_unused.size(), c.counts) << c.what;
    }
}

TEST_F(Keys, A_key_that_closes_a_dialog_does_not_reach_the_one_below)
{
    auto* below = Open<KeyDialog>("Below");
    auto* above = Open<KeyDialog>("Above");
    // Returns false, so the dialog does not claim the key. The key handling has to notice by
    // itself that the dialog has closed, and give the 7 neither to the one below nor to the phone.
    above->onKey = [=](int) { UIManager_PutPrivateDlg(above); return false; };
    Press('7');
    EXPECT_EQ(UIManager_GetTopWindow(), below);
    EXPECT_EQ(below->edit->text(), "");
    EXPECT_EQ(g_unused, Codes());
    Press('8');                                 // the next key goes to the dialog below
    EXPECT_EQ(below->edit->text(), "8");
}

// Returns true for the first key, because the removal succeeds, and so takes that key. Afterwards
// it is no longer called.
static bool TakeOnce(int, bool) { return inputHook_UnRegisterKeyPadHookProc(TakeOnce); }

TEST_F(Keys, A_key_hook_may_unregister_itself_while_it_handles_a_key)
{
    EXPECT_TRUE(inputHook_RegisterKeyPadHookProc(TakeOnce));
    Press('1');
    Press('2');
    EXPECT_EQ(g_pressed, (Codes{'1', '2'}));    // the test's other hook comes first and sees both keys
    EXPECT_EQ(g_unused, Codes{'2'});
    EXPECT_FALSE(inputHook_UnRegisterKeyPadHookProc(TakeOnce));
}

TEST_F(Keys, Disabled_keys_are_dropped_until_the_event_loop_runs)
{
    inputHook_EnableHook(0);
    Press('0');
    // Handling the waiting events directly is not enough to enable the keys: the second 0 is
    // dropped as well.
    QApplication::processEvents();
    Press('0');
    EXPECT_EQ(g_pressed, Codes());
    // Runs inside ProcessEvents, so the 1 shows that keys count as soon as the loop runs, not just
    // after it.
    Meanwhile([] { Press('1'); });
    ProcessEvents();
    Press('2');
    EXPECT_EQ(g_pressed, (Codes{'1', '2'}));

    inputHook_EnableHook(0);
    ProcessEvents();                            // no key comes while it runs
    Press('3');
    EXPECT_EQ(g_pressed.back(), '3');
}

TEST_F(Keys, Keys_on_the_screen_can_be_clicked_with_the_mouse)
{
    auto* window = GetMainWndInstance();
    auto* dialog = Open<KeyDialog>("Mouse");
    const LineKeyFace faces[] = {{7, "Bob", 0}, {-1, "1/2", 0}};    // the second turns the pages
    EXPECT_EQ(dsskey_GetLinekeyIndex(PHONE_KEY_LINE1), -1);
    window->LineKeys()->SetFace(0, faces[0]);
    window->LineKeys()->SetFace(1, faces[1]);
    window->LineKeys()->Open();
    EXPECT_EQ(dsskey_GetLinekeyIndex(PHONE_KEY_LINE1), 7);
    // A key that turns the pages has no line key index, so the answer is the same as for a key
    // without a face or for a digit.
    EXPECT_EQ(dsskey_GetLinekeyIndex(PHONE_KEY_LINE1 + 1), -1);
    EXPECT_EQ(dsskey_GetLinekeyIndex('1'), -1);

    SkipPressGuard();
    // The names of the widgets count from 1 and the key codes from their base, so softkey2 sends
    // PHONE_KEY_HOTKEY1 + 1 and linekey10 sends PHONE_KEY_LINE1 + 9.
    QTest::mouseClick(window->findChild<QAbstractButton*>("softkey2"), Qt::LeftButton);
    QTest::mouseClick(window->findChild<QAbstractButton*>("linekey10"), Qt::LeftButton);
    EXPECT_EQ(g_pressed, (Codes{PHONE_KEY_HOTKEY1 + 1, PHONE_KEY_LINE1 + 9}));
    EXPECT_EQ(g_released, g_pressed);
    EXPECT_EQ(dialog->touches, 0);
    std::vector<int> held;
    const auto connection = QObject::connect(window->LineKeys(), &CLineKeyPanel::LongPressed,
                                             [&](int place) { held.push_back(place); });
    // The right button stands for a long press. It reports place 6 for linekey7, counted from 0,
    // and sends no key, so g_pressed keeps its two entries.
    QTest::mouseClick(window->findChild<QAbstractButton*>("linekey7"), Qt::RightButton);
    QObject::disconnect(connection);
    EXPECT_EQ(held, Codes{6});
    EXPECT_EQ(g_pressed.size(), 2u);
    QTest::mouseClick(dialog->edit, Qt::LeftButton);
    EXPECT_EQ(dialog->touches, 1);              // the dialog gets touches inside it
}

// During a call, a colleague's key would forward the call to him.
TEST_F(Keys, Ignores_a_colleagues_key_when_the_call_has_just_changed)
{
    auto* keys = GetMainWndInstance()->LineKeys();
    keys->Open();
    keys->SetFace(0, {7, "Anna", 2});
    keys->SetFace(1, {-1, "More", 0});
    constexpr int kModuleKey = PHONE_KEY_MODULE + 3;
    const auto press = [](int key) {
        // Marks the key as pressed by the user for as long as this object lives; without it the
        // guard would let the key through.
        const CUserPress userPress;
        inputHook_SendKey(key, true);
    };
    SetCall("");
    SkipPressGuard();
    // The same text again is no change, so the module key below must count.
    SetCall("");                                // there is no call yet
    press(kModuleKey);
    EXPECT_EQ(std::exchange(g_unused, {}), Codes{kModuleKey});
    SetCall("2 hold");                          // a call has just come in
    // The first two keys could forward the new call and are dropped. The third has the face with
    // index -1 and just turns the pages, so it counts.
    for (const int key : {int(PHONE_KEY_LINE1), kModuleKey, PHONE_KEY_LINE1 + 1})
        press(key);
    EXPECT_EQ(g_unused, Codes{PHONE_KEY_LINE1 + 1});
    inputHook_SetPhoneKeyProc([](int key) {     // each press answers
        g_unused.push_back(key);
        SetCall("2 hold");
        return true;
    });
    for (const int key : {int(PHONE_KEY_LINE1), int(PHONE_KEY_HANDFREE)}) {
        SetCall("2 answer");
        SkipPressGuard();
        g_unused.clear();
        // The first press answers and thereby changes the call to "2 hold". The same key pressed
        // again is dropped, but the module key counts, since the user has caused this change
        // himself.
        for (const int pressed : {key, key, kModuleKey})
            press(pressed);
        EXPECT_EQ(g_unused, (Codes{key, kModuleKey})) << "the second press would end the call";
    }
}

// Module keys act on release.
TEST_F(Keys, A_double_press_of_a_module_key_answers_but_does_not_hang_up)
{
    // Static, because a lambda that becomes a plain function pointer cannot capture a local
    // variable. It keeps its value after the test and is therefore set to 0 separately.
    static int acts;
    acts = 0;
    // The first release answers and turns the action into "1 hold"; a second one that got through
    // would raise acts to 2. The pointer is kept in a variable because the same value is needed to
    // unregister the hook.
    bool (*const answer)(int, bool) = [](int, bool pressed) {
        if (!pressed)
            SetCall(++acts > 1 ? "1 answer" : "1 hold");
        return false;
    };
    inputHook_RegisterKeyPadHookProc(answer);
    SetCall("1 answer");
    SkipPressGuard();
    // Two complete presses in quick succession. Dropping the second press is not enough: its
    // release, on which the key acts, has to be dropped with it.
    for (const bool pressed : {true, false, true, false}) {
        const CUserPress userPress;
        inputHook_SendKey(PHONE_KEY_MODULE, pressed);
    }
    EXPECT_EQ(acts, 1);
    inputHook_UnRegisterKeyPadHookProc(answer);
}
