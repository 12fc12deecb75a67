#include "absent.h"

#include "PhotoFileManager.h"

namespace NS_CU {

CPhotoFileManager::CPhotoFileManager() : m_vFiles(Nothing<const MediaKind>())
{
    Absent(__func__);
}

int CPhotoFileManager::AddPhoto(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CPhotoFileManager::RemovePhoto(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CPhotoFileManager::GetPhotoByIndex(int index) const
{
    Absent(__func__);
    return {};
}

bool CPhotoFileManager::GetPhotoList(PhotoListData* list) const
{
    Absent(__func__);
    return {};
}

}
