#include <pugixml.hpp>
#include <algorithm>
#include <list>
#include "ElementKinds.h"
#include "Elements.h"
#include "Manager/ElementManager.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "URIProcesser.h"
#include "callcore.h"
#include "screenscriptui.h"
#include "threadTimer.h"
#include "trace.h"

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    constexpr int kMaxItems = 30;
    auto commands = std::make_unique<XBExecuteData>();
    commands->attr.beep = NS_XB::ReadSwitch(object, "Beep", true);
    for (const pugi::xml_node& node : object.children("ExecuteItem"))
        commands->items.Add({NS_XB::ReadAttribute(node, "URI")});
    if (commands->items.size() > kMaxItems)
        return nullptr;
    return commands;
}

const ElementKind kExecuteKind{XML_EXECUTE, "Execute", Parse, newElement<CElementExecute>};

static bool PressesKey(const ExecuteItem& item) { return item.uri.rfind("Key:", 0) == 0; }
static bool ControlsCalls(const ExecuteItem& item) { return PressesKey(item) || item.uri.rfind("Dial:", 0) == 0; }

// Keys that a server pushes are meant for the phone, not for a page: they do not type into a form that the user is
// filling in, and a page that was pushed with them is hidden meanwhile. Like remote keys, they do not affect an
// emergency call.
static void Run(CXMLBrowserManager& browser, const XBExecuteData& commands, bool isPushed)
{
    const CElementManager& pages = browser.Elements();
    const bool sparesCalls = isPushed && talkLogic_HasEmergencyCall();
    const bool hasKeys = !sparesCalls && std::any_of(commands.items.begin(), commands.items.end(), PressesKey);
    const bool isCovered = isPushed && hasKeys && XmlBrowserUI_IsOnTop() && !pages.IsFormBeingFilledIn();
    if (isCovered)
        browser.DestroyWnd();
    app_log(MODULE_XML_BROWSER, 6, "loop execute commands. number=[%d]\n", commands.items.size());
    for (const ExecuteItem& item : commands.items) {
        const bool isForForm = isPushed && CURIProcesser::UsesPage(item.uri) && pages.IsFormBeingFilledIn();
        const bool isLeftOut = isForForm || (sparesCalls && ControlsCalls(item));
        app_log(MODULE_XML_BROWSER, 6, "%s %s\n", isLeftOut ? "not now:" : "execute",
                item.uri.substr(0, item.uri.find('?')).c_str());
        if (!isLeftOut)
            browser.URIs().ProcessURI(item.uri);
    }
    if (isCovered && browser.IsAllowShowXML())
        XmlBrowserUI_ComeBack();
}

// Some commands would cut off the beep, so all wait until it has ended.
struct WaitingCommands {
    WaitingCommands(CXMLBrowserManager& toRunIn, std::unique_ptr<XBData> data, bool fromPush)
        : browser(toRunIn), commands(std::move(data)), isPushed(fromPush)
    {
    }
    CXMLBrowserManager& browser;
    const std::unique_ptr<XBData> commands;
    const bool isPushed;
    IntervalTimer timer;
};
static std::list<WaitingCommands> g_waiting;

bool CElementExecute::AfterCreate()
{
    constexpr int kBeepTime = 500;              // ms
    Announce();
    if (!IsNeedPlayBeep()) {
        Run(Browser(), GetXData(), IsPushed());
        return true;
    }
    g_waiting.emplace_back(Browser(), TakeoutData(), IsPushed());
    g_waiting.back().timer.Start(kBeepTime);
    return true;
}

bool CElementExecute::OnTimer(uintptr_t timerId)
{
    const auto ready = std::find_if(g_waiting.begin(), g_waiting.end(),
                                    [=](const WaitingCommands& each) { return each.timer.Is(timerId); });
    if (ready == g_waiting.end())
        return false;
    std::list<WaitingCommands> now;
    now.splice(now.end(), g_waiting, ready);
    now.front().timer.Cancel();
    Run(now.front().browser, static_cast<const XBExecuteData&>(*now.front().commands), now.front().isPushed);
    return true;
}
