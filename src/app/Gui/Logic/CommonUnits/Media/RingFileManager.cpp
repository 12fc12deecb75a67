#include "RingFileManager.h"
#include "etlFile.h"
#include "messages.h"

namespace NS_CU {

CRingFileManager::CRingFileManager()
    : m_files({"ring_file_list.xml", "RootRing", PH_FILE_RING}),
      m_strDefault("/phone/resource/sysdata/sound/Ring1.wav")
{
    if (m_files.ReadListFile())
        m_files.Load();
}

int CRingFileManager::AddRingFile(const std::string& path) { return m_files.Add(path); }

int CRingFileManager::RemoveRingFile(const std::string& path)
{
    return path == m_strDefault ? MEDIA_KEPT : m_files.Remove(path);
}

bool CRingFileManager::IsCanRemove(const std::string& path) const
{
    return path != m_strDefault && m_files.IsWritable(path);
}

bool CRingFileManager::IsRingExist(const std::string& path) const
{
    return m_files.IsListed(path) && pathFileExist(path.c_str());
}

std::string CRingFileManager::GetRingByIndex(int index) const { return m_files.GetPath(index); }

bool CRingFileManager::GetRingList(RingFileListData* list) const
{
    if (!list)
        return false;
    m_files.AppendTo(list->m_listPath);
    return true;
}

void CRingFileManager::SetDefaultRingFile(int index)
{
    const std::string path = m_files.GetPath(index);
    if (!path.empty())
        m_strDefault = path;
}

std::string CRingFileManager::GetDefaultRingFolder() const
{
    for (const ConfigureItem& folder : m_files.GetFolders())
        if (!folder.m_bCanWrite)
            return folder.m_strPath;
    return {};
}

std::string CRingFileManager::GetUserUploadRingFolder() const { return m_files.GetImportFolder(); }

bool CRingFileManager::OnConfigChange(const msgObject& msg) { return msg.wParam == ST_RING && m_files.Load(); }

}
