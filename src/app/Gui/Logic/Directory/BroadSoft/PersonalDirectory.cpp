#include "absent.h"

#include "PersonalDirectory.h"

namespace NS_DIRECTORY {

bool CPersonalDirectory::AddContact2Personal(const ContactBroadSoftPersonal* entry)
{
    Absent(__func__);
    return {};
}

bool CPersonalDirectory::EditPersonalContact(const std::string& clickAction, const std::string& oldName,
                                             const ContactBroadSoftPersonal& entry)
{
    Absent(__func__);
    return {};
}

bool CPersonalDirectory::DeleteContactsInPersonal(const std::list<std::string>& names, const std::string& clickAction)
{
    Absent(__func__);
    return {};
}

bool CPersonalDirectory::AddPersonal(const std::string& url, const ContactBroadSoftPersonal& entry, bool)
{
    Absent(__func__);
    return {};
}

bool CPersonalDirectory::EditPersonal(const std::string& url, const std::string& oldName,
                                      const ContactBroadSoftPersonal& entry)
{
    Absent(__func__);
    return {};
}

bool CPersonalDirectory::DeletePersonal(const std::string& url)
{
    Absent(__func__);
    return {};
}

void CPersonalDirectory::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

}
