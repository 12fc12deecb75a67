#include <pugixml.hpp>
#include "ElementKinds.h"
#include "Elements.h"
#include "ObjectReader.h"
#include "URIProcesser.h"
#include "XMLBrowserManager.h"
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

bool CElementExecute::AfterCreate()
{
    Announce();
    app_log(MODULE_XML_BROWSER, 6, "loop execute commands. number=[%d]\n", GetXData().items.size());
    for (const ExecuteItem& item : GetXData().items) {
        app_log(MODULE_XML_BROWSER, 6, "execute %s\n", item.uri.substr(0, item.uri.find('?')).c_str());
        Browser().URIs().ProcessURI(item.uri);
    }
    return true;
}
