#include "TypeTables.h"

QColor TypeToColor(TEXT_FONT_COLOR type)
{
    static constexpr QRgb kColors[] = {0xffffff, 0x000000, 0xff0000, 0x00ff00, 0x808000, 0x0000ff, 0xff00ff, 0x00ffff,
                                       0xd3d3d3, 0x808080, 0xff6666, 0x90ee90, 0xffff00, 0x8470ff, 0xff77ff, 0xe0ffff};
    const bool isKnown = type >= TEXT_COLOR_WHITE && type <= TEXT_COLOR_LIGHTCYAN;
    return QColor(kColors[isKnown ? type : TEXT_COLOR_WHITE]);
}

int TypeToAlignmentFlag(TEXT_FONT_ALIGN type)
{
    return type == TEXT_ALIGN_LEFT ? Qt::AlignLeft : type == TEXT_ALIGN_RIGHT ? Qt::AlignRight : Qt::AlignHCenter;
}

int TypeToFontPointSize(X_FONT_TYPE type)
{
    switch (type) {
        case X_FONT_SMALL: return 12;
        case X_FONT_DOUBLE: return 24;
        case X_FONT_LARGE: return 28;
        default: return 18;
    }
}

SoftkeyParam TypeToSoftInfo(XB_SOFTKEY_TYPE type)
{
    static constexpr struct { XB_SOFTKEY_TYPE type; const char* name; } kKeys[] = {
        {XB_SOFTKEY_EXIT, "Exit"},         {XB_SOFTKEY_SELECT, "Select"},       {XB_SOFTKEY_DIAL, "Dial"},
        {XB_SOFTKEY_SUBMIT, "Submit"},     {XB_SOFTKEY_PREVIOUS, "Previous"},   {XB_SOFTKEY_NEXT, "Next"},
        {XB_SOFTKEY_DOT, "Dot"},           {XB_SOFTKEY_BACKSPACE, "BackSpace"}, {XB_SOFTKEY_NEXTSPACE, "NextSpace"}};
    for (const auto& key : kKeys)
        if (key.type == type)
            return {type, key.name, std::string("SoftKey:") + key.name};
    return {type, "", "SoftKey:Exit"};
}
