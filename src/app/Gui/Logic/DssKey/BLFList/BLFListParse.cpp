#include "absent.h"

#include "BLFListParse.h"

bool CBLFListParse::Parse(const std::string& body)
{
    Absent(__func__);
    return {};
}

const BLF_DATE* CBLFListParse::GetInfo(int index) const
{
    Absent(__func__);
    return {};
}

const BLF_DATE* CBLFListParse::GetElement(const std::string& user) const
{
    Absent(__func__);
    return {};
}

BLF_STATUS_CODE CBLFListParse::GetStatus(const std::string& user) const
{
    Absent(__func__);
    return {};
}

BLF_STATUS_CODE CBLFListParse::Translate(const std::string& state, const std::string& direction)
{
    Absent(__func__);
    return {};
}

void CBLFListParse::ParseList(const pugi::xml_node& list)
{
    Absent(__func__);
}

void CBLFListParse::ParseStatus(const pugi::xml_node& dialogInfo)
{
    Absent(__func__);
}

int CBLFListParse::GetStatusLevel(BLF_STATUS_CODE code)
{
    Absent(__func__);
    return {};
}

int CBLFListParse::Adjust(BLF_STATUS_CODE code, BLF_STATUS_CODE& current)
{
    Absent(__func__);
    return {};
}

std::string_view GetListXML(std::string_view body)
{
    Absent(__func__);
    return {};
}
