/*
 * Translates the types used in XML objects into colours, alignment flags, point sizes and soft key
 * descriptions. Each function is a plain lookup without shared state, and a type it does not know
 * gets a default instead of an error.
 */
#include "TypeTables.h"
#include "FindRow.h"

QColor TypeToColor(TEXT_FONT_COLOR type)
{
    static constexpr struct { TEXT_FONT_COLOR id; QRgb color; } kColors[] = {
        {TEXT_COLOR_WHITE,        0xffffff}, {TEXT_COLOR_BLACK,        0x000000}, {TEXT_COLOR_RED,          0xff0000},
        {TEXT_COLOR_GREEN,        0x00ff00}, {TEXT_COLOR_BROWN,        0x808000}, {TEXT_COLOR_BLUE,         0x0000ff},
        {TEXT_COLOR_MAGENTA,      0xff00ff}, {TEXT_COLOR_CYAN,         0x00ffff}, {TEXT_COLOR_LIGHTGRAY,    0xd3d3d3},
        {TEXT_COLOR_DARKGRAY,     0x808080}, {TEXT_COLOR_LIGHTRED,     0xff6666}, {TEXT_COLOR_LIGHTGREEN,   0x90ee90},
        {TEXT_COLOR_YELLOW,       0xffff00}, {TEXT_COLOR_LIGHTBLUE,    0x8470ff}, {TEXT_COLOR_LIGHTMAGENTA, 0xff77ff},
        {TEXT_COLOR_LIGHTCYAN,    0xe0ffff},
    };
    const auto* row = FindRow(kColors, type);
    // The table values carry no alpha, which is fine because QColor ignores the alpha of a QRgb
    // and makes the colour opaque. Unknown types become white.
    return QColor(row ? row->color : qRgb(255, 255, 255));
}

int TypeToAlignmentFlag(TEXT_FONT_ALIGN type)
{
    // Gives the horizontal flag only; every type but left and right is centred.
    return type == TEXT_ALIGN_LEFT ? Qt::AlignLeft : type == TEXT_ALIGN_RIGHT ? Qt::AlignRight : Qt::AlignHCenter;
}

int TypeToFontPointSize(X_FONT_TYPE type)
{
    switch (type) {
        case X_FONT_SMALL: return 12;
        case X_FONT_DOUBLE: return 24;
        case X_FONT_LARGE: return 28;
        // Types without a case of their own get 18.
        default: return 18;
    }
}

SoftkeyParam TypeToSoftInfo(XB_SOFTKEY_TYPE type)
{
    static constexpr struct { XB_SOFTKEY_TYPE id; const char* name; } kKeys[] = {
        {XB_SOFTKEY_EXIT, "Exit"},         {XB_SOFTKEY_SELECT, "Select"},       {XB_SOFTKEY_DIAL, "Dial"},
        {XB_SOFTKEY_SUBMIT, "Submit"},     {XB_SOFTKEY_PREVIOUS, "Previous"},   {XB_SOFTKEY_NEXT, "Next"},
        {XB_SOFTKEY_DOT, "Dot"},           {XB_SOFTKEY_BACKSPACE, "BackSpace"}, {XB_SOFTKEY_NEXTSPACE, "NextSpace"}};
    // The third value is built from the name, as in "SoftKey:Dial" for XB_SOFTKEY_DIAL.
    if (const auto* key = FindRow(kKeys, type))
        return {type, key->name, std::string("SoftKey:") + key->name};
    // A type missing from the table, such as XB_SOFTKEY_URI, keeps its type and gets an empty
    // name, but is paired with the exit command.
    return {type, "", "SoftKey:Exit"};
}
