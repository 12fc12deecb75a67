#include "absent.h"

#include "MediaFileList.h"

namespace NS_CU {

CMediaFileList::CMediaFileList(const MediaKind& kind, const std::string& first) : m_tKind(), m_strFirst()
{
    Absent(__func__);
}

bool CMediaFileList::ReadListFile()
{
    Absent(__func__);
    return {};
}

bool CMediaFileList::Load()
{
    Absent(__func__);
    return {};
}

int CMediaFileList::Add(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CMediaFileList::Remove(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CMediaFileList::Delete(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CMediaFileList::GetPath(int index) const
{
    Absent(__func__);
    return {};
}

bool CMediaFileList::IsListed(const std::string& path) const
{
    Absent(__func__);
    return {};
}

void CMediaFileList::AppendTo(std::list<std::string>& paths) const
{
    Absent(__func__);
}

const ConfigureItem* CMediaFileList::MyFindConfigure(const std::string& path) const
{
    Absent(__func__);
    return {};
}

std::string CMediaFileList::MyFindSortIndex(const std::string& path) const
{
    Absent(__func__);
    return {};
}

}
