#include "AnywhereModel.h"
#include <algorithm>
#include <utility>
#include "AnywhereCmdParser.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

static CAnywhereModel* g_instance = nullptr;

CAnywhereModel* CAnywhereModel::GetInstance()
{
    if (!g_instance)
        g_instance = new CAnywhereModel;
    return g_instance;
}

void CAnywhereModel::DestoryInstance() { delete std::exchange(g_instance, nullptr); }

static void Tell(uint32_t notice, int wParam = 0, int lParam = 0)
{
    EtlMsgHandler_NotifyApp(false, notice, wParam, lParam);
}

// Sends one notice when the last of several requests has ended. While they are being sent, the counter is one higher,
// so that requests that fail at once do not cause the notice too early.
static void FinishRequest(int& pending, uint32_t notice)
{
    if (--pending == 0)
        Tell(notice);
}

static IAnywhereCmdParser* MakeCmd(EActionMethod method, ANYWHERE_ACTION type, const std::string& key,
                                   const SAYWLocation& location = {})
{
    auto* cmd = new CAnywhereModifyLoactionCmdParser(method, type);
    cmd->SetLocationData(key, location);
    return cmd;
}

bool CAnywhereModel::DoAction(IAnywhereCmdParser* cmd)
{
    cmd->SetReceiver([this](IAnywhereCmdParser* ended, NS_TA::TaskActionErrorType error) {
        OnBroadWorksCommandResponse(ended, error);
    });
    return m_requests.DoAction(cmd, m_nLineID) == XSI_STARTED;
}

void CAnywhereModel::RequestAllLocationList()
{
    ClearCachedLocation();
    if (!DoAction(new CAnywhereLocationsCmdParser))
        app_log(MODULE_ANYWHERE, 4, "RequestLocationList failed.\n");
}

void CAnywhereModel::RequestLocationDetail(const std::string& number)
{
    m_detail.clear();
    DoAction(MakeCmd(ACTION_GET, ANYWHERE_GET_DETAIL, number));
}

void CAnywhereModel::RequestQueryLocationExist(const std::string& number)
{
    m_detail.clear();
    DoAction(MakeCmd(ACTION_GET, ANYWHERE_DOES_EXIST, number));
}

void CAnywhereModel::RequestAddLocation(const SAYWLocation& location)
{
    auto* cmd = new CAnywhereAddLocationCmdParser;
    cmd->SetLocationData(location);
    DoAction(cmd);
}

void CAnywhereModel::RequestModifyLocation(const std::string& key, const SAYWLocation& location)
{
    RequestModifyMutilLocations({key}, {false, {location}});
}

void CAnywhereModel::RequestModifyMutilLocations(const std::vector<std::string>& keys,
                                                 const SAYWLocationArray& locations)
{
    ++m_pendingModifies;
    for (size_t i = 0; i < std::min(keys.size(), locations.locations.size()); ++i) {
        ++m_pendingModifies;
        DoAction(MakeCmd(ACTION_PUT, ANYWHERE_MODIFY, keys[i], locations.locations[i]));
    }
    FinishRequest(m_pendingModifies, ANYWHERE_MODIFIED);
}

void CAnywhereModel::RequestDeleteLocation(const std::string& number)
{
    ++m_pendingDeletes;
    DoAction(MakeCmd(ACTION_DELETE, ANYWHERE_DELETE, number));
}

void CAnywhereModel::RequestDeleteAllLocation()
{
    const SAYWLocationArray all = m_cache;      // an answer may change the list meanwhile
    ++m_pendingDeletes;
    for (const SAYWLocation& location : all)
        RequestDeleteLocation(location.phoneNumber);
    FinishRequest(m_pendingDeletes, ANYWHERE_DELETED);
}

void CAnywhereModel::CancelLatestRequest()
{
    const int type = m_requests.CancelLatestRequest();
    m_pendingDeletes -= type == ANYWHERE_DELETE;
    m_pendingModifies -= type == ANYWHERE_MODIFY;
}

void CAnywhereModel::OnBroadWorksCommandResponse(IAnywhereCmdParser* cmd, NS_TA::TaskActionErrorType error)
{
    const ANYWHERE_ACTION type = cmd->GetActionType();
    const bool succeeded = error == NS_TA::TA_SUCCESS;
    if (!succeeded)
        Tell(ANYWHERE_FAILED, type, error);
    if (type == ANYWHERE_DELETE)
        return FinishRequest(m_pendingDeletes, ANYWHERE_DELETED);
    if (type == ANYWHERE_MODIFY) {
        const auto* modify = static_cast<const CAnywhereModifyLoactionCmdParser*>(cmd);
        auto& cached = m_cache.locations;
        const auto old = std::find(cached.begin(), cached.end(), modify->GetKey());
        if (succeeded && old != cached.end())
            *old = modify->GetLocationData();
        return FinishRequest(m_pendingModifies, ANYWHERE_MODIFIED);
    }
    if (!succeeded)
        return;
    if (type == ANYWHERE_GET_LIST) {
        m_cache = static_cast<const CAnywhereLocationsCmdParser*>(cmd)->GetLocationArray();
        Tell(ANYWHERE_LIST);
    } else if (type == ANYWHERE_ADD) {
        Tell(ANYWHERE_ADDED);
    } else {
        m_detail = static_cast<const CAnywhereAddLocationCmdParser*>(cmd)->GetLocationData();
        Tell(type == ANYWHERE_GET_DETAIL ? ANYWHERE_DETAIL : ANYWHERE_EXISTS, !m_detail.phoneNumber.empty());
    }
}

// The server's last report

bool CAnywhereModel::GetLocationDetailQueryResult(SAYWLocation& out) const
{
    out = m_detail;
    return !out.phoneNumber.empty();
}

bool CAnywhereModel::GetCachedLocationInfoByNumber(const std::string& number, SAYWLocation& out) const
{
    const auto found = std::find(m_cache.begin(), m_cache.end(), number);
    if (found == m_cache.end())
        return false;
    out = *found;
    return true;
}

bool CAnywhereModel::CheckNumberExit(const char* number) const
{
    return number && std::any_of(m_cache.begin(), m_cache.end(), [=](const SAYWLocation& location) {
        return location == number || (location.phoneNumber[0] == '0' && location.phoneNumber.substr(1) == number);
    });
}

void CAnywhereModel::RemoveCachedLocation(const std::string& number)
{
    auto& cached = m_cache.locations;
    const auto found = std::find(cached.begin(), cached.end(), number);
    if (found != cached.end())
        cached.erase(found);
}
