#include "ContactImageManager.h"
#include "CommonAPI.h"
#include "etlFile.h"
#include "messages.h"

namespace NS_CU {

CContactImageManager::CContactImageManager()
    : m_strDefault(CommonUnits_GetDefaultIcon(COMMONUNITS_ICON_CONTACT_IMAGE)),
      m_files({"contact_image_file_list.xml", "RootContactImage", PH_FILE_CONTACT_IMAGE}, m_strDefault),
      m_messages{{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, ToMember<&CContactImageManager::OnMessage>}}
{
    if (m_files.ReadListFile())
        m_files.Load();
}

int CContactImageManager::OnMessage(msgObject& msg) { return msg.wParam == ST_CONTACT_PHOTO && m_files.Load(); }

int CContactImageManager::AddImage(const std::string& path)
{
    return m_files.IsListed(path) ? 0 : m_files.Add(path);
}

int CContactImageManager::RemoveImage(const std::string& path)
{
    return path == m_strDefault ? MEDIA_KEPT : m_files.Remove(path);
}

bool CContactImageManager::IsCanRemove(const std::string& path) const
{
    return path != m_strDefault && m_files.IsWritable(path);
}

bool CContactImageManager::IsImageExist(const std::string& path) const
{
    return m_files.IsListed(path) && pathFileExist(path.c_str());
}

std::string CContactImageManager::GetImagePathByIndex(int index) const
{
    return index > 0 ? m_files.GetPath(index) : "";
}

bool CContactImageManager::GetImageList(ContactImageListData* list) const
{
    int from, to;
    if (!list)
        return false;
    if (!CommonAPI_GetFromAndToIndex(&from, &to, list->m_nRangeFirst, list->m_nRangeSecond, m_files.GetSize()))
        return false;
    for (int index = from; index < to; ++index)
        list->m_listPath.push_back(m_files.GetPath(index));
    return true;
}

}
