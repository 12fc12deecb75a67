#include "MediaFileList.h"
#include <algorithm>
#include <cstdio>
#include "CommonAPI.h"
#include "PathHider.h"
#include "XmlFile.h"
#include "phonekit.h"

namespace NS_CU {

constexpr size_t kSortIndex = 2;                // length of m_strSortIndex

static std::string PathOf(const MediaFileData& file) { return file.m_strSortPath.substr(kSortIndex); }

CMediaFileList::CMediaFileList(const MediaKind& kind, const std::string& first) : m_kind(kind), m_first(first) {}

// The list file

std::string CMediaFileList::FolderOf(const char* path) const
{
    const std::string text = path;
    for (std::string alias : {"Resource:", "Booked:", "Config:"})
        if (text.find(alias) != std::string::npos)
            return CPathHider::ToReal(alias, m_kind.type);
    return "/" + text + (text.empty() || text.back() == '/' ? "" : "/");
}

bool CMediaFileList::ReadListFile()
{
    pugi::xml_document file;
    if (!ReadXmlFile(file, std::string("/phone/resource/mediafile/") + m_kind.listFile))
        return false;
    const pugi::xml_node root = file.child(m_kind.root);
    if (!root)
        return false;

    m_configure.m_strFilter = root.child("Folder").attribute("filter").as_string();
    char index = 'A';
    for (pugi::xml_node item = root.child("Folder").child("Item"); item; item = item.next_sibling())
        m_configure.m_listItem.push_back({FolderOf(item.attribute("path").as_string()), {index++, '_'},
                                          item.attribute("short_name").as_string(),
                                          item.attribute("can_read").as_int() == 1,
                                          item.attribute("can_write").as_int() == 1});

    m_import.m_strFilter = root.child("Import").attribute("filter").as_string();
    if (const pugi::xml_node item = root.child("Import").child("Item"))
        m_import.m_strPath = FolderOf(item.attribute("path").as_string());
    return true;
}

// The files

bool CMediaFileList::Load()
{
    m_listData.clear();
    if (!m_first.empty())
        m_listData.push_back({"@_" + m_first});             // "@" comes before "A"
    bool complete = !m_configure.m_listItem.empty();
    const std::string& filter = m_configure.m_strFilter;
    for (const ConfigureItem& folder : m_configure.m_listItem) {
        std::list<std::string> paths;
        if (folder.m_bCanRead && !CommonAPI_FindFilesInDirectory(&paths, folder.m_strPath, filter, true, false))
            complete = false;
        for (const std::string& path : paths)
            Add(path);
    }
    return complete;
}

int CMediaFileList::Add(const std::string& path)
{
    if (path.empty())
        return -1;
    const std::string sortPath = MyFindSortIndex(path) + path;
    const auto isBefore = [](const MediaFileData& file, const std::string& key) { return file.m_strSortPath < key; };
    const auto place = std::lower_bound(m_listData.begin(), m_listData.end(), sortPath, isBefore);
    if (place != m_listData.end() && place->m_strSortPath == sortPath)
        return -1;
    return int(m_listData.insert(place, {sortPath}) - m_listData.begin());
}

int CMediaFileList::Remove(const std::string& path)
{
    return IsWritable(path) ? Delete(path) : MEDIA_KEPT;
}

int CMediaFileList::Delete(const std::string& path)
{
    const auto file = Find(path);
    if (file == m_listData.end())
        return MEDIA_KEPT;
    if (!MyFindConfigure(path))
        return MEDIA_OUTSIDE;
    if (remove(path.c_str()) != 0)
        return MEDIA_NOT_DELETED;
    m_listData.erase(file);
    return MEDIA_REMOVED;
}

std::vector<MediaFileData>::const_iterator CMediaFileList::Find(const std::string& path) const
{
    return std::find_if(m_listData.begin(), m_listData.end(), [&](const MediaFileData& file) {
        return file.m_strSortPath.compare(kSortIndex, std::string::npos, path) == 0;
    });
}

bool CMediaFileList::IsListed(const std::string& path) const { return Find(path) != m_listData.end(); }

std::string CMediaFileList::GetPath(int index) const
{
    return index >= 0 && index < GetSize() ? PathOf(m_listData[index]) : "";
}

void CMediaFileList::AppendTo(std::list<std::string>& paths) const
{
    std::transform(m_listData.begin(), m_listData.end(), std::back_inserter(paths), PathOf);
}

// Folders

const ConfigureItem* CMediaFileList::MyFindConfigure(const std::string& path) const
{
    for (const ConfigureItem& folder : m_configure.m_listItem)
        if (path.compare(0, folder.m_strPath.size(), folder.m_strPath) == 0)
            return EscapesFolder(path) ? nullptr : &folder;
    return nullptr;
}

bool CMediaFileList::IsWritable(const std::string& path) const
{
    const ConfigureItem* folder = MyFindConfigure(path);
    return !folder || folder->m_bCanWrite;
}

std::string CMediaFileList::MyFindSortIndex(const std::string& path) const
{
    const ConfigureItem* folder = MyFindConfigure(path);
    return folder ? folder->m_strSortIndex : "Z_";
}

}
