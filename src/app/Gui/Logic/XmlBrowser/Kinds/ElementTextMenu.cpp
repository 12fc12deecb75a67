#include <pugixml.hpp>
#include "CommonAPI.h"
#include "ElementKinds.h"
#include "Elements.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "URIProcesser.h"
#include "callcore.h"
#include "screenscriptui.h"

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR& error)
{
    constexpr size_t kLongestTitle = 256;       // bytes
    constexpr int kMaxItems = 30;
    auto menu = std::make_unique<XBTextMenuData>();
    NS_XB::ReadAttr(object, menu->attr);
    menu->attr.title = CommonAPI_CutText(menu->attr.title, kLongestTitle);
    menu->attr.defaultIndex = NS_XB::ReadDefaultIndex(object);
    menu->attr.wrapList = NS_XB::ReadSwitch(object, "wrapList", true);
    menu->attr.style = NS_XB::ReadWord<MENU_STYLE>(
        object, "style", {{"none", MENU_PLAIN}, {"radio", MENU_RADIO}, {"numbered", MENU_NUMBERED}}, MENU_NUMBERED);
    for (const pugi::xml_node& node : object.children("MenuItem")) {
        const MenuItem item = {NS_XB::ReadDisplayText(node.child("Prompt")), NS_XB::ReadChild(node, "URI"),
                               NS_XB::ReadChild(node, "Dial"), NS_XB::ReadChild(node, "Selection")};
        if (!item.prompt.empty())
            menu->items.Add(item);
    }
    const int count = menu->items.size();
    if (count == 0 || count > kMaxItems) {
        error = count == 0 ? XML_PARSE_NO_OBJECT : XML_PARSE_TOO_LONG;
        return nullptr;
    }
    if (menu->attr.defaultIndex >= count)
        menu->attr.defaultIndex = 0;
    NS_XB::ReadSoftkeys(object, menu->softkeys);
    return menu;
}

const ElementKind kTextMenuKind{XML_TEXT_MENU, "TextMenu", Parse, newElement<CElementTextMenu>};

bool CElementTextMenu::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    const int* index = data.As<int>();
    const MenuItem* item = index ? GetItem(*index) : nullptr;
    switch (action) {
        case XB_ACTION_SELECT:
        case XB_ACTION_OK:
            if (item && !item->uri.empty()) {
                std::string uri = item->uri;
                UpdateURI(uri, *index);
                if (uri.compare(0, 4, "http") == 0)
                    Browser().URIs().ProcessURI(uri);
                else
                    Browser().ShowMessageBox(XB_TIP_INVALID_URI, 2000);
            } else if (item) {
                talkLogic_ShowImpossible();
            }
            return true;
        case XB_ACTION_URI:
            if (const auto* key = data.As<XBUriAndFocus>()) {
                std::string uri = key->uri;
                UpdateURI(uri, key->focus);
                Browser().URIs().ProcessURI(uri);
            }
            return true;
        case XB_ACTION_LINEKEY: {
            const auto* key = data.As<XBLineKey>();
            const MenuItem* chosen = key ? GetItem(key->focus) : nullptr;
            return chosen && CallOnLine(key->key, chosen->dial);
        }
        case XB_ACTION_OFFHOOK:
        case XB_ACTION_HANDFREE:
            if (!item || item->dial.empty())
                return false;
            Browser().URIs().ProcessDial(item->dial.c_str());
            return true;
        default:
            return CElementHaveUIBase::OnAction(action, data, reserved, refresh);
    }
}

void CElementTextMenu::UpdateURI(std::string& uri, int index) const
{
    const MenuItem* item = GetItem(index);
    if (item && (uri.find("http://") != std::string::npos || uri.find("https://") != std::string::npos))
        AddSelectionToURI(uri, item->selection);
}
