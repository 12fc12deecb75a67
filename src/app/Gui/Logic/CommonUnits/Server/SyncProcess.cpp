#include "absent.h"

#include <pugixml.hpp>
#include "SyncProcess.h"

namespace NS_CU {

std::string CSyncProcessBase::GetXmlSyncData(int accountId)
{
    Absent(__func__);
    return {};
}

std::string CSyncProcessBase::GetChildElementContent(const pugi::xml_node& node, const char* name)
{
    Absent(__func__);
    return {};
}

std::string CSyncProcessBase::GetChildElementContent(const pugi::xml_node& node, const char* name, std::string* out)
{
    Absent(__func__);
    return {};
}

bool CSyncDndProcess::ProcessXmlInfo(pugi::xml_node event, int accountId)
{
    Absent(__func__);
    return {};
}

bool CSyncDndProcess::AddSyncDataToXml(pugi::xml_document& document) const
{
    Absent(__func__);
    return {};
}

bool CSyncAcdProcess::ProcessXmlInfo(pugi::xml_node event, int accountId)
{
    Absent(__func__);
    return {};
}

bool CSyncForwardProcess::ProcessXmlInfo(pugi::xml_node event, int accountId)
{
    Absent(__func__);
    return {};
}

bool CSyncForwardProcess::AddSyncDataToXml(pugi::xml_document& document) const
{
    Absent(__func__);
    return {};
}

ForwardType TransForwardType(unsigned type)
{
    Absent(__func__);
    return {};
}

std::unique_ptr<CSyncProcessBase> CSyncProcessFactory::ConstructByEume(int syncType, const ForwardType* forward)
{
    Absent(__func__);
    return {};
}

std::unique_ptr<CSyncProcessBase> CSyncProcessFactory::ConstructByString(const std::string& eventName)
{
    Absent(__func__);
    return {};
}

}
