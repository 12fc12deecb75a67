#include <pugixml.hpp>
#include <algorithm>
#include <cstring>
#include "CommonAPI.h"
#include "ElementKinds.h"
#include "Elements.h"
#include "ObjectReader.h"

// Plain text

static std::unique_ptr<XBData> ParseText(const pugi::xml_node& object, XML_PARSE_ERROR& error)
{
    constexpr size_t kLongestText = 2000;       // bytes
    auto screen = std::make_unique<XBTextScreenData>();
    NS_XB::ReadAttr(object, screen->attr);
    screen->attr.doneAction = NS_XB::ReadAttribute(object, "doneAction");
    screen->attr.wrapList = NS_XB::ReadSwitch(object, "wrapList", true);
    screen->text = object.child("Text").text().get();
    if (screen->text.empty() || screen->text.size() > kLongestText) {
        error = !object.child("Text")   ? XML_PARSE_NO_TEXT
                : screen->text.empty() ? XML_PARSE_EMPTY_TEXT
                                       : XML_PARSE_TOO_LONG;
        return nullptr;
    }
    NS_XB::ReadSoftkeys(object, screen->softkeys);
    return screen;
}

const ElementKind kTextScreenKind{XML_TEXT_SCREEN, "TextScreen", ParseText, newElement<CElementTextScreen>};

bool CElementTextScreen::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    if (action != XB_ACTION_OK)
        return CElementHaveUIBase::OnAction(action, data, reserved, refresh);
    ProcessLegalURL(GetXData().attr.doneAction);
    return true;
}

// Formatted text: header lines, a part that scrolls, footer lines

// Reads lines until `room`, in bytes, is used up. Short lines count as kMinLineSize.
static pugi::xml_node ReadLines(pugi::xml_node line, ItemList<LineData>& lines, int& room)
{
    constexpr int kMinLineSize = 50;
    for (; strcmp(line.name(), "Line") == 0; line = line.next_sibling()) {
        LineData data;
        NS_XB::ReadLineStyle(line, data);
        data.text = CommonAPI_CutText(line.text().get());
        room -= std::max(int(data.text.size()), kMinLineSize);
        if (room >= 0)
            lines.Add(data);
    }
    return line;
}

static std::unique_ptr<XBData> ParseFormatted(const pugi::xml_node& object, XML_PARSE_ERROR& error)
{
    if (!object.first_child()) {
        error = XML_PARSE_NO_OBJECT;
        return nullptr;
    }
    auto screen = std::make_unique<XBFormattedTextData>();
    NS_XB::ReadAttr(object, screen->attr);
    screen->attr.doneAction = NS_XB::ReadAttribute(object, "doneAction");
    int forEnds = 10000, forScroll = 50000;     // 1000 lines, or fewer long ones
    pugi::xml_node next = ReadLines(object.first_child(), screen->header, forEnds);
    for (; strcmp(next.name(), "Scroll") == 0; next = next.next_sibling())
        ReadLines(next.first_child(), screen->scroll, forScroll);
    ReadLines(next, screen->footer, forEnds);
    NS_XB::ReadSoftkeys(object, screen->softkeys);
    return screen;
}

const ElementKind kFormattedTextKind{XML_FORMATTED_TEXT_SCREEN, "FormattedTextScreen", ParseFormatted,
                                     newElement<CElementFormattedText>};

bool CElementFormattedText::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    if (action != XB_ACTION_OK)
        return CElementHaveUIBase::OnAction(action, data, reserved, refresh);
    ProcessLegalURL(GetXData().attr.doneAction);
    return true;
}
