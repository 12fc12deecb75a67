/*
 * Checks how message boxes close, what they show and which new screens push them away.
 * MsgBox_PopupMessageBox returns only when its box is closed, so each test that calls it first
 * hands Meanwhile a function, which acts on the open box.
 */
#include "PopupBox.h"
#include "ScreenTest.h"
#include "WholeFile.h"

class MessageBox : public ScreenTest {};

struct CallScreen : CBaseDialog {
    CallScreen() { m_windowType = WINDOW_TALK; }
};

TEST_F(MessageBox, Closes_on_a_key_on_timeout_or_when_removed)
{
    // A time of 0 leaves the closing to the action; only the row with the empty action sets a
    // timeout, of 1 ms.
    const struct { std::function<void()> act; int timeMs; POPUPBOX_RESULT result; } cases[] = {
        {[] { Press(PHONE_KEY_OK); }, 0, POPUPBOX_OK},
        {[] { Press(PHONE_KEY_HOTKEY1); }, 0, POPUPBOX_OK},
        {[] { Press(PHONE_KEY_HOTKEY4); }, 0, POPUPBOX_CANCEL},
        {[] { Press(PHONE_KEY_CANCEL); }, 0, POPUPBOX_CANCEL},
        {[] {}, 1, POPUPBOX_TIMEOUT},
        {[] { MsgBox_RemoveTopPopupBox(POPUPBOX_OK); }, 0, POPUPBOX_OK},
    };
    for (const auto& c : cases) {
        Meanwhile(c.act);
        EXPECT_EQ(MsgBox_PopupMessageBox("", "", POPUPBOX_NOTE, c.timeMs, "Yes", "No"), c.result);
    }
}

TEST_F(MessageBox, Shows_its_own_soft_keys_and_then_restores_those_of_the_dialog)
{
    auto* dialog = Open<CBaseDialog>("below");
    dialog->InitSoftKeyData();
    dialog->m_softkeys[1].label = "Delete";
    GetMainWndInstance()->DrawSoftkey();
    Meanwhile([] {
        EXPECT_EQ(Text("popupTitle") + "/" + Text("popupText"), "Title/Text <b>");
        // Joining the labels also proves that just one of these three places is filled. Cancel
        // appears although the caller named no button.
        EXPECT_EQ(SoftKey(1) + SoftKey(2) + SoftKey(4), "Cancel");
        Press(PHONE_KEY_OK);                    // no effect without a first button
        EXPECT_TRUE(CPopupBox::Top());
        MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    });
    EXPECT_EQ(MsgBox_PopupMessageBox("Title", "Text <b>", POPUPBOX_NOTE, 0, "", ""), POPUPBOX_REMOVED);
    EXPECT_EQ(SoftKey(2) + SoftKey(4), "Delete");
}

TEST_F(MessageBox, A_question_closes_for_any_new_screen_but_a_note_only_for_a_call)
{
    constexpr int kLong = 60000;
    Open<CBaseDialog>("page");
    // The waits are nested: the outer function runs while the question is open and shows the note,
    // the inner one while the note waits. The question's call can therefore return only after the
    // note's has.
    Meanwhile([] {
        Meanwhile([] {
            auto* next = Open<CBaseDialog>("next");
            auto* window = GetMainWndInstance();
            // Qt paints later children over earlier ones, so the larger index means that the note
            // lies above the new screen.
            EXPECT_GT(window->children().indexOf(CPopupBox::Top()), window->children().indexOf(next));
            Open<CallScreen>("call");
            EXPECT_FALSE(CPopupBox::Top());
        });
        EXPECT_EQ(MsgBox_PopupMessageBox("Not sent", "", POPUPBOX_NOTE, kLong, "", "OK"), POPUPBOX_REMOVED);
    });
    EXPECT_EQ(MsgBox_PopupMessageBox("Delete?", "", POPUPBOX_NOTE, 0, "Delete", ""), POPUPBOX_REMOVED);
}

TEST_F(MessageBox, Reports_any_file_that_could_not_be_written)
{
    Open<CBaseDialog>("page");
    Meanwhile([] { ReplaceFile("/none/settings.ini", "x"); });
    ProcessEvents();
    ProcessEvents();
    EXPECT_EQ(BoxText(), "The phone's memory is full. Delete something and try again.");
}
