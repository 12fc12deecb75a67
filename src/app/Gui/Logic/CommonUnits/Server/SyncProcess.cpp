#include "SyncProcess.h"
#include <pugixml.hpp>
#include <sstream>
#include "CallCenter.h"
#include "CallFunctions.h"
#include "CommonAPI.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

namespace NS_CU {

static pugi::xml_node AppendRoot(pugi::xml_document& document, const char* name)
{
    pugi::xml_node root = document.append_child(name);
    root.append_attribute("xmlns") = "http://www.ecma-international.org/standards/ecma-323/csta/ed3";
    return root;
}

// Null for any text but "true" and "false", ignoring case.
static const bool* ToBool(const std::string& text)
{
    static const bool yes = true, no = false;
    const std::string lower = CommonAPI_StringConvert(text, CONVERT_LOWER);
    return lower == "true" ? &yes : lower == "false" ? &no : nullptr;
}

std::string CSyncProcessBase::GetXmlSyncData(int accountId)
{
    m_accountId = accountId;
    pugi::xml_document document;
    if (!AddSyncDataToXml(document))
        return {};
    std::ostringstream text;
    text << R"(<?xml version="1.0" encoding="ISO-8859-1"?>)";
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration, pugi::encoding_latin1);
    return CommonAPI_TranslateString(text.str(), "\n", "");
}

std::string CSyncProcessBase::GetChildElementContent(const pugi::xml_node& node, const char* name)
{
    return CommonAPI_TrimWhitespaceFromString(node.child_value(name), TRIM_BOTH);
}

// Do-not-disturb

bool CSyncDndProcess::ProcessXmlInfo(pugi::xml_node event, int accountId)
{
    if (!dnd_IsDNDActive()) {
        app_log(MODULE_PHONEKIT, 6, "[DNDSync] Ignore dnd sync when forbidden!\n");
        return false;
    }
    const bool* on = ToBool(GetChildElementContent(event, "doNotDisturbOn"));
    if (!on)
        return false;
    dnd_SyncDNDData(accountId, *on);
    return true;
}

bool CSyncDndProcess::AddSyncDataToXml(pugi::xml_document& document) const
{
    AppendRoot(document, "SetDoNotDisturb").append_child("doNotDisturbOn").text() = dnd_IsDNDOn(m_accountId) != 0;
    return true;
}

// Forwarding

static const struct { ForwardType type; const char* name; } kForwardTypes[] = {
    {FORWARD_ALWAYS, "forwardImmediate"}, {FORWARD_BUSY, "forwardBusy"}, {FORWARD_NO_ANSWER, "forwardNoAns"}};

ForwardType TransForwardType(ForwardType type)
{
    return type == FORWARD_BUSY || type == FORWARD_NO_ANSWER ? type : FORWARD_ALWAYS;
}

CSyncForwardAlwaysProcess::CSyncForwardAlwaysProcess() : CSyncForwardProcess(FORWARD_ALWAYS) {}
CSyncForwardBusyProcess::CSyncForwardBusyProcess() : CSyncForwardProcess(FORWARD_BUSY) {}
CSyncForwardNoAnswerProcess::CSyncForwardNoAnswerProcess() : CSyncForwardProcess(FORWARD_NO_ANSWER) {}

static ForwardType ForwardTypeOf(const std::string& name)
{
    for (const auto& row : kForwardTypes)
        if (name == row.name)
            return row.type;
    return FORWARD_ANY;
}

static bool Refuse(const char* reason)
{
    app_log(MODULE_PHONEKIT, 4, "[ForwardSync] %s\n", reason);
    return false;
}

bool CSyncForwardProcess::ProcessXmlInfo(pugi::xml_node event, int accountId)
{
    if (!fwd_IsForwadActive())
        return Refuse("Ignore forward sync when forbidden!");
    const bool* on = ToBool(GetChildElementContent(event, "forwardStatus"));
    if (!on)
        return Refuse("Failed to get forward status.");
    const ForwardType type = ForwardTypeOf(GetChildElementContent(event, "forwardingType"));
    if (type == FORWARD_ANY)
        return Refuse("Failed to get forward type.");
    SetForwardType(type);
    std::string target = GetChildElementContent(event, "forwardTo");
    if (*on && target.empty())
        return Refuse("Unexpected empty number.");
    const FWDElem* rule = fwd_GetFWDElemData(accountId, m_type);
    if (target.empty() && rule)                 // without a number in the report, the stored one stays
        target = rule->target;
    const int ringCount = m_type == FORWARD_NO_ANSWER ? event.child("ringCount").text().as_int(-1) : 5;
    fwd_SyncForwardData(accountId, m_type, *on, target, ringCount);
    return true;
}

bool CSyncForwardProcess::AddSyncDataToXml(pugi::xml_document& document) const
{
    const FWDElem* rule = fwd_GetFWDElemData(m_accountId, m_type);
    if (!rule) {
        app_log(MODULE_PHONEKIT, 4, "FeatureSync: Error! Can't get FWD Data !\n");
        return false;
    }
    pugi::xml_node root = AppendRoot(document, "SetForwarding");
    for (const auto& row : kForwardTypes)
        if (row.type == m_type)
            root.append_child("forwardingType").text() = row.name;
    root.append_child("activateForward").text() = rule->on;
    std::string number = rule->target;
    RemoveInvalidChar(number);                  // as for calls that the phone itself forwards
    pugi::xml_node target = root.append_child("forwardDN");
    if (!number.empty())
        target.text() = number.c_str();
    if (m_type == FORWARD_NO_ANSWER)
        root.append_child("ringCount").text() = rule->ringCount;
    return true;
}

// The agent of a call centre

static std::string NotReadyReason(const pugi::xml_node& event)
{
    return event.child("extensions").child("privateData").child("private").child_value("pri:AgentNotReadyReasonValue");
}

bool CSyncAcdProcess::ProcessXmlInfo(pugi::xml_node event, int accountId)
{
    const std::string name = event.name();
    if (name == "AgentLoggedOnEvent")
        return ACD_ProcessAfterLogin();
    static const std::pair<const char*, ACD_STATUS> kStates[] = {
        {"AgentLoggedOffEvent",        ACD_STATUS_LOGGED_OUT},
        {"AgentReadyEvent",            ACD_STATUS_AVAILABLE},
        {"AgentNotReadyEvent",         ACD_STATUS_UNAVAILABLE},
        {"AgentWorkingAfterCallEvent", ACD_STATUS_WRAP_UP},
    };
    for (const auto& [eventName, state] : kStates) {
        if (name != eventName)
            continue;
        const std::string reason = state == ACD_STATUS_UNAVAILABLE ? NotReadyReason(event)
                                   : state == ACD_STATUS_WRAP_UP   ? "Wrap Up"
                                                                   : "";
        EtlMsgHandler_NotifyAppEx(false, ACD_STATUS_FROM_SERVER, accountId, state, int(reason.size() + 1),
                                  reason.c_str());
        return true;
    }
    return false;
}

// Factory

std::unique_ptr<CSyncProcessBase> CSyncProcessFactory::ConstructByEume(int syncType, const ForwardType* forward)
{
    if (syncType == FEATURE_SYNC_DND)
        return std::make_unique<CSyncDndProcess>();
    if (syncType == FEATURE_SYNC_FORWARD)
        return std::make_unique<CSyncForwardProcess>(forward ? *forward : FORWARD_ALWAYS);
    return nullptr;
}

std::unique_ptr<CSyncProcessBase> CSyncProcessFactory::ConstructByString(const std::string& eventName)
{
    if (eventName == "DoNotDisturbEvent")
        return std::make_unique<CSyncDndProcess>();
    if (eventName == "ForwardingEvent")
        return std::make_unique<CSyncForwardAlwaysProcess>();
    for (const char* event : {"AgentLoggedOnEvent", "AgentReadyEvent", "AgentNotReadyEvent", "AgentLoggedOffEvent",
                              "AgentWorkingAfterCallEvent"})
        if (eventName == event)
            return std::make_unique<CSyncAcdProcess>();
    return nullptr;
}

}
