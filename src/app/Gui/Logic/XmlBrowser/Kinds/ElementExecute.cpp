#include <pugixml.hpp>
#include <algorithm>
#include <list>
#include "ElementKinds.h"
#include "Elements.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "URIProcesser.h"
#include "threadTimer.h"
#include "trace.h"

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    constexpr int kMostItems = 30;
    auto commands = std::make_unique<XBExecuteData>();
    commands->attr.beep = NS_XB::ReadSwitch(object, "Beep", true);
    for (const pugi::xml_node& node : object.children("ExecuteItem"))
        commands->items.Add({NS_XB::ReadAttribute(node, "URI")});
    if (commands->items.size() > kMostItems)
        return nullptr;
    return commands;
}

const ElementKind kExecuteKind{XML_EXECUTE, "Execute", Parse, newElement<CElementExecute>};

static void Run(CXMLBrowserManager& browser, const XBExecuteData& commands)
{
    app_log(MODULE_XML_BROWSER, 6, "loop execute commands. number=[%d]\n", commands.items.size());
    for (const ExecuteItem& item : commands.items) {
        app_log(MODULE_XML_BROWSER, 6, "execute %s\n", item.uri.substr(0, item.uri.find('?')).c_str());
        browser.URIs().ProcessURI(item.uri);
    }
}

// Some commands end the beep, so all wait for it.
struct WaitingCommands {
    WaitingCommands(CXMLBrowserManager& toRunIn, std::unique_ptr<XBData> data)
        : browser(toRunIn), commands(std::move(data))
    {
    }
    CXMLBrowserManager& browser;
    const std::unique_ptr<XBData> commands;
    IntervalTimer timer;
};
static std::list<WaitingCommands> g_waiting;

bool CElementExecute::PressesKeys() const
{
    const auto& items = GetXData().items;
    return std::any_of(items.begin(), items.end(), [](const ExecuteItem& item) {
        return item.uri.find("Key:") != std::string::npos;
    });
}

bool CElementExecute::AfterCreate()
{
    constexpr int kBeepTime = 500;              // ms
    Announce();
    if (!IsNeedPlayBeep()) {
        Run(Browser(), GetXData());
        return true;
    }
    g_waiting.emplace_back(Browser(), TakeoutData());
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
    Run(now.front().browser, static_cast<const XBExecuteData&>(*now.front().commands));
    return true;
}
