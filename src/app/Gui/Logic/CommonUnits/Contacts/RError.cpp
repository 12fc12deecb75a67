#include "RError.h"
#include <map>
#include <utility>
#include "ContactRecords.h"

namespace NS_CU {

static const std::map<int, const char*>& Texts()
{
    static const std::map<int, const char*> texts{
        {DIRECTORY_GROUP_EXISTS,   "Group name already existed!"},
        {DIRECTORY_CONTACT_EXISTS, "Contact name already existed!"},
        {DIRECTORY_BAD_GROUP_ID,   "Invalid group id!"},
        {DIRECTORY_NO_GROUP,       "Group not existed!"},
        {DIRECTORY_NO_CONTACT,     "Contact not existed!"},
        {DIRECTORY_CONTACTS_FULL,  "Contact list is full!"},
        {DIRECTORY_BLACKLIST_FULL, "Sorry,Only 30 Blacklists are allowed!"},
        {DIRECTORY_GROUPS_FULL,    "Group list is full!"},
        {DIRECTORY_ALREADY_BLACK,  "Contact is not local!"},
        {DIRECTORY_NOT_BLACK,      "Contact is not black!"},
        {DIRECTORY_RELOADING,      "Contact is syncing!"},
        {DIRECTORY_NOT_WRITTEN,    "No space left!"},
        {DIRECTORY_NO_NAME,        "Args Error!"},
    };
    return texts;
}

int CRError::SetErrorId(int error) { return std::exchange(m_lastError, error); }

std::string CRError::RGetStringByErrorId(int error) const
{
    const auto text = Texts().find(error);
    return text == Texts().end() ? "Undefined Error!" : text->second;
}

std::string CRError::RGetErrorInfo() const
{
    return Texts().count(m_lastError) ? RGetStringByErrorId(m_lastError) : "";
}

}
