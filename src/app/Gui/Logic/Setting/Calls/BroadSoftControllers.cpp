#include "BroadSoftControllers.h"
#include "CallLog.h"
#include "CommonAPI.h"
#include "ContactBroadSoftModel.h"
#include "SettingAccess.h"
#include "messages.h"

using NS_CALLLOG::CBSCallLogModel, NS_DIRECTORY::CContactBroadSoftModel;

namespace NS_SETTING {

constexpr int kServers = 6;                     // of each kind

static std::string KeyOf(const char* page, int index, const char* field)
{
    return page + std::to_string(index) + field;
}

static bool Read(const char* page, BroadSoftDirectoryData* data, int index)
{
    return index >= 0 && index < kServers &&
           Fill(data, {ReadText(KeyOf(page, index, "DisplayName")), ReadText(KeyOf(page, index, "Server")),
                       ReadText(KeyOf(page, index, "Port")), ReadText(KeyOf(page, index, "UserName")),
                       ReadText(KeyOf(page, index, "Password"))});
}

static void Store(const char* page, int index, const char* field, const std::string& text, uint32_t notice)
{
    if (index < 0 || index >= kServers)
        return;
    Write(KeyOf(page, index, field), text);
    Tell(notice, text, index);
}

// An entry of the service behind a page: what the page does not show stays as it is.
static bool Show(BroadSoftDirectoryData* data, const BroadSoftConfigItem* item)
{
    return item && Fill(data, {item->displayName, item->server, item->port, item->userName, item->password});
}

static BroadSoftConfigItem Changed(const BroadSoftConfigItem* old, const BroadSoftDirectoryData& data)
{
    BroadSoftConfigItem item = old ? *old : BroadSoftConfigItem();
    item.displayName = data.displayName;
    item.server = data.server;
    item.port = data.port;
    item.userName = data.userName;
    item.password = data.password;
    return item;
}

// The network call log

static constexpr char kCallLog[] = "CallLog";

bool CBroadSoftCallLogModel::GetBroadSoftDataById(BroadSoftDirectoryData* data, int index) const
{
    return Read(kCallLog, data, index);
}

void CBroadSoftCallLogModel::SetBroadSoftDataById(int index, const BroadSoftDirectoryData& data)
{
    SetDisplayNameById(index, data.displayName);
    SetServerById(index, data.server);
    SetPortById(index, data.port);
    SetUserNameById(index, data.userName);
    SetPasswordById(index, data.password);
}

void CBroadSoftCallLogModel::SetDisplayNameById(int index, const std::string& name)
{
    Store(kCallLog, index, "DisplayName", name, SETTING_MSG_CALLLOG_NAME);
}
void CBroadSoftCallLogModel::SetServerById(int index, const std::string& server)
{
    Store(kCallLog, index, "Server", server, SETTING_MSG_CALLLOG_SERVER);
}
void CBroadSoftCallLogModel::SetPortById(int index, const std::string& port)
{
    Store(kCallLog, index, "Port", port, SETTING_MSG_CALLLOG_PORT);
}
void CBroadSoftCallLogModel::SetUserNameById(int index, const std::string& user)
{
    Store(kCallLog, index, "UserName", user, SETTING_MSG_CALLLOG_USER);
}
void CBroadSoftCallLogModel::SetPasswordById(int index, const std::string& password)
{
    Store(kCallLog, index, "Password", password, SETTING_MSG_CALLLOG_PASSWORD);
}

bool CBroadSoftCallLogController::GetCallLogByClickAction(BroadSoftDirectoryData* data,
                                                          const std::string& clickAction) const
{
    return GetCallLogById(data, CommonAPI_ParseIdByClickAction(clickAction, "item_x"));
}

void CBroadSoftCallLogController::SetCallLogByClickAction(const BroadSoftDirectoryData& data,
                                                          const std::string& clickAction)
{
    const int index = CommonAPI_ParseIdByClickAction(clickAction, "item_x");
    if (index != -1)
        SetCallLogById(data, index);
}

bool CBroadSoftCallLogController::GetCallLogById(BroadSoftDirectoryData* data, int index) const
{
    return index >= 0 && Show(data, CBSCallLogModel::GetInstance()->GetConfigDataByIndex(index));
}

void CBroadSoftCallLogController::SetCallLogById(const BroadSoftDirectoryData& data, int index)
{
    CBSCallLogModel& model = *CBSCallLogModel::GetInstance();
    model.SetConfigDataByIndex(index, Changed(model.GetConfigDataByIndex(index), data));
}

// The network directories

static constexpr char kDirectory[] = "Account";

bool CBroadSoftDirectoryModel::GetBroadSoftDataByIndex(BroadSoftDirectoryData* data, int index) const
{
    return Read(kDirectory, data, index);
}

void CBroadSoftDirectoryModel::SetBroadSoftDataByIndex(int index, const BroadSoftDirectoryData& data)
{
    SetDisplayNameByIndex(index, data.displayName);
    SetServerByIndex(index, data.server);
    SetPortByIndex(index, data.port);
    SetUserNameByIndex(index, data.userName);
    SetPasswordByIndex(index, data.password);
}

void CBroadSoftDirectoryModel::SetDisplayNameByIndex(int index, const std::string& name)
{
    Store(kDirectory, index, "DisplayName", name, SETTING_MSG_DIRECTORY_NAME);
}
void CBroadSoftDirectoryModel::SetServerByIndex(int index, const std::string& server)
{
    Store(kDirectory, index, "Server", server, SETTING_MSG_DIRECTORY_SERVER);
}
void CBroadSoftDirectoryModel::SetPortByIndex(int index, const std::string& port)
{
    Store(kDirectory, index, "Port", port, SETTING_MSG_DIRECTORY_PORT);
}
void CBroadSoftDirectoryModel::SetUserNameByIndex(int index, const std::string& user)
{
    Store(kDirectory, index, "UserName", user, SETTING_MSG_DIRECTORY_USER);
}
void CBroadSoftDirectoryModel::SetPasswordByIndex(int index, const std::string& password)
{
    Store(kDirectory, index, "Password", password, SETTING_MSG_DIRECTORY_PASSWORD);
}

bool CBroadSoftDirectoryController::GetBroadSoftDataByClickAction(BroadSoftDirectoryData* data,
                                                                  const std::string& clickAction) const
{
    const int index = CommonAPI_ParseIdByClickAction(clickAction, "item_x");
    return index >= 0 && Show(data, CContactBroadSoftModel::GetInstance()->GetConfigDataByIndex(index));
}

void CBroadSoftDirectoryController::SetBroadSoftDataByClickAction(const std::string& clickAction,
                                                                  const BroadSoftDirectoryData& data)
{
    const int index = CommonAPI_ParseIdByClickAction(clickAction, "item_x");
    CContactBroadSoftModel& model = *CContactBroadSoftModel::GetInstance();
    if (index >= 0)
        model.SetConfigDataByIndex(index, Changed(model.GetConfigDataByIndex(index), data));
}

bool CBroadSoftDirectoryController::GetBroadSoftDataByAccountId(BroadSoftDirectoryData* data, int index) const
{
    return m_model.GetBroadSoftDataByIndex(data, index);
}

void CBroadSoftDirectoryController::SetBroadSoftDataByAccountId(int index, const BroadSoftDirectoryData& data)
{
    m_model.SetBroadSoftDataByIndex(index, data);
}

}
