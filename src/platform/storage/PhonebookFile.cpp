#include "PhonebookFile.h"

#include <cstdio>
#include <sys/stat.h>
#include "XmlFile.h"
#include "trace.h"

CPhonebookFile::Stamp CPhonebookFile::Now() const
{
    struct stat info {};
    stat(m_path.c_str(), &info);
    return {info.st_ino,          info.st_size,        info.st_mtim.tv_sec,
            info.st_mtim.tv_nsec, info.st_ctim.tv_sec, info.st_ctim.tv_nsec};
}

bool CPhonebookFile::HasChanged() const { return m_read != Now(); }

// The stamp is older than what is read, so that no later file passes for this one.
pugi::xml_document CPhonebookFile::Load()
{
    m_read = Now();
    pugi::xml_document content;
    const pugi::xml_parse_result result = content.load_file(m_path.c_str());
    const bool exists = m_read != Stamp();
    m_unreadable = exists && (!result || !content.child(m_root.c_str()));
    if (m_unreadable) {
        log_log(MODULE_CONTACTS, 4, "%s cannot be read: %s\n", m_path.c_str(),
                result ? "it has another root element" : result.description());
        content.reset();
    }
    return content;
}

bool CPhonebookFile::Save(const pugi::xml_document& content)
{
    if (m_unreadable && rename(m_path.c_str(), (m_path + ".bad").c_str()) != 0)
        return false;
    m_unreadable = false;
    if (!SaveXmlFile(content, m_path))
        return false;
    m_read = Now();
    return true;
}
