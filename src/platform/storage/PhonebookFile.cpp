#include "PhonebookFile.h"

#include <sys/stat.h>
#include "XmlFile.h"

CPhonebookFile::Stamp CPhonebookFile::Now() const
{
    struct stat info {};
    stat(m_list.path, &info);
    return {info.st_ino,          info.st_size,        info.st_mtim.tv_sec,
            info.st_mtim.tv_nsec, info.st_ctim.tv_sec, info.st_ctim.tv_nsec};
}

bool CPhonebookFile::HasChanged() const { return m_read != Now(); }

// Takes the stamp before reading, so that a file written meanwhile counts as changed.
LoadedList CPhonebookFile::Load()
{
    m_read = Now();
    return LoadList(m_list);
}

bool CPhonebookFile::Save(const pugi::xml_document& content)
{
    if (!SaveXmlFile(content, m_list.path))
        return false;
    m_read = Now();
    return true;
}
