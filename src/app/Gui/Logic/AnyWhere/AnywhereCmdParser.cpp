#include "AnywhereCmdParser.h"
#include "CommonAPI.h"
#include "XSIDocument.h"

static std::string UrlOf(const std::string& number)
{
    return "services/BroadWorksAnywhere/Location/" + CommonAPI_EscapeUrl(number);
}

void IAnywhereCmdParser::OnXSIActionResponse(const std::string& path)
{
    const bool understood = GetActionMethod() != ACTION_GET || ParseReponseCmd(path);
    m_receiver(this, understood ? NS_TA::TA_SUCCESS : NS_TA::TA_NOT_RUN);
}

// The list

std::string CAnywhereLocationsCmdParser::GetURISuffix() const { return "services/BroadWorksAnywhere"; }

bool CAnywhereLocationsCmdParser::SaveRequestCmdToFile(const std::string& path)
{
    pugi::xml_document document;
    pugi::xml_node root = NewXSIDocument(document, "BroadWorksAnywhere", GetCharset());
    AddXSIFlag(root, "alertAllLocationsForClickToDialCalls", m_locations.alertAllLocationsForClickToDialCalls);
    pugi::xml_node locations = root.append_child("locations");
    for (const SAYWLocation& location : m_locations) {
        pugi::xml_node node = locations.append_child("location");
        AddXSIText(node, "phoneNumber", location.phoneNumber);
        node.child("phoneNumber").append_attribute("countryCode") = location.countryCode.c_str();
        AddXSIFlag(node, "active", location.active);
        AddXSIText(node, "description", location.description);
        node.append_child("criteriaActivations");
    }
    return SaveXSIDocument(document, path);
}

bool CAnywhereLocationsCmdParser::ParseReponseCmd(const std::string& path)
{
    pugi::xml_document document;
    if (!LoadXSIDocument(document, path) || !document.child("BroadWorksAnywhere"))
        return false;
    const pugi::xml_node root = document.child("BroadWorksAnywhere");
    m_locations.alertAllLocationsForClickToDialCalls = IsXSIFlag(root, "alertAllLocationsForClickToDialCalls");
    m_locations.clear();
    for (const pugi::xml_node& node : root.child("locations").children("location")) {
        SAYWLocation& location = m_locations.locations.emplace_back();
        location.locationUri = node.child_value("locationUri");
        location.phoneNumber = node.child_value("phoneNumber");
        location.countryCode = node.child("phoneNumber").attribute("countryCode").value();
        location.description = node.child_value("description");
        location.active = IsXSIFlag(node, "active");
    }
    return true;
}

// One location

std::string CAnywhereAddLocationCmdParser::GetURISuffix() const { return UrlOf(m_location.phoneNumber); }

// Leaves out an empty text when adding a location. When modifying one, sends nil, since the server may have a text.
static void AddOptional(pugi::xml_node root, const char* name, const std::string& text, bool isModify)
{
    if (!text.empty())
        AddXSIText(root, name, text);
    else if (isModify)
        AddXSINil(root, name);
}

bool CAnywhereAddLocationCmdParser::SaveRequestCmdToFile(const std::string& path)
{
    const bool isModify = GetActionMethod() == ACTION_PUT;
    pugi::xml_document document;
    pugi::xml_node root = NewXSIDocument(document, "BroadWorksAnywhereLocation", GetCharset());
    AddXSIText(root, "phoneNumber", m_location.phoneNumber);
    AddOptional(root, "description", m_location.description, isModify);
    AddXSIFlag(root, "active", m_location.active);
    AddOptional(root, "outboundAlternateNumber", m_location.outboundAlternateNumber, isModify);
    AddXSIFlag(root, "broadworksCallControl", m_location.broadworksCallControl);
    AddXSIFlag(root, "useDiversionInhibitor", m_location.useDiversionInhibitor);
    AddXSIFlag(root, "answerConfirmationRequired", m_location.answerConfirmationRequired);
    return SaveXSIDocument(document, path);
}

bool CAnywhereAddLocationCmdParser::ParseReponseCmd(const std::string& path)
{
    pugi::xml_document document;
    if (!LoadXSIDocument(document, path))
        return false;
    const pugi::xml_node root = document.child("BroadWorksAnywhereLocation");
    m_location.phoneNumber = root.child_value("phoneNumber");
    m_location.description = root.child_value("description");
    m_location.outboundAlternateNumber = root.child_value("outboundAlternateNumber");
    m_location.active = IsXSIFlag(root, "active");
    m_location.broadworksCallControl = IsXSIFlag(root, "broadworksCallControl");
    m_location.useDiversionInhibitor = IsXSIFlag(root, "useDiversionInhibitor");
    m_location.answerConfirmationRequired = IsXSIFlag(root, "answerConfirmationRequired");
    return root;
}

std::string CAnywhereModifyLoactionCmdParser::GetURISuffix() const { return UrlOf(m_key); }

void CAnywhereModifyLoactionCmdParser::SetLocationData(const std::string& key, const SAYWLocation& location)
{
    m_key = key;
    CAnywhereAddLocationCmdParser::SetLocationData(location);
}
