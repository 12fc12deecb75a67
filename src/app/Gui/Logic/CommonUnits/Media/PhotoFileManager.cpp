#include "PhotoFileManager.h"

namespace NS_CU {

CPhotoFileManager::CPhotoFileManager() : m_files({"photo_file_list.xml", "RootPhoto", PH_FILE_PHOTO})
{
    if (m_files.ReadListFile())
        m_files.Load();
}

int CPhotoFileManager::AddPhoto(const std::string& path) { return m_files.Add(path); }

int CPhotoFileManager::RemovePhoto(const std::string& path)
{
    return path.empty() ? MEDIA_OUTSIDE : m_files.Delete(path);
}

std::string CPhotoFileManager::GetPhotoByIndex(int index) const { return m_files.GetPath(index); }

bool CPhotoFileManager::GetPhotoList(PhotoListData* list) const
{
    if (!list)
        return false;
    m_files.AppendTo(list->m_listPath);
    return true;
}

}
