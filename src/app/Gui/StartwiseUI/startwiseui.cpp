#include "absent.h"

#include "startwiseui.h"

void Startwise_RegisterDlgClass()
{
    Absent(__func__);
}

bool Startwise_OpenDlg(const std::string& page, bool repaint)
{
    Absent(__func__);
    return {};
}

bool Startwise_Destroy()
{
    Absent(__func__);
    return {};
}
