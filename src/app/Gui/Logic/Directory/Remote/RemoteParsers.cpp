#include "absent.h"

#include "RemoteParsers.h"

namespace NS_DIRECTORY {

bool MyLoadDataFromFile(const std::string& localFile, ContactRemotePage* page)
{
    Absent(__func__);
    return {};
}

pugi::xml_node FindRootNodeByMask(const pugi::xml_document& document, const std::string& mask)
{
    Absent(__func__);
    return {};
}

bool ParseSoftKeyNode(ContactRemoteHotKey* key, pugi::xml_node node)
{
    Absent(__func__);
    return {};
}

bool ParsePageKeyNode(ContactRemotePageKey* key, pugi::xml_node node)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteMenuParser::Parse(const std::string& fileName, ContactRemotePage& page, pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteUnitParser::Parse(const std::string& fileName, ContactRemotePage& page, pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteMixedParser::Parse(const std::string& fileName, ContactRemotePage& page, pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

}
