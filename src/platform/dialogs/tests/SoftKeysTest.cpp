/*
 * Checks the four soft keys below the screen: where their actions go, how More turns pages, and
 * what happens when the dialog, the receiver or the keys change around a press. A test fills
 * m_softkeys of a dialog and calls DrawSoftkey, which brings them to the screen. Actions are
 * collected in string lists by SoftKeyReceiver or ActionDialog, so a test can tell which of them
 * got a press.
 */
#include <QLineEdit>
#include "InputMethod.h"
#include "ScreenTest.h"

// Soft keys name their slot as text through SLOT, so this class needs Q_OBJECT and the moc file
// included at the end.
class SoftKeyReceiver : public QObject {
    Q_OBJECT
public:
    QStringList actions;
    std::function<void()> onKey;
public slots:
    void OnSoftKey(qSoftButton* button)
    {
        actions += button->GetActionText();
        if (onKey)
            onKey();
    }
};

class SoftKeys : public ScreenTest {
protected:
    // Label and action are the same text, so tests can compare either. A key without a receiver
    // sends its action to OnAction of the dialog.
    static CSoftKeyBarData Key(const char* action, QObject* receiver = nullptr)
    {
        CSoftKeyBarData key;
        key.action = action;
        key.label = action;
        key.slot = SLOT(OnSoftKey(qSoftButton*));
        key.receiver = receiver;
        return key;
    }
    static QStringList Labels() { return {SoftKey(1), SoftKey(2), SoftKey(3), SoftKey(4)}; }
};

struct ActionDialog : CBaseDialog {
    bool OnAction(const QString& action) override
    {
        actions += action;
        return true;
    }
    QStringList actions;
};

TEST_F(SoftKeys, Soft_keys_run_their_actions_and_More_turns_the_page)
{
    auto* dialog = Open<ActionDialog>("keys");
    SoftKeyReceiver receiver;
    // Five keys do not fit into four places, so the last place becomes More: a, b, c on the first
    // page, d_e and f on the second. The next More leads back to the first.
    dialog->m_softkeys = {Key("a", &receiver), Key("b"), Key("c"), Key("d_e", &receiver), Key("f")};
    GetMainWndInstance()->DrawSoftkey(dialog);
    EXPECT_EQ(Labels(), QStringList({"a", "b", "c", "More"}));
    Press(PHONE_KEY_HOTKEY1);
    Press(PHONE_KEY_HOTKEY1 + 1);
    Press(PHONE_KEY_HOTKEY4);
    GetMainWndInstance()->DrawSoftkey(dialog);  // the same keys: the page stays
    EXPECT_EQ(Labels(), QStringList({"d_e", "f", "", "More"}));
    Press(PHONE_KEY_HOTKEY1);
    Press(PHONE_KEY_HOTKEY1 + 2);               // an empty place
    Press(PHONE_KEY_HOTKEY4);
    EXPECT_EQ(SoftKey(1), "a");
    EXPECT_EQ(receiver.actions, QStringList({"a", "d_e"}));
    EXPECT_EQ(dialog->actions, QStringList("b"));
}

TEST_F(SoftKeys, The_page_behind_More_stays_while_its_keys_keep_their_meaning)
{
    auto* dialog = Open<ActionDialog>("rows");
    // The subject is added to the action but not to the label, as in "delete Bob" under the label
    // "delete".
    const auto show = [=](const char* subject, const char* first = "call") {
        dialog->m_softkeys = {Key("back"), Key(first), Key("new"), Key("delete"), Key("clear")};
        for (CSoftKeyBarData& key : dialog->m_softkeys)
            key.action += std::string(" ") + subject;
        GetMainWndInstance()->DrawSoftkey(dialog);
        return SoftKey(1).toStdString();
    };
    show("Ann");
    Press(PHONE_KEY_HOTKEY4);
    EXPECT_EQ(show("Bob"), "delete");           // the next row is selected
    // Here a key of the first page changes as well, from "call" to "open", and the second page
    // still stays.
    EXPECT_EQ(show("Eve", "open"), "delete");
    MsgBox_Tell("", "A message");
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    EXPECT_EQ(SoftKey(1), "delete");
    // The labels remain as they were, so it is the new beginning of the actions that brings back
    // the first page.
    for (CSoftKeyBarData& key : dialog->m_softkeys)
        key.action = "17 " + key.action;        // another call
    GetMainWndInstance()->DrawSoftkey(dialog);
    EXPECT_EQ(SoftKey(1), "back");
}

TEST_F(SoftKeys, Soft_keys_survive_the_deletion_of_their_dialog_or_receiver)
{
    auto* dialog = Open<ActionDialog>("closing");
    auto* receiver = new SoftKeyReceiver;
    // Events are processed inside the slot, so the dialog can be gone before the handling of the
    // click goes on. Nothing after the slot may rely on the dialog or its keys.
    receiver->onKey = [=] {
        UIManager_PutPrivateDlg(dialog);        // like a message that arrives during the press
        ProcessEvents();
    };
    dialog->m_softkeys = {Key("close", receiver)};
    GetMainWndInstance()->DrawSoftkey(dialog);
    // Mouse clicks count as presses by the user, which are dropped shortly after a key has
    // changed.
    SkipPressGuard();
    QTest::mouseClick(GetMainWndInstance()->findChild<QPushButton*>("softkey1"), Qt::LeftButton);
    EXPECT_EQ(UIManager_GetTopWindow(), nullptr);
    EXPECT_EQ(SoftKey(1), "");

    auto* next = Open<ActionDialog>("next");
    next->m_softkeys = {Key("gone", receiver), Key("alive")};
    GetMainWndInstance()->DrawSoftkey(next);
    // A key whose receiver has died does nothing. It is not treated like a key without a receiver,
    // so "gone" never reaches the dialog.
    delete receiver;
    Press(PHONE_KEY_HOTKEY1);
    Press(PHONE_KEY_HOTKEY1 + 1);
    EXPECT_EQ(next->actions, QStringList("alive"));
}

TEST_F(SoftKeys, A_key_held_during_a_screen_change_does_nothing_on_the_new_screen)
{
    auto* first = Open<ActionDialog>("first");
    first->m_softkeys = {Key("back")};
    GetMainWndInstance()->DrawSoftkey();
    auto* button = GetMainWndInstance()->findChild<QPushButton*>("softkey1");
    SkipPressGuard();
    // The press begins on the first screen and ends on the second. Its action must go to the
    // first, once, and the release must not trigger "answer".
    QTest::mousePress(button, Qt::LeftButton);
    auto* call = Open<ActionDialog>("call");
    call->m_softkeys = {Key("answer")};
    GetMainWndInstance()->DrawSoftkey();
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_EQ(first->actions, QStringList("back"));
    EXPECT_EQ(call->actions, QStringList());
    button->click();
    EXPECT_EQ(call->actions, QStringList("answer"));
}

TEST_F(SoftKeys, Ignores_a_press_that_was_meant_for_the_previous_soft_key)
{
    auto* dialog = Open<ActionDialog>("hasty");
    const auto show = [=](const char* first, const char* second) {
        dialog->m_softkeys = {Key(first), Key(second)};
        GetMainWndInstance()->DrawSoftkey(dialog);
    };
    const auto click = [=](int place) {
        // Only the actions of this click are returned, but they stay in the list, which is why
        // "end" is still there before "answer" in the last check.
        dialog->actions.clear();
        QTest::mouseClick(GetMainWndInstance()->findChild<QPushButton*>(QString("softkey%1").arg(place)),
                          Qt::LeftButton);
        return dialog->actions.join(" ").toStdString();
    };
    show("give up", "end");
    SkipPressGuard();
    // Only the first key gets a new action. The second stays "end", so a click on it counts at
    // once: each key is guarded by itself.
    show("answer", "end");                      // the key changes by itself
    EXPECT_EQ(click(1), "");
    EXPECT_EQ(click(2), "end");
    Press(PHONE_KEY_HOTKEY1);                   // presses by programs always count
    EXPECT_EQ(dialog->actions, QStringList({"end", "answer"}));
}

TEST_F(SoftKeys, The_IME_soft_key_shows_the_input_method)
{
    auto* dialog = Open<CBaseDialog>("ime");
    QLineEdit edit;
    qInstallIME(&edit, "123_Dial,abc,ABC,123");
    dialog->m_softkeys = {Key("IME")};
    auto* window = GetMainWndInstance();
    window->DisplayIMESoftkey(&edit);
    EXPECT_EQ(SoftKey(1), "123_Dial");
    SetCurrentInputMethod(&edit, EDIT_TYPE_IPV4);
    window->SwitchNextIMEName(&edit);           // after the last method comes the first
    EXPECT_EQ(SoftKey(1), "123_Dial");
    window->SwitchNextIMEName(&edit);
    EXPECT_EQ(SoftKey(1), "abc");
    // Without an edit there is no input method to name, so the label becomes empty.
    window->SwitchNextIMEName(nullptr);
    EXPECT_EQ(SoftKey(1), "");
}

#include "SoftKeysTest.moc"
