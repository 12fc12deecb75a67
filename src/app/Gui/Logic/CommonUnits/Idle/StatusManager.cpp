#include "absent.h"

#include "StatusManager.h"

namespace NS_CU {

void CStatusManagerHelper::PopupStatus(int id)
{
    Absent(__func__);
}

CStatusManager::CStatusManager()
{
    Absent(__func__);
}

CStatusManager::~CStatusManager()
{
    Absent(__func__);
}

void CStatusManager::AddStatus(int id, const std::string& text)
{
    Absent(__func__);
}

void CStatusManager::RemoveStatus(int id)
{
    Absent(__func__);
}

void CStatusManager::RefreshStatus(int id, const std::string& text)
{
    Absent(__func__);
}

bool CStatusManager::GetTopStateList(TopPhoneStateList* list) const
{
    Absent(__func__);
    return {};
}

void CStatusManager::TurnOn()
{
    Absent(__func__);
}

int CStatusManager::GetPopupStatus(int id) const
{
    Absent(__func__);
    return {};
}

void CStatusManager::SetPopupStatus(int id, int state)
{
    Absent(__func__);
}

void CStatusManager::PopupStatus(int id)
{
    Absent(__func__);
}

void CStatusManager::RefreshNetStatus()
{
    Absent(__func__);
}

void CStatusManager::FlushVoiceMailPopConfig()
{
    Absent(__func__);
}

int CStatusManager::OnMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CStatusManager::SetNetworkFault(bool fault, const std::string& text)
{
    Absent(__func__);
}

}
