#include "absent.h"

#include "RingFileManager.h"

namespace NS_CU {

CRingFileManager::CRingFileManager() : m_vFiles(Nothing<const MediaKind>())
{
    Absent(__func__);
}

int CRingFileManager::AddRingFile(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CRingFileManager::RemoveRingFile(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CRingFileManager::IsCanRemove(const std::string& path) const
{
    Absent(__func__);
    return {};
}

bool CRingFileManager::IsRingExist(const std::string& path) const
{
    Absent(__func__);
    return {};
}

std::string CRingFileManager::GetRingByIndex(int index) const
{
    Absent(__func__);
    return {};
}

bool CRingFileManager::GetRingList(RingFileListData* list) const
{
    Absent(__func__);
    return {};
}

void CRingFileManager::SetDefaultRingFile(int index)
{
    Absent(__func__);
}

std::string CRingFileManager::GetDefaultRingFolder() const
{
    Absent(__func__);
    return {};
}

std::string CRingFileManager::GetUserUploadRingFolder() const
{
    Absent(__func__);
    return {};
}

bool CRingFileManager::OnConfigChange(const msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
