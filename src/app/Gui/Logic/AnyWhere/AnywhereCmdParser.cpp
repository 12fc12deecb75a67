#include "absent.h"

#include "AnywhereCmdParser.h"

void IAnywhereCmdParser::OnXSIActionResponse(const std::string& path)
{
    Absent(__func__);
}

std::string CAnywhereLocationsCmdParser::GetURISuffix() const
{
    Absent(__func__);
    return {};
}

bool CAnywhereLocationsCmdParser::SaveRequestCmdToFile(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CAnywhereLocationsCmdParser::ParseReponseCmd(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CAnywhereAddLocationCmdParser::GetURISuffix() const
{
    Absent(__func__);
    return {};
}

bool CAnywhereAddLocationCmdParser::SaveRequestCmdToFile(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CAnywhereAddLocationCmdParser::ParseReponseCmd(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CAnywhereModifyLoactionCmdParser::GetURISuffix() const
{
    Absent(__func__);
    return {};
}

void CAnywhereModifyLoactionCmdParser::SetLocationData(const std::string& key, const SAYWLocation& location)
{
    Absent(__func__);
}
