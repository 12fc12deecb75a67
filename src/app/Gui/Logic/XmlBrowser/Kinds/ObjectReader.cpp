#include "ObjectReader.h"
#include <pugixml.hpp>
#include <algorithm>
#include <climits>
#include <cstdlib>
#include "CommonAPI.h"

namespace NS_XB {

static std::string Trimmed(const char* text) { return CommonAPI_TrimWhitespaceFromString(text, TRIM_BOTH); }

std::string ReadAttribute(const pugi::xml_node& node, const char* name)
{
    return Trimmed(node.attribute(name).value());
}

std::string ReadText(const pugi::xml_node& node) { return Trimmed(node.text().get()); }
std::string ReadChild(const pugi::xml_node& node, const char* name) { return ReadText(node.child(name)); }
std::string ReadDisplayText(const pugi::xml_node& node) { return CommonAPI_CutText(ReadText(node)); }

bool ReadSwitch(const pugi::xml_node& node, const char* name, bool fallback)
{
    return ReadWord<bool>(node, name, {{"yes", true}, {"no", false}, {"", fallback}}, fallback);
}

int ReadNumber(const pugi::xml_node& node, const char* name, int fallback)
{
    const std::string text = ReadAttribute(node, name);
    return text.empty() ? fallback : int(std::clamp<long>(strtol(text.c_str(), nullptr, 10), INT_MIN, INT_MAX));
}

int ReadDefaultIndex(const pugi::xml_node& object)
{
    const int number = ReadNumber(object, "defaultIndex", 1);
    return number < 1 ? 0 : number - 1;
}

void ReadAttr(const pugi::xml_node& object, ScreenAttr& attr)
{
    const int kDefaultTimeout = attr.timeout;
    attr.beep = ReadSwitch(object, "Beep", true);
    attr.cancelAction = ReadAttribute(object, "cancelAction");
    attr.timeout = ReadNumber(object, "Timeout", kDefaultTimeout);
    if (attr.timeout < 0)
        attr.timeout = kDefaultTimeout;
    attr.lockIn = ReadSwitch(object, "LockIn", false);
}

void ReadAttr(const pugi::xml_node& object, TitledAttr& attr)
{
    ReadAttr(object, static_cast<ScreenAttr&>(attr));
    attr.title = ReadDisplayText(object.child("Title"));
    attr.titleWrap = ReadSwitch(object.child("Title"), "wrap", true);
}

void ReadSoftkeys(const pugi::xml_node& object, VNVector<SoftkeyParam>& softkeys)
{
    static const Word<XB_SOFTKEY_TYPE> kActions[] = {
        {"SoftKey:Exit", XB_SOFTKEY_EXIT},           {"SoftKey:Select", XB_SOFTKEY_SELECT},
        {"SoftKey:Dial", XB_SOFTKEY_DIAL},           {"SoftKey:Submit", XB_SOFTKEY_SUBMIT},
        {"SoftKey:Previous", XB_SOFTKEY_PREVIOUS},   {"SoftKey:Next", XB_SOFTKEY_NEXT},
        {"SoftKey:More", XB_SOFTKEY_MORE},           {"SoftKey:Dot", XB_SOFTKEY_DOT},
        {"SoftKey:BackSpace", XB_SOFTKEY_BACKSPACE}, {"SoftKey:NextSpace", XB_SOFTKEY_NEXTSPACE},
        {"SoftKey:ChangeMode", XB_SOFTKEY_CHANGEMODE}, {"", XB_SOFTKEY_NO_URI}};
    for (const pugi::xml_node& node : object.children("SoftKey")) {
        const int place = ReadNumber(node, "index", 0);
        if (place < 1 || place > 6)
            continue;
        while (softkeys.size() < place)
            softkeys.push_back({});
        SoftkeyParam& key = softkeys[place - 1];
        key = {XB_SOFTKEY_URI, ReadDisplayText(node.child("Label")), ReadChild(node, "URI")};
        for (const auto& action : kActions)
            if (key.uri == action.text)
                key.type = action.value;
    }
}

void ReadLineStyle(const pugi::xml_node& line, LineStyle& style)
{
    style.size = ReadWord<X_FONT_TYPE>(
        line, "Size",
        {{"small", X_FONT_SMALL}, {"double", X_FONT_DOUBLE}, {"large", X_FONT_LARGE}, {"normal", X_FONT_NORMAL}},
        style.size);
    style.align = ReadWord<TEXT_FONT_ALIGN>(
        line, "Align", {{"center", TEXT_ALIGN_CENTER}, {"right", TEXT_ALIGN_RIGHT}, {"left", TEXT_ALIGN_LEFT}},
        style.align);
    style.color = ReadWord<TEXT_FONT_COLOR>(line, "Color",
                                            {{"black", TEXT_COLOR_BLACK},
                                             {"red", TEXT_COLOR_RED},
                                             {"green", TEXT_COLOR_GREEN},
                                             {"brown", TEXT_COLOR_BROWN},
                                             {"blue", TEXT_COLOR_BLUE},
                                             {"magenta", TEXT_COLOR_MAGENTA},
                                             {"cyan", TEXT_COLOR_CYAN},
                                             {"lightgray", TEXT_COLOR_LIGHTGRAY},
                                             {"darkgray", TEXT_COLOR_DARKGRAY},
                                             {"lightred", TEXT_COLOR_LIGHTRED},
                                             {"lightgreen", TEXT_COLOR_LIGHTGREEN},
                                             {"yellow", TEXT_COLOR_YELLOW},
                                             {"lightblue", TEXT_COLOR_LIGHTBLUE},
                                             {"lightmagenta", TEXT_COLOR_LIGHTMAGENTA},
                                             {"lightcyan", TEXT_COLOR_LIGHTCYAN},
                                             {"white", TEXT_COLOR_WHITE}},
                                            style.color);
}

}
