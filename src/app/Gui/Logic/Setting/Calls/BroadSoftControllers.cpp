/*
 * Reads and stores the server entries of the network call log and of the network directories,
 * which work alike but belong to two services. The models change an entry field by field through
 * Store, which keeps the rest of it and sends a notice for each field. Some controller methods
 * instead replace an entry as a whole, directly at the service and without these notices. The
 * entries themselves live in the services, and pages find theirs by the index in the click action.
 */
#include "BroadSoftControllers.h"
#include "CallLog.h"
#include "CommonAPI.h"
#include "ContactBroadSoftModel.h"
#include "SettingAccess.h"
#include "messages.h"

using NS_CALLLOG::CBSCallLogModel, NS_DIRECTORY::CContactBroadSoftModel;

namespace NS_SETTING {

// Valid indexes are thus 0 to 5.
constexpr int kServers = 6;                     // of each kind

// Copies a stored entry to the page's record. The entry has more than the page shows.
static bool Show(BroadSoftDirectoryData* data, const BroadSoftConfigItem* item)
{
    // A null item means that this place in the list is free; the result is then false and the
    // record is not filled. The values go in by position, and as all come from the entry's texts,
    // a wrong order could go unnoticed.
    return item && Fill(data, {item->displayName, item->server, item->port, item->userName, item->password});
}

static BroadSoftConfigItem ItemOf(const BroadSoftDirectoryData& data)
{
    return {data.displayName, data.server, data.port, data.userName, data.password, ""};
}

// Stores one field of an entry, or of a new one if its place in the list is free
template <class Service>
static void Store(int index, std::string BroadSoftConfigItem::*field, const std::string& text, uint32_t notice)
{
    // Indexes such as -1 and 6 are dropped here, with neither a change nor a notice.
    if (index < 0 || index >= kServers)
        return;
    const BroadSoftConfigItem* old = Service::GetInstance()->GetConfigDataByIndex(index);
    // Works on a copy, because the service takes whole entries. The copy carries over the other
    // fields, including those that the page does not show.
    BroadSoftConfigItem item = old ? *old : BroadSoftConfigItem();
    // The member pointer selects the field, so this one function serves all ten setters below.
    item.*field = text;
    Service::GetInstance()->SetConfigDataByIndex(index, item);
    // Comes after the storing, so that whoever reads the entry on this notice finds the new text.
    // Nothing here compares it with the old one: storing the same text again gets here too.
    Tell(notice, text, index);
}

// The network call log

bool CBroadSoftCallLogModel::GetBroadSoftDataById(BroadSoftDirectoryData* data, int index) const
{
    // Stops the -1 of an action without an index before it reaches the service. The upper end is
    // not checked here; a null answer from the service leads to false.
    return index >= 0 && Show(data, CBSCallLogModel::GetInstance()->GetConfigDataByIndex(index));
}

void CBroadSoftCallLogModel::SetBroadSoftDataById(int index, const BroadSoftDirectoryData& data)
{
    // Each call reads the entry that the one before it has stored. If place 2 is free, the first
    // call creates an entry with just the display name, and the other four add their fields to it.
    SetDisplayNameById(index, data.displayName);
    SetServerById(index, data.server);
    SetPortById(index, data.port);
    SetUserNameById(index, data.userName);
    SetPasswordById(index, data.password);
}

void CBroadSoftCallLogModel::SetDisplayNameById(int index, const std::string& name)
{
    // The template argument chooses the service; the setters of one service differ only in the
    // field and the notice, which must match each other.
    Store<CBSCallLogModel>(index, &BroadSoftConfigItem::displayName, name, SETTING_MSG_CALLLOG_NAME);
}
void CBroadSoftCallLogModel::SetServerById(int index, const std::string& server)
{
    Store<CBSCallLogModel>(index, &BroadSoftConfigItem::server, server, SETTING_MSG_CALLLOG_SERVER);
}
void CBroadSoftCallLogModel::SetPortById(int index, const std::string& port)
{
    // The port is kept as text like the other fields, and nothing here checks that it is a number.
    Store<CBSCallLogModel>(index, &BroadSoftConfigItem::port, port, SETTING_MSG_CALLLOG_PORT);
}
void CBroadSoftCallLogModel::SetUserNameById(int index, const std::string& user)
{
    Store<CBSCallLogModel>(index, &BroadSoftConfigItem::userName, user, SETTING_MSG_CALLLOG_USER);
}
void CBroadSoftCallLogModel::SetPasswordById(int index, const std::string& password)
{
    Store<CBSCallLogModel>(index, &BroadSoftConfigItem::password, password, SETTING_MSG_CALLLOG_PASSWORD);
}

bool CBroadSoftCallLogController::GetCallLogByClickAction(BroadSoftDirectoryData* data,
                                                          const std::string& clickAction) const
{
    // Needs no check of its own, as the model answers -1 with false.
    return GetCallLogById(data, CommonAPI_ParseIdByClickAction(clickAction, "item_x"));
}

void CBroadSoftCallLogController::SetCallLogByClickAction(const BroadSoftDirectoryData& data,
                                                          const std::string& clickAction)
{
    const int index = CommonAPI_ParseIdByClickAction(clickAction, "item_x");
    // The check is needed here because SetCallLogById passes the index straight to the service.
    if (index != -1)
        SetCallLogById(data, index);
}

bool CBroadSoftCallLogController::GetCallLogById(BroadSoftDirectoryData* data, int index) const
{
    // A temporary model will do, since the method reads from the service's single instance.
    return CBroadSoftCallLogModel().GetBroadSoftDataById(data, index);
}

void CBroadSoftCallLogController::SetCallLogById(const BroadSoftDirectoryData& data, int index)
{
    // Replaces the entry in one step. The call log notices come from the model's setters, so none
    // is sent from here.
    CBSCallLogModel::GetInstance()->SetConfigDataByIndex(index, ItemOf(data));
}

// The network directories

bool CBroadSoftDirectoryModel::GetBroadSoftDataByIndex(BroadSoftDirectoryData* data, int index) const
{
    // Works as for the call log, but on the directory service.
    return index >= 0 && Show(data, CContactBroadSoftModel::GetInstance()->GetConfigDataByIndex(index));
}

void CBroadSoftDirectoryModel::SetBroadSoftDataByIndex(int index, const BroadSoftDirectoryData& data)
{
    // Five separate stores, as for the call log, with up to five notices. A listener may therefore
    // see an entry of which only some fields are new.
    SetDisplayNameByIndex(index, data.displayName);
    SetServerByIndex(index, data.server);
    SetPortByIndex(index, data.port);
    SetUserNameByIndex(index, data.userName);
    SetPasswordByIndex(index, data.password);
}

void CBroadSoftDirectoryModel::SetDisplayNameByIndex(int index, const std::string& name)
{
    // Both services use the same entry type, so only the template argument and the notice differ
    // from the call log's setter.
    Store<CContactBroadSoftModel>(index, &BroadSoftConfigItem::displayName, name, SETTING_MSG_DIRECTORY_NAME);
}
void CBroadSoftDirectoryModel::SetServerByIndex(int index, const std::string& server)
{
    Store<CContactBroadSoftModel>(index, &BroadSoftConfigItem::server, server, SETTING_MSG_DIRECTORY_SERVER);
}
void CBroadSoftDirectoryModel::SetPortByIndex(int index, const std::string& port)
{
    Store<CContactBroadSoftModel>(index, &BroadSoftConfigItem::port, port, SETTING_MSG_DIRECTORY_PORT);
}
void CBroadSoftDirectoryModel::SetUserNameByIndex(int index, const std::string& user)
{
    Store<CContactBroadSoftModel>(index, &BroadSoftConfigItem::userName, user, SETTING_MSG_DIRECTORY_USER);
}
void CBroadSoftDirectoryModel::SetPasswordByIndex(int index, const std::string& password)
{
    Store<CContactBroadSoftModel>(index, &BroadSoftConfigItem::password, password, SETTING_MSG_DIRECTORY_PASSWORD);
}

bool CBroadSoftDirectoryController::GetBroadSoftDataByClickAction(BroadSoftDirectoryData* data,
                                                                  const std::string& clickAction) const
{
    // An action without an index arrives in the model as -1 and gives false.
    return m_model.GetBroadSoftDataByIndex(data, CommonAPI_ParseIdByClickAction(clickAction, "item_x"));
}

void CBroadSoftDirectoryController::SetBroadSoftDataByClickAction(const std::string& clickAction,
                                                                  const BroadSoftDirectoryData& data)
{
    const int index = CommonAPI_ParseIdByClickAction(clickAction, "item_x");
    // The entry goes to the service in one piece, past m_model and its notices.
    CContactBroadSoftModel::GetInstance()->SetConfigDataByIndex(index, ItemOf(data));
}

bool CBroadSoftDirectoryController::GetBroadSoftDataByAccountId(BroadSoftDirectoryData* data, int index) const
{
    // The number is used as a place in the list of directories, 0 to 5, and not looked up as an
    // account.
    return m_model.GetBroadSoftDataByIndex(data, index);
}

void CBroadSoftDirectoryController::SetBroadSoftDataByAccountId(int index, const BroadSoftDirectoryData& data)
{
    // Unlike the setter by click action, this one stores field by field and so sends the directory
    // notices.
    m_model.SetBroadSoftDataByIndex(index, data);
}

}
