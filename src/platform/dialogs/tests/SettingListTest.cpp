/*
 * Drives the list of settings on a page with keys, clicks and drags, and checks the selected row,
 * the values and who owns the widgets. Most tests open a FormPage, whose two rows are a choice and
 * a text field. The page keeps these rows in m_vecWidgetPair, so a test can put them into another
 * list or build the page's list again.
 */
#include <QComboBox>
#include <QLineEdit>
#include <QPointer>
#include "BaseSubPage.h"
#include "ScreenTest.h"

struct FormPage : CDlgBaseSubPage {
    FormPage() : choice(new QComboBox(this)), edit(new QLineEdit(this))
    {
        choice->addItems({"one", "two", "three"});
        m_vecWidgetPair = {{"Choice", choice}, {"Edit", edit}};
        AddWidget(m_vecWidgetPair, true, true);
    }
    QComboBox* choice;
    QLineEdit* edit;
};

class SettingList : public ScreenTest {};

TEST_F(SettingList, Goes_through_rows_and_choices_with_the_arrows)
{
    auto* page = Open<FormPage>("form");
    QList<int> rows;
    QObject::connect(page->m_pFrame, &CFrameSetting::CurrentIndexChanged, [&](int row) { rows += row; });
    Press(PHONE_KEY_RIGHT);
    EXPECT_EQ(page->choice->currentText(), "two");
    Press(PHONE_KEY_LEFT);
    // Left from "one" wraps round to the last choice.
    Press(PHONE_KEY_LEFT);
    EXPECT_EQ(page->choice->currentText(), "three");
    Press(PHONE_KEY_DOWN);
    Press('x');
    Press(PHONE_KEY_LEFT);                      // moves the cursor
    Press('w');
    EXPECT_EQ(page->edit->text(), "wx");
    Press(PHONE_KEY_DOWN);
    Press(PHONE_KEY_UP);
    // Neither call may report a change: there is no row 5, and row 1 is already selected. The
    // three reports come from the arrows, which wrap round the two rows: 1, 0, 1.
    page->m_pFrame->SetCurrentIndex(5, false);
    page->m_pFrame->SetCurrentIndex(1, false);
    EXPECT_EQ(rows, QList<int>({1, 0, 1}));
    EXPECT_EQ(page->focusWidget(), page->edit);
}

// The user cannot see the stored password, so he cannot edit a part of it.
TEST_F(SettingList, Replaces_a_stored_password_with_what_is_typed)
{
    auto* page = Open<FormPage>("password");
    page->edit->setEchoMode(QLineEdit::Password);
    // The first key decides: a character or Backspace drops the whole stored password, while Right
    // keeps it, so that "1" is added to "old".
    const struct { std::vector<int> keys; const char* text; } kCases[] = {
        {{'n', 'e', 'w'}, "new"},
        {{'n', PHONE_KEY_UP, PHONE_KEY_DOWN, 'e', 'w'}, "new"},         // half typed: the stored one is already gone
        {{PHONE_KEY_BACKSPACE}, ""},
        {{PHONE_KEY_RIGHT, '1'}, "old1"},
    };
    for (const auto& c : kCases) {
        // Leaves the field, so that the Down key below enters it afresh with the stored password
        // in it.
        page->m_pFrame->SetCurrentIndex(0, true);
        page->edit->setText("old");
        Press(PHONE_KEY_DOWN);
        GetMainWndInstance()->ShowDialog(page);                 // the page was covered for a moment
        Press(c.keys);
        EXPECT_EQ(page->edit->text(), c.text);
    }
    page->edit->setText("old");
    QTest::mouseClick(page->edit, Qt::LeftButton);
    Press('x');
    EXPECT_EQ(page->edit->text(), "x");
}

TEST_F(SettingList, Takes_no_keys_in_a_disabled_row)
{
    auto* page = Open<FormPage>("disabled");
    // Puts the edit first, so that it has the focus before Down is pressed. The "2" must then not
    // end up in the edit either.
    page->AddWidget({{"Edit", page->edit}, {"Choice", page->choice}}, true, true);
    page->choice->setEnabled(false);
    Press('1');
    Press(PHONE_KEY_DOWN);
    Press('2');
    EXPECT_EQ(page->edit->text(), "1");
}

TEST_F(SettingList, Scrolling_by_touch_changes_no_value)
{
    auto* page = Open<FormPage>("scrolled");
    QVector<QWidgetPair> rows = {{"Choice", page->choice}, {"Edit", page->edit}};
    for (int row = 2; row < 10; ++row)
        rows.append({"Text", new QLabel("text", page)});
    page->AddWidget(rows, true, true);
    // The choice moves along with the list, so its own coordinates are worked out anew for each
    // event from a point that is fixed to the page.
    const auto at = [&](int y) { return page->choice->mapFromGlobal(page->mapToGlobal(QPoint(400, y))); };
    QTest::mousePress(page->choice, Qt::LeftButton, {}, at(15));
    for (int y : {5, -40, -84}) {
        // No button changes during the move, but the left one is held, which makes it a drag. From
        // 15 to -84 it covers 99 pixels.
        QMouseEvent move(QEvent::MouseMove, at(y), page->mapToGlobal(QPointF(400, y)), Qt::NoButton, Qt::LeftButton,
                         {});
        QSpontaneKeyEvent::setSpontaneous(&move);
        qApp->notify(page->choice, &move);
    }
    QTest::mouseRelease(page->choice, Qt::LeftButton, {}, at(-84));
    EXPECT_EQ(page->choice->currentText(), "one");
    EXPECT_EQ(rows[3].widget->mapTo(page, QPoint(0, 0)).y(), 3);        // three rows are scrolled out
}

TEST_F(SettingList, A_click_selects_its_row_and_changes_its_choice)
{
    auto* page = Open<FormPage>("touched");
    QTest::mouseClick(page->edit, Qt::LeftButton);
    EXPECT_EQ(page->m_pFrame->GetCurrentIndex(), 1);
    // A click near the right end steps forward, and it selects row 0 although the edit had been
    // selected.
    QTest::mouseClick(page->choice, Qt::LeftButton, {}, {page->choice->width() - 5, 5});
    EXPECT_EQ(page->choice->currentText(), "two");
    EXPECT_EQ(page->m_pFrame->GetCurrentIndex(), 0);
}

TEST_F(SettingList, A_widget_that_is_no_longer_shown_returns_to_its_page)
{
    QWidget container;
    auto* page = new FormPage;
    // These pointers turn null when their widget is deleted, which shows who owned it at that
    // time.
    const QPointer<QLineEdit> edit = page->edit;
    const QPointer<QComboBox> choice = page->choice;
    {
        CFrameSetting list(&container, false, true);
        list.SetContent(page->m_vecWidgetPair, false, true);
        EXPECT_TRUE(isChildOf(edit, &list));
        page->m_pFrame->ClearContent(true);     // no effect: the page's own list no longer has the rows
        EXPECT_TRUE(isChildOf(edit, &list));
        // The choice is left out of the new content, so it goes back to its page, hidden, and dies
        // with that page below.
        list.SetContent({{"Edit", edit}}, false, true);
        EXPECT_EQ(choice->parentWidget(), page);
        EXPECT_TRUE(choice->isHidden());
        delete page;
        EXPECT_TRUE(edit);                      // the list still shows the edit
        EXPECT_FALSE(choice);
    }
    // With its page gone, the edit had nowhere to return to and was deleted together with the
    // list.
    EXPECT_FALSE(edit);
}

// The network page of the start-up wizard does this: a choice decides which rows there are.
TEST_F(SettingList, A_row_may_rebuild_the_list_when_its_value_changes)
{
    auto* page = Open<FormPage>("changing");
    QObject::connect(page->choice, &QComboBox::currentIndexChanged, page, [=](int index) {
        // This runs while the list is still handling the key or click that changed the choice, so
        // the list must cope with losing its rows at that point.
        page->m_pFrame->ClearContent(true);
        page->AddWidget(index == 1 ? page->m_vecWidgetPair.mid(0, 1) : page->m_vecWidgetPair, true, true);
    });
    // Each round goes one forward, one back at the left end and one forward again. Four rounds
    // make four steps through three choices, from "one" to "two", where the edit's row is left
    // out.
    for (int i = 0; i < 4; ++i) {
        Press(PHONE_KEY_RIGHT);
        QTest::mouseClick(page->choice, Qt::LeftButton, {}, {3, 3});
        Press(PHONE_KEY_RIGHT);
        ProcessEvents();
    }
    EXPECT_EQ(page->choice->currentText(), "two");
    EXPECT_FALSE(page->edit->isVisible());
    EXPECT_EQ(page->focusWidget(), page->choice);
}
