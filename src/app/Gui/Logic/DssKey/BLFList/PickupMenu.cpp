#include "absent.h"

#include "DssKeyManager.h"
#include "PickupMenu.h"

CPickupMenu* CPickupMenu::GetInstance()
{
    static auto* const menu = new CPickupMenu(*GetDsskeyManagerInstance());
    return menu;
}

void CPickupMenu::Init()
{
    Absent(__func__);
}

int CPickupMenu::callback(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CPickupMenu::OnPickupUpdateMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::BeNeedShowPickupMenu() const
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::PopupPickupMenu()
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::CancelPickupMenuShow()
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::GetMenuList(VNList<std::string>& lines) const
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::GetKeyStatusByIndex(key_status& item, int line) const
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::ProcessMsgData(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::IsExistInList(const key_status& item, const std::vector<key_status>& list)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::AddToKeyStatusList(const key_status& item, std::vector<key_status>& list)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::RemoveFromKeyStatusList(const key_status& item)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::RemoveLineStatusExceptKept(int key, int accountId, const std::vector<key_status>& kept)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::BeKeyDataEqual(const key_status& a, const key_status& b)
{
    Absent(__func__);
    return {};
}

bool CPickupMenu::IsNoneData(const key_status& item)
{
    Absent(__func__);
    return {};
}

void CPickupMenu::PrintKeyStatusData(const key_status& item)
{
    Absent(__func__);
}

void CPickupMenu::PlayTone()
{
    Absent(__func__);
}

std::string CPickupMenu::GetDisplayName(const std::string& number)
{
    Absent(__func__);
    return {};
}

std::string CPickupMenu::GetListenedNumber(const key_status& item) const
{
    Absent(__func__);
    return {};
}

std::string CPickupMenu::GetShowContent(const std::string& caller, const std::string& watched)
{
    Absent(__func__);
    return {};
}
