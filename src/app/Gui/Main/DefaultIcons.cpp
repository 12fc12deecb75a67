#include "absent.h"

#include "DefaultIcons.h"

void RegisterStyleImages()
{
    Absent(__func__);
}

void RegisterCommonUnitsDefaultIcons()
{
    Absent(__func__);
}

void RegisterXmlBrowserDefaultIcons()
{
    Absent(__func__);
}

void RegisterSettingDefaultIcons()
{
    Absent(__func__);
}

void RegisterCallLogDefaultIcons()
{
    Absent(__func__);
}

void RegisterDirectoryDefaultIcons()
{
    Absent(__func__);
}

void RegisterMenuDefaultIcons()
{
    Absent(__func__);
}
