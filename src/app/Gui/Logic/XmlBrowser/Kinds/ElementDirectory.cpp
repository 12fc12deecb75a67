#include <pugixml.hpp>
#include "ElementKinds.h"
#include "Elements.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "URIProcesser.h"

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    constexpr int kMaxItems = 30;
    auto directory = std::make_unique<XBDirectoryData>();
    DirectoryAttr& attr = directory->attr;
    NS_XB::ReadAttr(object, attr);
    attr.defaultIndex = NS_XB::ReadDefaultIndex(object);
    attr.next = NS_XB::ReadAttribute(object, "next");
    attr.previous = NS_XB::ReadAttribute(object, "previous");
    for (const pugi::xml_node& node : object.children("MenuItem")) {
        const DirMenuItem item = {NS_XB::ReadDisplayText(node.child("Prompt")), NS_XB::ReadChild(node, "URI")};
        if (!item.prompt.empty())
            directory->items.Add(item);
    }
    const int count = directory->items.size();
    if (count == 0 || count > kMaxItems)
        return nullptr;
    if (attr.defaultIndex >= count)
        attr.defaultIndex = 0;
    NS_XB::ReadSoftkeys(object, directory->softkeys);
    return directory;
}

const ElementKind kDirectoryKind{XML_DIRECTORY, "Directory", Parse, newElement<CElementDirectory>};

bool CElementDirectory::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    switch (action) {
        case XB_ACTION_DIAL:
        case XB_ACTION_OK: {
            const int* index = data.As<int>();
            const DirMenuItem* item = index ? GetItem(*index) : nullptr;
            if (item)
                Browser().URIs().ProcessDial(item->uri.c_str());
            return index;
        }
        case XB_ACTION_LINEKEY: {
            const auto* key = data.As<XBLineKey>();
            const DirMenuItem* item = key ? GetItem(key->focus) : nullptr;
            return item && CallOnLine(key->key, item->uri);
        }
        case XB_ACTION_PREVIOUS:
        case XB_ACTION_NEXT: {
            const DirectoryAttr& attr = GetXData().attr;
            const std::string& page = action == XB_ACTION_NEXT ? attr.next : attr.previous;
            if (!page.empty())
                ProcessLegalURL(page);
            return true;
        }
        default:
            return CElementHaveUIBase::OnAction(action, data, reserved, refresh);
    }
}
