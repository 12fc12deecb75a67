#include "PhonebookFile.h"

#include <cstdio>
#include <sys/stat.h>
#include "XmlFile.h"
#include "trace.h"

CPhonebookFile::Stamp CPhonebookFile::Now() const
{
    struct stat info {};
    stat(m_sPath.c_str(), &info);
    return {info.st_ino,          info.st_size,        info.st_mtim.tv_sec,
            info.st_mtim.tv_nsec, info.st_ctim.tv_sec, info.st_ctim.tv_nsec};
}

bool CPhonebookFile::HasChanged() const { return m_vRead != Now(); }

// The stamp is older than what is read, so that no later file passes for this one.
pugi::xml_document CPhonebookFile::Load()
{
    m_vRead = Now();
    pugi::xml_document content;
    const pugi::xml_parse_result result = content.load_file(m_sPath.c_str());
    const bool exists = m_vRead != Stamp();
    m_bUnreadable = exists && (!result || !content.child(m_sRoot.c_str()));
    if (m_bUnreadable) {
        log_log(MODULE_CONTACTS, 4, "%s cannot be read: %s\n", m_sPath.c_str(),
                result ? "it has another root element" : result.description());
        content.reset();
    }
    return content;
}

bool CPhonebookFile::Save(const pugi::xml_document& content)
{
    if (m_bUnreadable && rename(m_sPath.c_str(), (m_sPath + ".bad").c_str()) != 0)
        return false;
    m_bUnreadable = false;
    if (!SaveXmlFile(content, m_sPath))
        return false;
    m_vRead = Now();
    return true;
}
