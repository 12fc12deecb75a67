/*
 * Tests the XML parser on its own and then the whole browser, with the rest of the phone replaced
 * by fakes. The fakes write each request they get as a line of text into g_asked, which the tests
 * compare with what they expect. The XmlObject tests run a CXMLParseAction directly on a file,
 * while the XmlBrowser tests push files or open URLs and wait with GuiThread::Until for the
 * result. The fakes' flags and the browser object are shared by the tests, so a test that changes
 * a flag has to set it back.
 */
#include <gmock/gmock.h>
#include <fstream>
#include "DssKey.h"
#include "GuiThread.h"
#include "IdleScreenUI.h"
#include "InputHook.h"
#include "Kinds/ElementKinds.h"
#include "LoadActions.h"
#include "Manager/ElementManager.h"
#include "Manager/XMLBrowserLoadMng.h"
#include "Manager/XMLBrowserManager.h"
#include "ResetAndRebootController.h"
#include "Servers.h"
#include "URIProcesser.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "keypanel.h"
#include "screenglow.h"
#include "screenscript.h"
#include "screenscriptui.h"

using testing::ElementsAre;
using testing::IsEmpty;

// What the browser asks of the rest of the phone

static std::vector<std::string> g_asked;
// The order of the lines matters too, since many tests compare the complete list.
static void Note(const std::string& text) { g_asked.push_back(text); }

// With no session ringing, xmlbrowser_Enter calls CoverCall(true) each time in these tests.
bool talkLogic_IsSessionPlayingRing() { return false; }
static bool g_inCall, g_isAnswered, g_anotherRings, g_hasEmergencyCall;
bool talkLogic_HasEmergencyCall() { return g_hasEmergencyCall; }
bool talkLogic_GetIncomingCallNum(std::string&) { return g_anotherRings; }
bool talkLogic_SessionExist(bool) { return g_inCall; }
// A call that is still being dialled is g_inCall without g_isAnswered: the session exists but
// nobody is talking.
bool talkLogic_IsSessionInTalking() { return g_inCall && g_isAnswered; }
bool talkLogic_CallOut(const std::string& number, const std::string&, int account, const CallOut_Param*)
{
    Note("call " + number + " on " + std::to_string(account));
    return true;
}
bool NS_SETTING::CResetAndRebootController::RebootNow(int)
{
    Note("restart");
    return true;
}
void voice_PlayTone(TONE_TYPE, int, CHANNEL_MODE, int) {}
void voice_StopTone(TONE_TYPE) {}
void voice_StopRingInMenu() {}
void backlight_Reset() {}
static bool g_isOnTop;
static int g_drawn;
bool XmlBrowserUI_IsOnTop() { return g_isOnTop; }
static XBView g_typed;                          // in the form that is shown
// Plays the part of a form with typed text: if g_typed holds entries, they go back to the top
// element as XB_ACTION_LEAVE. With nothing entered, no action is sent.
void XmlBrowserUI_KeepInput()
{
    if (!g_typed.entered.empty())
        xmlbrowser_OnAction(CElementManager::GetInstance()->GetTopElementID(), XB_ACTION_LEAVE, &g_typed);
}
// A clock that moves only when Push advances it, so the time between two pushes is exact and does
// not depend on the machine's speed.
static unsigned g_now;
unsigned etlGetTickCount() { return g_now; }
void XmlBrowserUI_UpdateWnd() { ++g_drawn; }
void XmlBrowserUI_ComeBack() { ++g_drawn; }
// Hiding the dialog clears g_isOnTop, which lets dsskey_OnDssKeyClick tell whether a page was
// still in front when a key was pressed.
void XmlBrowserUI_ExitXBDlg(int, bool) { g_isOnTop = false; }
void XmlBrowserUI_DestroyMessage() {}
void XmlBrowserUI_ShowMessage(XB_TIP_TYPE tip, unsigned) { Note("tip " + std::to_string(tip)); }
// Joins the lines into one entry: "one" and "two" give "idle: one two", and an empty list gives
// "idle:".
void IdleScreenUI_UpdateXMLBrowser(VNList<CustomNotify>& lines)
{
    std::string shown = "idle:";
    for (const CustomNotify& line : lines)
        shown += " " + line.text;
    Note(shown);
}
bool dsskey_OnDssKeyClick(DSSKEYINFO key)
{
    Note("key " + std::to_string(key.GetAbsoluteIndex()) + (g_isOnTop ? " in a page" : ""));
    return true;
}
void dsskey_LightCtrl(int key, int light) { Note("light " + std::to_string(key) + " " + std::to_string(light)); }
void dsskey_EXPLightCtrl(int module, int key, int light)
{
    Note("light " + std::to_string(module) + "." + std::to_string(key) + " " + std::to_string(light));
}
static CDssKey g_key;
// Every key has the one configuration in g_key, which a test fills in before it presses the key.
CDssKey* dsskey_GetDsskeyAction(DSSKEYINFO) { return &g_key; }
bool IsDigitKey(int key) { return key >= '0' && key <= '9'; }
void inputHook_SendKey(int key, bool pressed)
{
    const std::string name = key == PHONE_KEY_HOLD ? "hold" : key == PHONE_KEY_OK ? "OK" : std::string(1, char(key));
    // Only the press is noted, so a press with its release counts as one entry.
    if (pressed)
        Note("press " + name);
}
void talkLogic_ShowImpossible() { Note("impossible"); }
DSSKEY_MODULE_TYPE dsskey_GetEXPType() { return DMT_KMX1_MODULE; }

// Zero or fewer repetitions give an empty string.
static std::string Repeat(const std::string& text, int times)
{
    std::string all;
    while (times-- > 0)
        all += text;
    return all;
}

// Each case gives a document, the kind expected from TakeoutData and the error code, where 0 means
// that Exec succeeds. Pairs of cases enclose a limit: 30 menu items pass and 31 fail, 2000
// characters of text pass and 2001 fail.
TEST(XmlObject, An_object_is_parsed_or_rejected_with_an_error_code)
{
    const std::string item = "<MenuItem><Prompt>a</Prompt></MenuItem>";
    const struct { std::string xml; XML_ELEMENT_TYPE kind; int error; } cases[] = {
        {"<other/><XTextMenu>" + Repeat(item, 30) + "</XTextMenu>", XML_TEXT_MENU, 0},
        {"<XTextMenu>" + Repeat(item, 31) + "</XTextMenu>", XML_NO_ELEMENT, XML_PARSE_TOO_LONG},
        {"<XTextMenu><MenuItem/></XTextMenu>", XML_NO_ELEMENT, XML_PARSE_NO_OBJECT},
        {"<XTextScreen><Text>" + std::string(2000, 'a') + "</Text></XTextScreen>", XML_TEXT_SCREEN, 0},
        {"<XTextScreen><Text>" + std::string(2001, 'a') + "</Text></XTextScreen>", XML_NO_ELEMENT, XML_PARSE_TOO_LONG},
        {"<XTextScreen><Text/></XTextScreen>", XML_NO_ELEMENT, XML_PARSE_EMPTY_TEXT},
        {"<XTextScreen><Title/></XTextScreen>", XML_NO_ELEMENT, XML_PARSE_NO_TEXT},
        {"<XFormattedTextScreen><Line/></XFormattedTextScreen>", XML_FORMATTED_TEXT_SCREEN, 0},
        {"<XInputScreen><URL> u </URL><Parameter>p</Parameter></XInputScreen>", XML_INPUT_SCREEN, 0},
        {"<XInputScreen><URL>u</URL><InputField/></XInputScreen>", XML_NO_ELEMENT, XML_PARSE_OTHER},
        {"<XInputScreen type='empty'><URL>u</URL><Parameter>p</Parameter></XInputScreen>", XML_NO_ELEMENT,
         XML_PARSE_OTHER},
        {"<XConfiguration><Other/></XConfiguration>", XML_NO_ELEMENT, XML_PARSE_OTHER},
        {"<XImageMenu><Title/></XImageMenu>", XML_NO_ELEMENT, XML_PARSE_OTHER},
        {"<XNothing/>", XML_NO_ELEMENT, XML_PARSE_NO_OBJECT},
        {"<XTextMenu>", XML_NO_ELEMENT, XML_PARSE_NOT_XML},
        {std::string(1024 * 1024 + 1, ' '), XML_NO_ELEMENT, XML_PARSE_TOO_LONG},
    };
    for (const auto& c : cases) {
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before Exec reads it.
        std::ofstream("/tmp/object.xml") << c.xml;
        CXMLParseAction action("/tmp/object.xml");
        // Only the first 100 characters go into the message, as one case is longer than a
        // megabyte.
        EXPECT_EQ(action.Exec(), c.error == 0) << c.xml.substr(0, 100);
        EXPECT_EQ(action.GetErrorCode(), c.error) << c.xml.substr(0, 100);
        EXPECT_EQ(action.TakeoutData().kind, c.kind) << c.xml.substr(0, 100);
    }
}

// Line breaks and blanks around a value are removed, but those inside it stay: "\n   a b\n  "
// becomes "a b".
TEST(XmlObject, Indented_XML_is_accepted_and_trimmed)
{
    std::ofstream("/tmp/object.xml") << "<XTextMenu>\n <MenuItem>\n  <Prompt>\n   a b\n  </Prompt>\n"
                                        "  <URI>\n   http://u\n  </URI>\n </MenuItem>\n</XTextMenu>";
    CXMLParseAction action("/tmp/object.xml");
    ASSERT_TRUE(action.Exec());
    const XMLParseData object = action.TakeoutData();
    const MenuItem* item = static_cast<const XBTextMenuData&>(*object.data).items.At(0);
    EXPECT_EQ(item->prompt, "a b");
    EXPECT_EQ(item->uri, "http://u");
}

// A menu prompt of 3000 characters is cut to 2000, unlike the text of an XTextScreen, which is
// rejected when it is too long. The URI keeps its 3000 characters, since a shortened address would
// lead elsewhere.
TEST(XmlObject, Long_texts_are_truncated_but_URLs_are_kept_whole)
{
    const std::string text(3000, 'a');
    std::ofstream("/tmp/object.xml") << "<XTextMenu><Title>" + text + "</Title><MenuItem><Prompt>" + text +
                                            "</Prompt><URI>" + text + "</URI></MenuItem></XTextMenu>";
    CXMLParseAction menu("/tmp/object.xml");
    ASSERT_TRUE(menu.Exec());
    const XMLParseData object = menu.TakeoutData();
    const MenuItem* item = static_cast<const XBTextMenuData&>(*object.data).items.At(0);
    EXPECT_EQ(item->prompt.size(), 2000);
    EXPECT_EQ(item->uri, text);

    std::ofstream("/tmp/object.xml") << "<XFormattedTextScreen><Scroll>" + Repeat("<Line>a</Line>", 1500) +
                                            "</Scroll><Line>end</Line></XFormattedTextScreen>";
    CXMLParseAction lines("/tmp/object.xml");
    ASSERT_TRUE(lines.Exec());
    const XMLParseData formatted = lines.TakeoutData();
    EXPECT_EQ(static_cast<const XBFormattedTextData&>(*formatted.data).scroll.size(), 1000);
    EXPECT_EQ(static_cast<const XBFormattedTextData&>(*formatted.data).footer.size(), 1);
}

// Runs each test against the same browser object. m_gui is constructed before the constructor's
// body and destroyed after the destructor's, so both Init and Exit run while it exists.
class XmlBrowser : public testing::Test {
protected:
    XmlBrowser()
    {
        g_asked.clear();
        xmlbrowser_Init();
    }
    // The browser outlives the test, so its pages must be closed here or the next test would start
    // with them open.
    ~XmlBrowser() override { Browser().Exit(); }

    static CXMLBrowserManager& Browser() { return *CXMLBrowserManager::GetInstance(); }

    // Advances the clock, writes the file and then announces it; the message comes last because
    // its handler needs both. The default of 1000 makes a push separate from the one before, while
    // the tests use 10 for objects pushed together.
    static void Push(const std::string& xml, unsigned later = 1000)
    {
        g_now += later;
        std::ofstream("/tmp/XmlBrowserFile.xml") << xml;
        EXPECT_EQ(GuiThread::Hear(PHONE_MSG_XML_PUSH_FILE), 1);
    }

    const GuiThread m_gui;
};

// Also false if the browser has nothing to show, so a false result does not prove that another
// page is open.
static bool IsOpen(XML_ELEMENT_TYPE kind)
{
    XMLLogicToUIData data;
    return xmlbrowser_GetData(data) && data.kind == kind;
}

// Covers the whole path of a form: push, input, request to the server, and the answer as a new
// page above the form.
TEST_F(XmlBrowser, A_form_is_submitted_URL_encoded_and_the_answer_opens_on_top)
{
    // Filled by the server's handler and read only after the answer has opened, when the request
    // is known to have been received.
    std::string request;
    ScriptedServer server([&](int client) {
        request = ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\n\r\n<XTextScreen><Text>thanks</Text></XTextScreen>");
    });
    Push("<XInputScreen><URL>" + server.Url("/a?b=c") + "</URL>"
         "<InputField><Parameter>x</Parameter><Selection>s</Selection></InputField>"
         "<InputField><Parameter>y</Parameter></InputField></XInputScreen>");
    ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_INPUT_SCREEN); }));
    const int form = Browser().Elements().GetTopElementID(), focus = 0;
    // The focus is on the first field, whose selection is "s", and this adds "selection=s" to the
    // request.
    xmlbrowser_OnAction(form, XB_ACTION_FOCUS, &focus);
    const XBPageData values = {{0, "1&2 ="}, {1, "\xC3\xA9"}};
    EXPECT_TRUE(xmlbrowser_OnAction(form, XB_ACTION_OK, &values));
    ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_TEXT_SCREEN); }));
    // The URL already has a query, so the fields are joined to it with "&". In the value "1&2 ="
    // the three special characters become %26, %20 and %3D, and the two UTF-8 bytes of the second
    // value become %C3%A9.
    EXPECT_THAT(request, testing::StartsWith("GET /a?b=c&x=1%262%20%3D&y=%C3%A9&selection=s HTTP/1.1\r\n"));
    EXPECT_TRUE(xmlbrowser_OnAction(Browser().Elements().GetTopElementID(), XB_ACTION_EXIT, nullptr));
    EXPECT_TRUE(IsOpen(XML_INPUT_SCREEN));
    // Number 1 belongs to the first download of the process, so this looks at the right file only
    // if no earlier test has downloaded anything.
    EXPECT_FALSE(std::ifstream("/tmp/XmlBrowserFile1.xml").is_open());
}

TEST_F(XmlBrowser, A_page_requested_twice_opens_twice)
{
    ScriptedServer server([](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\n\r\n<XTextScreen><Text>a</Text></XTextScreen>");
    });
    // The second request is made without waiting for the first page.
    Browser().URIs().ProcessURI(server.Url("/a"));
    Browser().URIs().ProcessURI(server.Url("/a"));
    const auto opens = [] { return IsOpen(XML_TEXT_SCREEN); };
    // Each round closes the page it finds, so the second wait can succeed only if there is another
    // page.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(GuiThread::Until(opens));
        xmlbrowser_OnAction(Browser().Elements().GetTopElementID(), XB_ACTION_EXIT, nullptr);
    }
}

// The actions in "before" run without a call, and those in "during" run once the call screen has
// taken over. The "covers" column says whether the page may then be shown over the call.
TEST_F(XmlBrowser, A_page_covers_the_call_screen_only_if_requested_during_the_call)
{
    ScriptedServer server([](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\n\r\n<XTextScreen><Text>a</Text></XTextScreen>");
    });
    const std::string url = server.Url("/a");
    const auto push = [] { Push("<XTextScreen><Text>a</Text></XTextScreen>"); };
    const struct { const char* what; bool isAnswered; std::function<void()> before, during; bool covers; } cases[] = {
        {"a page that arrives late", true, [&] { xmlbrowser_Enter(url.c_str(), false); }, [] {}, false},
        {"a push while a number is dialled", false, [] {}, push, false},
        {"a push during an active call", true, [] {}, push, true},
        {"a push while another call rings", true, [] { g_anotherRings = true; }, push, false},
        {"a key", false, [] {}, [&] { xmlbrowser_Enter(url.c_str(), true); }, true},
    };
    for (const auto& c : cases) {
        Browser().Exit();
        c.before();
        g_inCall = true;
        g_isAnswered = c.isAnswered;
        // Stands for the call screen coming to the front.
        xmlbrowser_HideXmlBrowser(true);
        c.during();
        // Waits until the page exists, shown or not. IsOpen then tells the two apart, because it
        // asks for the data to be displayed.
        EXPECT_TRUE(GuiThread::Until([] { return Browser().Elements().GetTopElementID() != -1; })) << c.what;
        EXPECT_EQ(IsOpen(XML_TEXT_SCREEN), c.covers) << c.what;
        xmlbrowser_HideXmlBrowser(true);        // back to the call
        g_asked.clear();
        // While the call screen is in front, a tip must not reach the screen either.
        Browser().ShowMessageBox(XB_TIP_LOADING_ERROR, 1);
        EXPECT_THAT(g_asked, IsEmpty()) << c.what;
        // Once the call is over, the page has to appear in all five cases, even if it was held
        // back before.
        g_inCall = g_anotherRings = false;
        xmlbrowser_HideXmlBrowser(false);
        EXPECT_TRUE(IsOpen(XML_TEXT_SCREEN)) << c.what;
    }
}

// A return value of false leaves the key to the phone, as for intercom and paging. A DND key is
// used up with a refusal, and a line key dials the number of the selected item.
TEST_F(XmlBrowser, A_menu_leaves_intercom_and_paging_keys_to_the_phone)
{
    Push("<XTextMenu><MenuItem><Prompt>a</Prompt><Dial>301</Dial></MenuItem>"
         "<MenuItem><Prompt>b</Prompt></MenuItem></XTextMenu>");
    ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_TEXT_MENU); }));
    // The line key is tried on item 1, which has no number, before item 0, because a successful
    // call closes the menu and must come last.
    const struct { DssKey_Type type; const char* value; int item; bool isUsed; const char* asks; } cases[] = {
        {DSSKEY_INTERCOM, "700", 0, false, ""},
        {DSSKEY_PAGING, "224.1.1.1:10000", 0, false, ""},
        {DSSKEY_DND, "", 0, true, "impossible"},
        {DSSKEY_LINE, "0", 1, true, "impossible"},
        {DSSKEY_LINE, "0", 0, true, "call 301 on -1"},        // and closes the menu
    };
    for (const auto& c : cases) {
        DssKeyLogicData record;
        record.eDKType = c.type;
        record.strValue = c.value;
        g_key.InitDssKeyImpl(record);
        g_asked.clear();
        const XBLineKey key = {DSSKEYINFO(DMT_LINEKEY_MODULE, 0, -1), c.item};
        const int menu = Browser().Elements().GetTopElementID();
        EXPECT_EQ(xmlbrowser_OnAction(menu, XB_ACTION_LINEKEY, &key), c.isUsed) << c.type;
        EXPECT_EQ(g_asked.empty() ? "" : g_asked.back(), c.asks) << c.type;
    }
}

// The server reads the request but sends no image, so the download fails after the page is already
// open.
TEST_F(XmlBrowser, A_late_image_does_not_bring_its_page_to_the_front)
{
    ScriptedServer server([](int client) { ScriptedServer::Hear(client, "\r\n\r\n"); });
    for (const bool isOnTop : {true, false}) {
        g_isOnTop = isOnTop;
        Push("<XImageScreen><Image>" + server.Url("/a") + "</Image></XImageScreen>");
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_IMAGE_SCREEN); }));
        const int drawn = g_drawn;
        XMLLogicToUIData data;
        xmlbrowser_GetData(data);
        // A reference, so the wait below sees the state change in the page's own data.
        const IMAGE_STATE& state = static_cast<const XBImageScreenData*>(data.data)->images.At(0)->state;
        EXPECT_TRUE(GuiThread::Until([&] { return state != IMAGE_DOWNLOADING; }));
        // The bool counts as 1 or 0: one more drawing if the page was in front, none if it was
        // not.
        EXPECT_EQ(g_drawn - drawn, isOnTop);
        Browser().Exit();
    }
}

// Tries a status, a command and a broken document on an open form. An object that follows after
// 1000 closes the form, one that follows after 10 leaves it, and so do a document that cannot be
// parsed and a form with typed text.
TEST_F(XmlBrowser, A_push_closes_the_open_page_unless_both_were_pushed_together)
{
    const std::string status = "<XStatus Timeout='0'><Message>a</Message></XStatus>",
                      command = "<XExecute Beep='no'><ExecuteItem URI='Dial:1'/></XExecute>";
    const struct { std::string pushed; unsigned later; bool entered, stays; } cases[] = {
        {status, 1000, false, false}, {command, 1000, false, false}, {"<XTextMenu>", 1000, false, true},
        {status, 10, false, true},    {command, 1000, true, true}};
    for (const auto& c : cases) {
        Push("<XInputScreen><URL>u</URL><Parameter>p</Parameter></XInputScreen>");
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_INPUT_SCREEN); }));
        g_asked.clear();
        // Set before the push, so that the text is there when the browser asks for it through
        // XmlBrowserUI_KeepInput.
        if (c.entered)
            g_typed = {0, {{0, "Zoe"}}};
        Push(c.pushed, c.later);
        // Each kind of push leaves a trace to wait for: an idle line, a call, or a tip for the
        // broken document.
        EXPECT_TRUE(GuiThread::Until([] { return !g_asked.empty(); }));
        EXPECT_EQ(IsOpen(XML_INPUT_SCREEN), c.stays) << c.pushed << c.later;
        g_typed = {};
        Browser().Exit();
    }
    g_asked.clear();
    Push("<XStatus/>");                         // takes the status lines away
    EXPECT_TRUE(GuiThread::Until([] { return !g_asked.empty(); }));
    for (const unsigned later : {10, 1000}) {
        Push("<XTextScreen><Text>a</Text></XTextScreen>");
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_TEXT_SCREEN); }));
        Push("<XTextMenu><MenuItem><Prompt>a</Prompt></MenuItem></XTextMenu>", later);
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_TEXT_MENU); }));
        xmlbrowser_OnAction(Browser().Elements().GetTopElementID(), XB_ACTION_EXIT, nullptr);
        // Closing the menu shows whether the text screen is still below it, which is so only if
        // both came together.
        EXPECT_EQ(IsOpen(XML_TEXT_SCREEN), later == 10);
        Browser().Exit();
    }
}

// The text screen opens above the form in both rounds. After it is closed, the form must be back
// if it was only left, and gone if it had been submitted before.
TEST_F(XmlBrowser, A_pushed_page_does_not_discard_a_form_being_filled_in)
{
    for (const bool isSent : {false, true}) {
        Push("<XInputScreen><URL>u</URL><Parameter>p</Parameter></XInputScreen>");
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_INPUT_SCREEN); }));
        const int form = Browser().Elements().GetTopElementID();
        const XBView view = {0, {{0, "Zoe"}}};
        if (isSent)
            xmlbrowser_OnAction(form, XB_ACTION_OK, &view.entered);
        // Sent in both rounds, so the submission is the only difference between them.
        xmlbrowser_OnAction(form, XB_ACTION_LEAVE, &view);
        Push("<XTextScreen><Text>a</Text></XTextScreen>");
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_TEXT_SCREEN); }));
        xmlbrowser_OnAction(Browser().Elements().GetTopElementID(), XB_ACTION_EXIT, nullptr);
        EXPECT_EQ(IsOpen(XML_INPUT_SCREEN), !isSent);
        Browser().Exit();
    }
}

// The handset may belong to a call that has ended while the form waited.
TEST_F(XmlBrowser, Replacing_the_handset_closes_all_pages_except_a_form_being_filled_in)
{
    for (const bool isEntered : {true, false}) {
        Push("<XInputScreen><URL>u</URL><Parameter>n</Parameter></XInputScreen>");
        ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_INPUT_SCREEN); }));
        if (isEntered)
            g_typed = {0, {{0, "5"}}};
        // The action closes an untouched form, but one with the typed "5" stays open.
        EXPECT_TRUE(xmlbrowser_OnAction(Browser().Elements().GetTopElementID(), XB_ACTION_EXIT_ALL, nullptr));
        EXPECT_EQ(IsOpen(XML_INPUT_SCREEN), isEntered);
        g_typed = {};
        Browser().Exit();
    }
}

// With the form in front, KEY_2 and OK would change or submit it and are dropped, while HOLD and
// the call go through. With the form in the background all four commands are carried out, with or
// without a beep making no difference to the first rule.
TEST_F(XmlBrowser, Pushed_keys_control_the_call_but_do_not_type_into_a_form_being_filled_in)
{
    const std::string commands = "<ExecuteItem URI='Key:KEY_2'/><ExecuteItem URI='Key:OK'/>"
                                 "<ExecuteItem URI='Key:HOLD'/><ExecuteItem URI='Dial:1'/></XExecute>";
    const std::vector<std::string> ofCalls = {"press hold", "call 1 on -1"},
                                   all = {"press 2", "press OK", "press hold", "call 1 on -1"};
    const struct { bool isInFront; const char* beep; std::vector<std::string> asked; } cases[] = {
        {true, "no", ofCalls}, {true, "yes", ofCalls}, {false, "no", all}};
    Push("<XInputScreen><URL>u</URL><Parameter>n</Parameter></XInputScreen>");
    ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_INPUT_SCREEN); }));
    g_typed = {0, {{0, "5"}}};
    for (const auto& c : cases) {
        g_isOnTop = c.isInFront;
        g_asked.clear();
        Push("<XExecute Beep='" + std::string(c.beep) + "'>" + commands);
        // The call is the last command, so once the expected number of entries is there, the keys
        // before it have been dealt with. The comparison that follows also checks their order.
        EXPECT_TRUE(GuiThread::Until([&] { return g_asked.size() >= c.asked.size(); }));
        EXPECT_EQ(g_asked, c.asked) << c.isInFront << c.beep;
    }
    g_typed = {};
    g_isOnTop = false;
}

// Holding and dialling are dropped and only the light is switched. The light command stands last,
// so its entry shows that the other two have been passed over.
TEST_F(XmlBrowser, Pushed_commands_do_not_affect_an_emergency_call)
{
    g_hasEmergencyCall = true;
    Push("<XExecute Beep='no'><ExecuteItem URI='Key:HOLD'/><ExecuteItem URI='Dial:1'/>"
         "<ExecuteItem URI='Led:LINE1=off'/></XExecute>");
    EXPECT_TRUE(GuiThread::Until([] { return !g_asked.empty(); }));
    EXPECT_THAT(g_asked, ElementsAre(testing::StartsWith("light 0 ")));
    g_hasEmergencyCall = false;
}

// The first push beeps, as it does not switch the beep off, and its command waits for that. The
// second has no beep and overtakes it, so call 2 is made before call 1.
TEST_F(XmlBrowser, Commands_run_after_their_beep)
{
    Push("<XExecute><ExecuteItem URI='Dial:1'/></XExecute>");
    Push("<XExecute Beep='no'><ExecuteItem URI='Dial:2'/></XExecute>");
    EXPECT_TRUE(GuiThread::Until([] { return g_asked.size() == 2; }));
    EXPECT_THAT(g_asked, ElementsAre("call 2 on -1", "call 1 on -1"));
}

// The entry must be "key 1" without "in a page", which proves that the page was out of the way
// when the key was pressed. LINE2 is key 1 because the index starts at 0.
TEST_F(XmlBrowser, A_page_hides_while_the_keys_pushed_with_it_are_pressed)
{
    Push("<XTextMenu><MenuItem><Prompt>a</Prompt></MenuItem></XTextMenu>");
    ASSERT_TRUE(GuiThread::Until([] { return IsOpen(XML_TEXT_MENU); }));
    for (const std::string beep : {"no", "yes"}) {
        g_isOnTop = true;
        g_asked.clear();
        const int drawn = g_drawn;
        Push("<XExecute Beep='" + beep + "'><ExecuteItem URI='Key:LINE2'/></XExecute>", 10);
        EXPECT_TRUE(GuiThread::Until([] { return !g_asked.empty(); }));
        EXPECT_THAT(g_asked, ElementsAre("key 1"));
        EXPECT_TRUE(IsOpen(XML_TEXT_MENU));
        // Exactly one drawing, in both the silent and the beeping round.
        EXPECT_EQ(g_drawn, drawn + 1) << "it comes back";
    }
    g_isOnTop = false;
}

// The blanks and line breaks are inside the URI attribute as well as between the elements.
TEST_F(XmlBrowser, Commands_may_be_indented)
{
    Push("<XExecute Beep='no'>\n <ExecuteItem URI='\n  Dial:3\n '/>\n</XExecute>");
    EXPECT_TRUE(GuiThread::Until([] { return !g_asked.empty(); }));
    EXPECT_THAT(g_asked, ElementsAre("call 3 on -1"));
}

TEST_F(XmlBrowser, A_push_by_SIP_NOTIFY_is_rejected_unless_enabled)
{
    const std::string xml = "<XExecute><ExecuteItem URI='Dial:5'/></XExecute>";
    // The message carries a pointer to the text and its length, so the string has to outlive both
    // calls.
    msgObject notify(PHONE_MSG_XML_SIP_NOTIFY, 0, 0, int(xml.size()), xml.data());
    EXPECT_EQ(CXMLBrowserManager::ProcessMSG(notify), -1);
    configParser_SetConfigInt("EnableSIPNotifyPushXML", 1);
    EXPECT_EQ(CXMLBrowserManager::ProcessMSG(notify), 1);
    EXPECT_TRUE(GuiThread::Until([] { return !g_asked.empty(); }));
    // One call after two identical messages shows that the rejected one had no effect.
    EXPECT_THAT(g_asked, ElementsAre("call 5 on -1"));
}

// A second message for session "a" replaces its first and moves behind the line of "b", so "one
// two" turns into "two three".
TEST_F(XmlBrowser, Status_lines_are_replaced_and_removed_by_session_ID)
{
    const auto object = [](const std::string& group, const std::string& text) {
        return "<XStatus SessionID='" + group + "' Timeout='0'><Message>" + text + "</Message></XStatus>";
    };
    for (const auto& xml :
         {object("a", "one"), object("b", "two"), object("a", "three"), object("b", ""), object("", "")}) {
        // Waiting for one more entry after each push gives every object its own line in the list
        // and keeps the order fixed.
        const size_t before = g_asked.size();
        Push(xml);
        ASSERT_TRUE(GuiThread::Until([=] { return g_asked.size() > before; }));
    }
    EXPECT_THAT(g_asked, ElementsAre("idle: one", "idle: one two", "idle: two three", "idle: three", "idle:"));
}

// The first case copies an item as it is and skips an empty one. The second translates names:
// "expkey5" under EXP2 becomes expansion_module.2.key.5, and Intercom becomes 14. Only the first
// "=" separates name and value, so the label keeps "B = b", and the memorykey line is dropped. The
// third joins two items with the same path and session into one section.
TEST_F(XmlBrowser, Settings_are_written_for_the_provisioning_service)
{
    const struct { const char *xml, *file; } cases[] = {
        {"<XConfiguration><Item>account.1.enable = 1</Item><Item/></XConfiguration>",
         "#!version:1.0.0.1\n\naccount.1.enable = 1\n"},
        {"<XConfiguration><Path config='EXP2'><Item>linekey3.DKtype=Intercom</Item>"
         "<Item> expkey5 . Label = B = b </Item><Item>linekey4.DKtype = DND</Item>"
         "<Item>memorykey5.Line=1</Item></Path></XConfiguration>",
         "#!version:1.0.0.1\n\nlinekey.3.type = 14\nexpansion_module.2.key.5.label = B = b\nlinekey.4.type = DND\n"},
        {"<XConfiguration>"
         "<ConfigurationItem><Path>/p</Path><Session>s</Session>"
         "<Parameter>a</Parameter><Value>1</Value></ConfigurationItem>"
         "<ConfigurationItem><Path>/p</Path><Session>s</Session>"
         "<Parameter>b</Parameter><Value>2</Value></ConfigurationItem>"
         "</XConfiguration>",
         "[ s ]\npath = /p\na = 1\nb = 2\n"},
    };
    for (const auto& c : cases) {
        // Reads the whole file anew each time. The file of the previous case still exists, so the
        // wait has to compare contents and not just look for a file.
        const auto written = [] {
            std::ifstream file("/tmp/xml_browser_config.cfg");
            return std::string(std::istreambuf_iterator<char>(file), {});
        };
        Push(c.xml);
        EXPECT_TRUE(GuiThread::Until([&] { return written() == c.file; }, 3)) << written();
    }
}

TEST_F(XmlBrowser, Settings_in_a_page_that_was_opened_and_not_pushed_are_ignored)
{
    ScriptedServer server([](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\n\r\n"
                                    "<XConfiguration Beep='no'><Item>a = forged</Item></XConfiguration>");
    });
    // Known contents to begin with, so that any writing would show up at the end.
    std::ofstream("/tmp/xml_browser_config.cfg") << "none";
    xmlbrowser_Enter(server.Url("/a").c_str(), false);
    const std::string failed = "tip " + std::to_string(XB_TIP_LOADING_ERROR);
    // The tip marks the moment at which the answer has been handled and refused; only then is it
    // worth looking at the file.
    EXPECT_TRUE(GuiThread::Until([&] { return g_asked.back() == failed; }));
    std::string text;
    std::ifstream("/tmp/xml_browser_config.cfg") >> text;
    EXPECT_EQ(text, "none");
}

// Indexes start at 0, so LINE2 is key 1 and EXP-1-40 is light 0.39. Key 109 for EXP-2-40 fits 30
// line keys, 40 keys of the first module and 39 more. LINE31, LINE0, module 7 and key 41 ask for
// nothing, and "Dial:12 34" is cut at the blank.
TEST_F(XmlBrowser, Commands_accept_only_keys_and_lights_that_exist)
{
    for (const char* uri :
         {"Key:LINE2", "Key:LINE31", "Key:LINE0", "Key:EXP-2-40", "Key:EXP-7-1", "Key:EXP-1-41", "Led:LINE1=on",
          "Led:MEMO3_ORANGE=fastflash", "Led:MEMO3_PINK=on", "Led:EXP-1-40-RED=slowflash", "Led:EXP-1-41-RED=on",
          "Led:LINE99=on", "Dial:", "Dial:12 34", "nothing", "Wav.Play:x"})
        Browser().URIs().ProcessURI(uri);
    EXPECT_THAT(g_asked, ElementsAre("key 1", "key 109", "light 0 1", "light 2 13", "light 2 255", "light 0.39 7",
                                     "call 12 on -1"));
    g_asked.clear();
    // A number of 1020 digits is not dialled at all, not even shortened.
    Browser().URIs().ProcessURI("Dial:" + std::string(1020, '1'));
    EXPECT_THAT(g_asked, IsEmpty());
}

// Only scheme, host and port count: the address with an explicit 443 matches because that is the
// default port of https. The rejected ones differ in scheme, port or host, or merely contain the
// right address in their query.
TEST_F(XmlBrowser, The_login_applies_only_to_the_server_that_the_phone_has_opened)
{
    CXMLBrowserLoadMng& loads = Browser().Loads();
    loads.SetLoginServer("https://pbx/menu?x=http://evil/");
    EXPECT_TRUE(loads.IsLoginServer("https://pbx:443/other"));
    for (const char* other : {"http://pbx/", "https://pbx:8443/", "https://pbx.evil/", "https://evil/?https://pbx/",
                              ""})
        EXPECT_FALSE(loads.IsLoginServer(other)) << other;
}

TEST_F(XmlBrowser, The_login_is_not_sent_to_other_servers_that_ask_for_it)
{
    configParser_SetConfigString("XmlBrowserUser", "ann");
    configParser_SetConfigString("XmlBrowserPassword", "secret");
    std::atomic<int> asked{0}, told{0};
    ScriptedServer server([&](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        told += request.find("YW5uOnNlY3JldA==") != std::string::npos;
        ++asked;
        ScriptedServer::Say(client, "HTTP/1.1 401 No\r\nWWW-Authenticate: Basic realm=\"x\"\r\n"
                                    "Content-Length: 0\r\n\r\n");
    });
    // The login belongs to another host than the one that is opened next.
    Browser().Loads().SetLoginServer("http://pbx/");
    Browser().URIs().ProcessURI(server.Url("/a"));
    // Waits for a second request, so the check also covers what the phone sends after it has been
    // refused with 401.
    EXPECT_TRUE(GuiThread::Until([&] { return asked > 1; }));
    EXPECT_EQ(told, 0);
}

// The round with a call comes first and must leave no entry. The list is not cleared in between,
// so the single restart counted afterwards belongs to the second round, which also leaves g_inCall
// false for later tests.
TEST_F(XmlBrowser, A_reboot_command_is_ignored_during_a_call)
{
    for (const bool inCall : {true, false}) {
        g_inCall = inCall;
        Browser().URIs().ProcessURI("Command:Reboot");
        EXPECT_EQ(std::count(g_asked.begin(), g_asked.end(), "restart"), !inCall);
    }
}
