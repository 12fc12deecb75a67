#include "absent.h"

#include "XBMessageManager.h"

void XBMessageManager::ShowMessage(XB_TIP_TYPE tip, unsigned time)
{
    Absent(__func__);
}

void XBMessageManager::DestroyMessage()
{
    Absent(__func__);
}

std::string XBMessageManager::GetNoteByType(XB_TIP_TYPE tip)
{
    Absent(__func__);
    return {};
}

void XBMessageManager::OnShowMessageTimeOut()
{
    Absent(__func__);
}

void XBMessageManager::ClickCancelActionByType(XB_TIP_TYPE tip)
{
    Absent(__func__);
}

XBMessageManager* GetXBMessageManager()
{
    Absent(__func__);
    return {};
}
