#include "absent.h"

#include "ContactImageManager.h"

namespace NS_CU {

CContactImageManager::CContactImageManager() : m_strDefault(), m_vFiles(Nothing<const MediaKind>())
{
    Absent(__func__);
}

CContactImageManager::~CContactImageManager()
{
    Absent(__func__);
}

int CContactImageManager::AddImage(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CContactImageManager::RemoveImage(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CContactImageManager::IsCanRemove(const std::string& path) const
{
    Absent(__func__);
    return {};
}

bool CContactImageManager::IsImageExist(const std::string& path) const
{
    Absent(__func__);
    return {};
}

std::string CContactImageManager::GetImagePathByIndex(int index) const
{
    Absent(__func__);
    return {};
}

bool CContactImageManager::GetImageList(ContactImageListData* list) const
{
    Absent(__func__);
    return {};
}

int CContactImageManager::OnMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
