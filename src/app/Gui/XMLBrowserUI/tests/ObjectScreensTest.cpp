/*
 * Drives the real parser and screens with XML texts and simulated key presses, and checks which
 * actions reach the browser's logic. That logic is replaced by functions here that serve one
 * object and write down the actions. Show parses and opens an object, Press plays the keys, and
 * Heard hands over the record and empties it. Other tests check the cutting of texts, the return
 * of interrupted screens, the cancelling of downloads and the keys of locked screens.
 */
#include <gmock/gmock.h>
#include <fstream>
#include "LoadActions.h"
#include "ScreenTest.h"
#include "Widgets/AutoResizeLab.h"
#include "callcore.h"
#include "screenscript.h"
#include "screenscriptui.h"

using testing::ElementsAre;

// Test double of the browser's logic: one open object, and the user's actions that the screens report

static XMLParseData g_object;
// Changes with each Show, so a report can be matched to the object it belongs to.
static int g_id;
// Holds the last view reported for the open object and is given back with its data, which is how a
// reopened screen gets its input again.
static XBView g_view;
static std::vector<std::string> g_heard;
static bool g_inCall;

bool talkLogic_SessionExist(bool) { return g_inCall; }
int dsskey_GetLinekeyIndex(int key) { return key == PHONE_KEY_LINE1 ? 0 : -1; }

bool xmlbrowser_GetData(XMLLogicToUIData& data)
{
    data = {g_object.kind, g_id, g_object.data.get(), &g_view};
    return true;
}

// Records an action as its number followed by its data: item 1 chosen with OK becomes "111 1", and
// a form with the values 75 and x becomes "111 75 x".
bool xmlbrowser_OnAction(int id, XB_ACTION_TYPE action, XBActionData data)
{
    if (const auto* view = data.As<XBView>()) {
        // A screen closed by the next Show still reports under its old id; that view must not
        // reach the new object.
        if (id == g_id)
            g_view = *view;
        return true;
    }
    std::string heard = std::to_string(action);
    if (const auto* item = data.As<int>())
        heard += " " + std::to_string(*item);
    if (const auto* key = data.As<XBUriAndFocus>())
        heard += " " + key->uri;
    if (const auto* form = data.As<XBPageData>())
        for (const auto& [field, text] : *form)
            heard += " " + text;
    // Focus changes are left out, since each movement of the selection would add an entry.
    if (action != XB_ACTION_FOCUS)
        g_heard.push_back(heard);
    return action != XB_ACTION_OFFHOOK && action != XB_ACTION_LINEKEY;         // the item has no number
}

static int g_cancelled;
// Counts the calls and returns true, as the count is then above zero.
bool xmlbrowser_CancelDownload() { return ++g_cancelled; }

class ObjectScreens : public ScreenTest {
protected:
    void SetUp() override { XmlBrowserUI_Init(); }

    static void Show(const std::string& xml)
    {
        std::ofstream("/tmp/object.xml") << xml;
        CXMLParseAction reader("/tmp/object.xml");
        ASSERT_TRUE(reader.Exec()) << xml;
        g_object = reader.TakeoutData();
        // The view is cleared and the id raised before the window updates, so neither old input
        // nor the old screen's farewell report gets into the new object.
        g_view = {};
        ++g_id;
        XmlBrowserUI_UpdateWnd();
        ProcessEvents();
    }
    static std::vector<std::string> Heard() { return std::exchange(g_heard, {}); }
};

TEST_F(ObjectScreens, The_browser_is_told_of_the_users_input_on_each_kind_of_object)
{
    const std::string people = "<MenuItem><Prompt>Ann</Prompt><URI>201</URI></MenuItem>"
                               "<MenuItem><Prompt>Ben</Prompt><URI>202</URI></MenuItem>";
    // The first field starts with 7, so pressing 5 gives 75. The second cannot be edited and is
    // still submitted with its value x.
    const std::string fields =
        "<URL>u</URL><InputField type='number'><Parameter>a</Parameter><Default>7</Default></InputField>"
        "<InputField editable='no'><Parameter>b</Parameter><Default>x</Default></InputField>";
    const std::string key = "<SoftKey index='2'><Label>Go</Label><URI>http://a_b/</URI></SoftKey>";
    // Exit and dial are the same key; the kind of object decides which of the two it means.
    const int select = PHONE_KEY_HOTKEY4, exit = PHONE_KEY_HOTKEY1, dial = PHONE_KEY_HOTKEY1;
    // Items are counted from 0 in the actions but from 1 in defaultIndex, so defaultIndex 2 is
    // reported as item 1. In the LockIn case, cancel and the line key must leave no entry, and the
    // input is still submitted.
    const struct { std::string xml; std::vector<int> keys; std::vector<std::string> heard; } cases[] = {
        {"<XTextMenu>" + people + "</XTextMenu>", {PHONE_KEY_DOWN, PHONE_KEY_OK}, {"111 1"}},
        {"<XTextMenu defaultIndex='2'>" + people + "</XTextMenu>", {select, exit}, {"101 1", "100"}},
        {"<XDirectory>" + people + "</XDirectory>", {PHONE_KEY_DOWN, dial, '#'}, {"103 1", "119 1"}},
        {"<XInputScreen type='number'>" + fields + "</XInputScreen>", {'5', PHONE_KEY_OK}, {"111 75 x"}},
        {"<XInputScreen type='number' LockIn='yes'>" + fields + "</XInputScreen>",
         {'5', PHONE_KEY_CANCEL, PHONE_KEY_LINE1, PHONE_KEY_OK}, {"111 75 x"}},
        {"<XTextScreen><Text>t</Text>" + key + "</XTextScreen>", {PHONE_KEY_HOTKEY1 + 1}, {"102 http://a_b/"}},
    };
    for (const auto& c : cases) {
        Show(c.xml);
        Press(c.keys);
        EXPECT_EQ(Heard(), c.heard) << c.xml;
    }
}

TEST_F(ObjectScreens, A_text_that_is_too_tall_is_truncated_to_fit)
{
    // The texts cover a single word without any blank, such a word after a short one, and many
    // short words.
    const QString word(200, 'W');
    for (const QString& text : {word, "To " + word, QString("To all ").repeated(50)}) {
        AutoResizeLab label(200, 0, nullptr);
        label.SetLabText(text);
        const int room = label.FontlineSpacing() * 3;
        label.ResetSetTextByHeight(room);
        EXPECT_LE(label.CountTextHeight(label.text()), room);
        // The lower limit catches cutting too much. With lines of 20 pixels the room is 60; if
        // "To" alone were left of the second text, its 20 pixels would not exceed 30.
        EXPECT_GT(label.CountTextHeight(label.text()), room / 2) << text.toStdString();
    }
}

TEST_F(ObjectScreens, An_interrupted_screen_returns_with_its_selection_and_input)
{
    std::string items;
    for (int i = 0; i < 12; ++i)
        items += "<MenuItem><Prompt>a</Prompt></MenuItem>";
    const std::string field = "<InputField type='number'><Parameter>a</Parameter></InputField>";
    // Right and down lead to item 8, which is reported only if the selection survives. In the
    // form, 3 is typed after the interruption and must join the 2 in the second field, giving 1
    // and 23, so both the texts and the focused field have to return.
    const struct { std::string xml; std::vector<int> keys; std::string heard; } cases[] = {
        {"<XTextMenu>" + items + "</XTextMenu>", {PHONE_KEY_RIGHT, PHONE_KEY_DOWN}, "111 8"},
        {"<XInputScreen><URL>u</URL>" + field + field + "</XInputScreen>", {'1', PHONE_KEY_DOWN, '2'}, "111 1 23"},
    };
    CDialogFactory::RegisterDialog("Directory", []() -> CBaseDialog* { return new CBaseDialog; });
    for (const auto& c : cases)
        for (const bool call : {true, false}) {
            Show(c.xml);
            Press(c.keys);
            if (call) {
                // For a call, the browser's dialog is closed and opened again, so the screen is
                // rebuilt from the stored view.
                XmlBrowserUI_ExitXBDlg(-1, true);
                XmlBrowserUI_UpdateWnd();
            } else {
                // Here another dialog covers the browser and goes away, and the browser has to
                // come back by itself, without a call to update it.
                CBaseDialog* other = UIManager_CreatePrivateDlg("Directory", "");
                UIManager_UpdateWnd(other);
                UIManager_PutPrivateDlg(other);
            }
            ProcessEvents();
            if (g_object.kind == XML_INPUT_SCREEN)
                Press('3');
            Press(PHONE_KEY_OK);
            EXPECT_THAT(Heard(), ElementsAre(c.heard)) << c.xml << call;
        }
}

// An empty dialog that differs only in its window type, which is what decides whether a download
// is cancelled.
template <int type>
struct Screen : CBaseDialog {
    Screen() { m_windowType = type; }
};

TEST_F(ObjectScreens, Opening_a_phone_page_cancels_the_download_but_a_call_does_not)
{
    const std::function<void()> goOn[] = {[] { Open<Screen<WINDOW_TALK>>("talk"); },
                                          [] { Open<Screen<WINDOW_PAGE>>("page"); }};
    // isPage picks the window to open and is also the expected count: the call leaves it at 0, and
    // the page then raises it to 1.
    for (int isPage = 0; isPage < 2; ++isPage) {
        Open<Screen<WINDOW_IDLE>>("idle");
        XmlBrowserUI_ShowMessage(XB_TIP_LOADING, 0);
        // The box opens from a timer and its call waits until it is closed, so a second timer has
        // to look for it and open the next window meanwhile.
        QTimer watch;
        QObject::connect(&watch, &QTimer::timeout, [&] {
            if (!CPopupBox::Top())
                return;
            watch.stop();
            goOn[isPage]();
        });
        watch.start(0);
        // The time limit keeps the test from hanging if no box appears.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !watch.isActive(); }, 20000));
        EXPECT_EQ(g_cancelled, isPage);
    }
}

TEST_F(ObjectScreens, Requesting_an_object_again_from_a_phone_page_continues_its_download)
{
    // The previous test leaves a count behind.
    g_cancelled = 0;
    Open<Screen<WINDOW_PAGE>>("page");
    int boxes = 0;
    QTimer watch;
    QObject::connect(&watch, &QTimer::timeout, [&] {
        if (!CPopupBox::Top())
            return;
        // On first seeing a box, the tip is requested again. This removes the box while a phone
        // page is on top, which would cancel the download if the newer request did not count as a
        // replacement.
        if (++boxes == 1)
            return XmlBrowserUI_ShowMessage(XB_TIP_LOADING, 0);
        watch.stop();
        // Going to the idle screen removes the last box without a phone page on top, so that must
        // not cancel either.
        Open<Screen<WINDOW_IDLE>>("idle");
    });
    XmlBrowserUI_ShowMessage(XB_TIP_LOADING, 0);
    watch.start(0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !watch.isActive(); }, 20000));
    EXPECT_EQ(g_cancelled, 0);
}

TEST_F(ObjectScreens, The_hook_and_mute_keys_work_even_on_a_locked_screen)
{
    // Static, so that the handler below can use it without capturing anything.
    static std::vector<int> phone;
    inputHook_SetPhoneKeyProc([](int key) {
        phone.push_back(key);
        return true;
    });
    // Hook and mute reach the phone in each case. The line key is held back only by a locked
    // screen outside a call, and the down key never arrives.
    const struct { const char* lock; bool inCall; std::vector<int> phone; } cases[] = {
        {"no",  false, {PHONE_KEY_OFF_HOOK, PHONE_KEY_MUTE, PHONE_KEY_LINE1}},
        {"yes", false, {PHONE_KEY_OFF_HOOK, PHONE_KEY_MUTE}},
        {"no",  true,  {PHONE_KEY_OFF_HOOK, PHONE_KEY_MUTE, PHONE_KEY_LINE1}},
        {"yes", true,  {PHONE_KEY_OFF_HOOK, PHONE_KEY_MUTE, PHONE_KEY_LINE1}},
    };
    for (const auto& c : cases) {
        Show(std::string("<XTextMenu LockIn='") + c.lock + "'><MenuItem><Prompt>a</Prompt></MenuItem></XTextMenu>");
        // The record is emptied after Show, so that only the keys pressed below are compared.
        g_inCall = c.inCall;
        phone.clear();
        Press({PHONE_KEY_OFF_HOOK, PHONE_KEY_MUTE, PHONE_KEY_LINE1, PHONE_KEY_DOWN});
        EXPECT_EQ(phone, c.phone) << c.lock << c.inCall;
    }
    // Restored for the tests that follow, which share this variable.
    g_inCall = false;
}
