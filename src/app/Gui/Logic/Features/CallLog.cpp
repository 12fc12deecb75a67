#include "CallLog.h"
#include <algorithm>
#include <map>
#include <utility>
#include "CallServers.h"
#include "CommonAPI.h"
#include "DialTarget.h"
#include "DirectoryRecords.h"
#include "PhoneNumber.h"
#include "StoredList.h"
#include "XmlFile.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"

constexpr int kMaxOfType = 100;

enum { DIALLED = 1, MISSED = 3, FORWARDED = 4 };

static std::list<CallLogAddItemData> g_calls;   // newest first
static std::list<CallLogAddItemData> g_activeCalls; // calls in progress; they join the log when they end
static std::map<std::string, std::string> g_names;      // by number as dialled
static std::list<SuperSearchItemData> g_told;   // new names, moved to g_names at the next look-up; later ones win

// Calls since the user last looked at the history
static struct {
    int type, item;
    const char *text, *attribute;
    int count;
} g_unseen[] = {
    {MISSED, STATUS_MISSED_CALL, "Missed calls: ", "unseen_missed", 0},
    {FORWARDED, STATUS_FORWARDED_CALL, "Forwarded calls: ", "unseen_forwarded", 0},
};

// ---- The file

static const struct {
    const char* attribute;
    std::string CallLogAddItemData::*text;
} kTexts[] = {
    {"local_sip_name", &CallLogAddItemData::localUser},       {"local_sip_server", &CallLogAddItemData::localServer},
    {"remote_sip_name", &CallLogAddItemData::remoteNumber},   {"remote_sip_server", &CallLogAddItemData::remoteServer},
    {"display_name", &CallLogAddItemData::remoteName},        {"forward_number", &CallLogAddItemData::forwardNumber},
    {"forward_name", &CallLogAddItemData::forwardName},
};

static const struct {
    const char* attribute;
    int CallLogAddItemData::*number;
} kNumbers[] = {
    {"type", &CallLogAddItemData::type},
    {"duration", &CallLogAddItemData::duration},
};
constexpr char kStart[] = "born_tick";

static std::list<CallLogAddItemData> CallsIn(pugi::xml_node list)
{
    std::list<CallLogAddItemData> calls;
    for (const pugi::xml_node item : list.children("item")) {
        CallLogAddItemData& call = calls.emplace_back();
        for (const auto& field : kTexts)
            call.*field.text = item.attribute(field.attribute).value();
        for (const auto& field : kNumbers)
            call.*field.number = item.attribute(field.attribute).as_int();
        call.startTime = item.attribute(kStart).as_llong();
    }
    return calls;
}

static void WriteCalls(pugi::xml_node list, const std::list<CallLogAddItemData>& calls)
{
    for (const CallLogAddItemData& call : calls) {
        pugi::xml_node item = list.append_child("item");
        for (const auto& field : kNumbers)
            item.append_attribute(field.attribute) = call.*field.number;
        item.append_attribute(kStart) = call.startTime;
        for (const auto& field : kTexts)
            item.append_attribute(field.attribute) = (call.*field.text).c_str();
    }
}

static void ReadCalls()
{
    const LoadedList list = LoadList(kCallList);
    const pugi::xml_node root = list.document.child("call_data");
    for (auto& unseen : g_unseen)
        unseen.count = root.attribute(unseen.attribute).as_int();
    g_calls = CallsIn(list.entries);
    g_activeCalls = CallsIn(root.child("talks"));
}

static bool SaveCalls()
{
    pugi::xml_document file = NewXmlFile();
    pugi::xml_node root = file.append_child("call_data");
    for (const auto& unseen : g_unseen)
        root.append_attribute(unseen.attribute) = unseen.count;
    WriteCalls(root.append_child("list"), g_calls);
    if (!g_activeCalls.empty())
        WriteCalls(root.append_child("talks"), g_activeCalls);
    return SaveXmlFile(file, kCallList.path);
}

static void ShowUnseen()
{
    for (const auto& unseen : g_unseen)
        if (unseen.count > 0)
            CommonUnits_AddStatus(unseen.item, unseen.text + std::to_string(unseen.count));
}

static int OnSaveRequest(msgObject&) { return SaveCalls(); }

void CallLog_RegisterMessage()
{
    ReadCalls();
    ShowUnseen();
    static const CMessageHandlers messages{{PHONE_MSG_SAVE_CALLLOG, PHONE_MSG_SAVE_CALLLOG, OnSaveRequest}};
}

static std::map<ECallLogDefaultIconType, std::string> g_icons;

void CallLog_SetDefaultIcon(ECallLogDefaultIconType type, const std::string& path) { g_icons[type] = path; }
std::string CallLog_GetDefaultIcon(ECallLogDefaultIconType type) { return g_icons[type]; }

// ---- Calls

static void DropOldest(int type)
{
    int count = 0;
    g_calls.remove_if([&](const CallLogAddItemData& call) { return call.type == type && ++count > kMaxOfType; });
}

void CallLog_SetSeen()
{
    bool changed = false;
    for (auto& unseen : g_unseen) {
        CommonUnits_RemoveStatus(unseen.item);
        changed = std::exchange(unseen.count, 0) != 0 || changed;
    }
    if (changed)
        SaveCalls();
}

void CallLog_AddLog(const CallLogAddItemData* data)
{
    if (!data)
        return;
    g_calls.push_front(*data);
    DropOldest(data->type);
    for (auto& unseen : g_unseen)
        if (unseen.type == data->type && data->isNews) {
            ++unseen.count;
            CommonUnits_AddStatus(unseen.item, unseen.text + std::to_string(unseen.count));
        }
    SaveCalls();
}

void CallLog_SetTalks(const std::list<CallLogAddItemData>& talks)
{
    g_activeCalls = talks;
    SaveCalls();
}

const std::list<CallLogAddItemData>& CallLog_GetTalks() { return g_activeCalls; }

static const CallLogAddItemData* LastDialled()
{
    const auto call = std::find_if(g_calls.begin(), g_calls.end(), [](const auto& c) { return c.type == DIALLED; });
    return call == g_calls.end() ? nullptr : &*call;
}

std::string CallLog_GetLastOutCall() { return LastDialled() ? LastDialled()->remoteNumber : ""; }

int CallLog_GetLastOutCallAccountID()
{
    const CallLogAddItemData* call = LastDialled();
    return call ? CallLog_PartyOf(*call).account : -1;
}

DialTarget CallLog_PartyOf(const CallLogAddItemData& call)
{
    const std::string& server = call.localServer.empty() ? call.remoteServer : call.localServer;       // empty: no line
    return PartyOfCall(call.remoteNumber, call.remoteName, call.localUser, server);
}

// ---- Names

static std::string NameOf(const std::string& number)
{
    for (const SuperSearchItemData& contact : std::exchange(g_told, {}))
        if (!contact.number.empty())
            g_names[DialledNumber(contact.number)] = contact.name;
    const auto name = g_names.find(DialledNumber(number));
    return name == g_names.end() ? "" : name->second;
}

void CallLog_UpdateLog(const CallLogUpdateData* data)
{
    if (data)
        for (const std::string& number : {data->number1, data->number2, data->number3})
            g_told.push_back({data->name, number});
}

void CallLog_ResetLogContactName()
{
    g_names.clear();
    g_told.clear();
}

namespace NS_CALLLOG {

CCallLogModel* CCallLogModel::GetInstance()
{
    static auto* const instance = new CCallLogModel;
    return instance;
}

void CCallLogModel::UpdateDispName(std::list<SuperSearchItemData>& list)
{
    g_told.splice(g_told.end(), list);
}

bool CCallLogModel::RemoveAllLogsByClickAction(const std::string& action)
{
    const bool all = action == "OpenSubPage(call_log_1)";
    if (!all && action != "OpenSubPage(call_log_2)")
        return false;
    g_calls.remove_if([=](const CallLogAddItemData& call) { return all || call.type == DIALLED; });
    if (all)
        CallLog_SetSeen();
    SaveCalls();
    return true;
}

std::list<CallLogAddItemData> CCallLogModel::GetLogs(int type)
{
    std::list<CallLogAddItemData> calls;
    for (const CallLogAddItemData& call : g_calls) {
        if (type != 0 && call.type != type)
            continue;
        calls.push_back(call);
        if (std::string name = NameOf(call.remoteNumber); !name.empty())
            calls.back().remoteName = std::move(name);
    }
    return calls;
}

// ---- Servers of the network call log

static const struct {
    const char* attribute;
    std::string BroadSoftConfigItem::*text;
} kServerTexts[] = {
    {kCallServerName, &BroadSoftConfigItem::displayName}, {kCallServer, &BroadSoftConfigItem::server},
    {kCallServerPort, &BroadSoftConfigItem::port},        {kCallServerUser, &BroadSoftConfigItem::userName},
    {kCallServerPassword, &BroadSoftConfigItem::password},
};

CBSCallLogModel* CBSCallLogModel::GetInstance()
{
    static auto* const instance = new CBSCallLogModel;
    return instance;
}

BroadSoftConfigItem* CBSCallLogModel::GetConfigDataByIndex(int index)
{
    static BroadSoftConfigItem server;
    const LoadedList list = LoadList(kCallServerList);
    const pugi::xml_node item = ItemAt(list.entries, index);
    for (const auto& field : kServerTexts)
        server.*field.text = item.attribute(field.attribute).value();
    return item ? &server : nullptr;
}

void CBSCallLogModel::SetConfigDataByIndex(int index, const BroadSoftConfigItem& item)
{
    ChangeList(kCallServerList, [&](pugi::xml_node servers) {
        for (const auto& field : kServerTexts)
            SetAttribute(ItemAt(servers, index), field.attribute, (item.*field.text).c_str());
    });
}

}
