/*
 * Tests which dialog shows, what it looks like and when it is deleted. The pages append each
 * notification to g_told, so a test can compare the exact order in which the manager told them;
 * SetUp empties the list for the next test. Where a message box has to be waiting, the code for
 * that moment is handed to Meanwhile before the box opens.
 */
#include <QLineEdit>
#include <QPointer>
#include "BaseUI.h"
#include "PopupBox.h"
#include "ScreenTest.h"
#include "TestMode.h"

static QStringList g_told;                      // what the dialogs were notified of, in order

struct Page : CBaseDialog {
    Page() : first(new QLineEdit(this)), second(new QLineEdit(this)) { second->move(0, 50); }
    void Uninit() override { g_told += objectName() + " uninit"; }
    // Calls the manager again from inside its own loop. The page has already left the stack by
    // then, so the inner call finds just the pages below it, and the recursion ends.
    void OnReturnToIdle() override
    {
        g_told += objectName() + " return";
        UIManager_ReturnToIdle(false);          // like a wizard that closes itself
    }
    void OnFocusChanged(bool onTop) override { g_told += objectName() + (onTop ? " top" : " covered"); }
    QLineEdit *first, *second;
};

struct Idle : Page {
    // Must equal WINDOW_IDLE: UIManager_ReturnToIdle keeps a dialog of that type and would close
    // this one otherwise.
    Idle() { m_windowType = 1; }
};

class Dialogs : public ScreenTest {
protected:
    void SetUp() override { g_told.clear(); }
};

TEST_F(Dialogs, A_covered_dialog_comes_back_with_its_title_and_focus)
{
    auto* lower = Open<Page>("lower");
    lower->SetTitle("Lower");
    lower->second->setFocus();
    auto* upper = Open<Page>("upper");
    EXPECT_TRUE(upper->isVisible() && !lower->isVisible());
    EXPECT_EQ(Text("labTitle"), "");
    lower->SetTitle("Still lower");             // drawn when it comes up
    EXPECT_EQ(Text("labTitle"), "");

    UIManager_PutPrivateDlg(upper);
    // The manager compares the pointer with its entries and returns, because the first call has
    // removed this one. A second run would add another "upper uninit" to the list below.
    UIManager_PutPrivateDlg(upper);             // is closed already
    EXPECT_EQ(UIManager_GetPrivateDlg("upper"), nullptr);
    EXPECT_EQ(Text("labTitle"), "Still lower");
    EXPECT_EQ(lower->focusWidget(), lower->second);
    // A dialog hears that it is covered before the next one hears that it is on top. On closing,
    // it leaves the stack first, then Uninit runs, and the dialog below is told last.
    EXPECT_EQ(g_told, QStringList({"lower top", "lower covered", "upper top", "upper covered", "upper uninit",
                                   "lower top"}));
}

TEST_F(Dialogs, Returning_to_idle_notifies_the_dialogs_from_the_top_down)
{
    auto* idle = Open<Idle>("idle");
    Open<Page>("a");
    Open<Page>("b");
    g_told.clear();
    UIManager_ReturnToIdle(false);
    EXPECT_EQ(UIManager_GetTopWindow(), idle);
    EXPECT_TRUE(UIManager_IsInIdle());
    // While b handles its return, the nested call removes a, which was not on top and so gets no
    // "covered", and brings up the idle screen. Uninit follows when OnReturnToIdle has returned,
    // so the inner page a comes before b.
    EXPECT_EQ(g_told, QStringList({"b covered", "b return", "a return", "idle top", "a uninit", "b uninit"}));
}

TEST_F(Dialogs, The_window_type_decides_the_area_and_colour_of_a_dialog)
{
    auto* dialog = Open<Page>("area");
    // An area is x, y, width and height. Type 0 covers rows 34 to 231, type 11 adds the 34 rows
    // above, and type 15 also the 40 rows below, up to row 271.
    const struct { int type; QRect area; bool light; } cases[] = {
        {0, {0, 34, 480, 198}, false}, {11, {0, 0, 480, 232}, true}, {15, {0, 0, 480, 272}, false},
    };
    for (const auto& c : cases) {
        dialog->m_windowType = c.type;
        UIManager_UpdateWnd(dialog);
        EXPECT_EQ(dialog->geometry(), c.area) << c.type;
        EXPECT_EQ(dialog->palette().color(QPalette::Window).lightness() > 128, c.light) << c.type;
    }
}

// Servers of the XML browser choose the colour of a line; if they name none, it is white.
TEST_F(Dialogs, Text_of_any_colour_is_readable_on_the_light_page)
{
    auto* dialog = Open<CBaseDialog>("browser");
    dialog->m_windowType = WINDOW_XML_BROWSER;
    UIManager_UpdateWnd(dialog);
    QLabel line("MMMM", dialog);
    for (const QColor colour : {Qt::white, Qt::yellow, Qt::black}) {
        QPalette palette = line.palette();
        palette.setColor(QPalette::WindowText, colour);
        line.setPalette(palette);
        const QImage image = line.grab().toImage();
        // On a light page, readable text needs dark pixels. White has a qGray of 255 and yellow of
        // 215, so either colour drawn unchanged would stay above the limit of 150.
        int darkest = 255;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                darkest = std::min(darkest, qGray(image.pixel(x, y)));
        EXPECT_LT(darkest, 150) << colour.name().toStdString();
    }
}

TEST_F(Dialogs, Covering_a_dialog_does_not_select_its_text)
{
    auto* page = Open<Page>("typing");
    page->first->setFocus();
    Press('1');
    QWidget terminal;                           // the user works in another window meanwhile
    terminal.show();
    terminal.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&terminal));
    UIManager_PutPrivateDlg(Open<Page>("call"));
    // If the return of the page had selected its text, this digit would replace the 1 and leave
    // "2".
    Press('2');
    EXPECT_EQ(page->first->text(), "12");
}

TEST_F(Dialogs, A_dialog_closed_under_its_message_box_lives_until_the_box_returns)
{
    // QPointer becomes null when the object is deleted, which shows the moment of the deletion.
    const QPointer<Page> page = Open<Page>("waiting");
    // The outer function runs while the outer box waits, and opens the inner box; the nested one
    // runs while both wait.
    Meanwhile([=] {
        Meanwhile([=] {
            Press('5');                         // goes to the screen below the boxes
            UIManager_ReturnToIdle(false);      // removes the boxes and closes the page
            // The boxes have been removed already, so this key must not change their result from
            // POPUPBOX_REMOVED to another one.
            Press(PHONE_KEY_OK);
        });
        EXPECT_EQ(MsgBox_PopupMessageBox("inner", "", POPUPBOX_NOTE, 0, "", ""), POPUPBOX_REMOVED);
        // Gives the event loop a chance to delete the page. DeleteClosed must refuse, because one
        // box is still counted as running.
        ProcessEvents();
        EXPECT_TRUE(page);                      // the outer box is still running
    });
    EXPECT_EQ(MsgBox_PopupMessageBox("outer", "", POPUPBOX_NOTE, 0, "", ""), POPUPBOX_REMOVED);
    ASSERT_TRUE(page);
    EXPECT_EQ(page->first->text() + page->second->text(), "");
    // The end of the outer box has requested the deletion again, and now no box holds it up.
    ProcessEvents();
    EXPECT_FALSE(page);
}

TEST_F(Dialogs, A_page_without_a_dialog_class_opens_as_a_plain_page)
{
    BaseUI_RegisterDlgClass();
    // An empty action opens nothing and gives 0. In the next line, the name in the brackets
    // becomes both the name of the dialog and its title.
    EXPECT_EQ(BaseUI_CreateSubPage("", 0), 0);
    EXPECT_EQ(BaseUI_CreateSubPage({"OpenSubPage(main_menu)", 3, nullptr}), 1);
    EXPECT_EQ(UIManager_GetTopWindow()->objectName(), "main_menu");
    EXPECT_EQ(Text("labTitle"), "main_menu");
    Press(PHONE_KEY_HOTKEY4);
    EXPECT_EQ(UIManager_GetTopWindow(), nullptr);

    TestMode_Init();
    TestMode_TestBegin();
    EXPECT_TRUE(TestMode_IsTestRunning());
    Press(PHONE_KEY_CANCEL);
    EXPECT_FALSE(TestMode_IsTestRunning());
}

TEST_F(Dialogs, Notices_are_visible_on_a_page_that_hides_the_title)
{
    auto* page = Open<CBaseDialog>("page");
    page->m_windowType = WINDOW_XML_BROWSER;
    CMainWnd* window = GetMainWndInstance();
    window->ShowDialog(page);
    // Ordinary pages begin at row 34, but this type begins at row 0. So the widget found at row 10
    // tells whether the page or something in front of it is visible there.
    const QPoint inTitle(window->width() / 2, 10);
    window->ShowNotice("Volume 8");
    EXPECT_NE(window->childAt(inTitle), page);
    // A status text has to leave the top rows to the page, and the notice must no longer cover
    // them.
    window->SetStatusText("Speaker");
    EXPECT_EQ(window->childAt(inTitle), page);
}
