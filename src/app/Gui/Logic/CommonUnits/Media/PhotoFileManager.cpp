#include "PhotoFileManager.h"

namespace NS_CU {

CPhotoFileManager::CPhotoFileManager() : m_vFiles({"photo_file_list.xml", "RootPhoto", PH_FILE_PHOTO})
{
    if (m_vFiles.ReadListFile())
        m_vFiles.Load();
}

int CPhotoFileManager::AddPhoto(const std::string& path) { return m_vFiles.Add(path); }

int CPhotoFileManager::RemovePhoto(const std::string& path)
{
    return path.empty() ? MEDIA_OUTSIDE : m_vFiles.Delete(path);
}

std::string CPhotoFileManager::GetPhotoByIndex(int index) const { return m_vFiles.GetPath(index); }

bool CPhotoFileManager::GetPhotoList(PhotoListData* list) const
{
    if (!list)
        return false;
    m_vFiles.AppendTo(list->m_listPath);
    return true;
}

}
