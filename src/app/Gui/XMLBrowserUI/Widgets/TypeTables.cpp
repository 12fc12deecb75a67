#include "absent.h"

#include "TypeTables.h"

QColor TypeToColor(TEXT_FONT_COLOR type)
{
    Absent(__func__);
    return {};
}

int TypeToAlignmentFlag(TEXT_FONT_ALIGN type)
{
    Absent(__func__);
    return {};
}

int TypeToFontPointSize(X_FONT_TYPE type)
{
    Absent(__func__);
    return {};
}

SoftkeyParam TypeToSoftInfo(XB_SOFTKEY_TYPE type)
{
    Absent(__func__);
    return {};
}
