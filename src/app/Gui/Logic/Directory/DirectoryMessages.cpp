/*
 * Handles messages about changed settings, phonebook files, the network and timers by driving the
 * directory models. OnDirectoryMessage looks for msg.wParam in kAreas, gives msg.lParam to the
 * handler found there and returns its result to the sender. The handlers keep no state of their
 * own: they make a model reload or save, then tell the app which list to show anew.
 */
#include "Common/DirectoryShortcut.h"
#include "ContactBroadSoftModel.h"
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"
#include "Local/ContactControllers.h"
#include "Local/XPort.h"
#include "Menu.h"
#include "configParser.h"
#include "contacts.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

namespace NS_DIRECTORY {

namespace {

void Notify(uint32_t id) { EtlMsgHandler_NotifyApp(false, id, 0, 0); }

// The title belongs to the action that opens the page, such as
// OpenDirectoryPage(remote_contact_list.xml), so the text built here must match that action
// exactly.
void SetTitle(const char* page, const std::string& name, const char* defaultName)
{
    NS_MENU::CMenuTitleManager::GetInstance()->SetTitle(std::string("OpenDirectoryPage(") + page + ")",
                                                        name.empty() ? defaultName : name);
}

int OnPhonebook(intptr_t)
{
    CContactGeneralModel* model = CContactGeneralModel::GetInstance();
    model->ReloadGroupAndItemByHttp();
    // 3 sets the marks of both groups and contacts (1 | 2). The reload goes on in the background,
    // so 1 does not tell whether it succeeded.
    model->SetContactUpdateMark(3);
    return 1;
}

// The web page waits for the answer.
int OnPhonebookFile(intptr_t operation)
{
    constexpr int kReloading = 12;
    CContactGeneralModel& model = *CContactGeneralModel::GetInstance();
    // The amount above WRITE_BACK holds the LOST_ bits. This comes before the check for a reload
    // because WriteBack drops a running reload itself.
    if (operation > WRITE_BACK)
        return model.WriteBack(static_cast<int>(operation) - WRITE_BACK);
    // A running reload is about to replace the lists, so an import or export is turned away and
    // the page gets 12.
    if (model.IsReloadGroupAndItemByHttp())
        return kReloading;
    switch (operation) {
        case 0: case 3: return XPortFactory::ImportByPath(model, nullptr, false, false, false);
        case 1:         return XPortFactory::ExportToPath(model, nullptr);
        case 2:         return XPortFactory::ImportByPath(model, nullptr, true, true, false);
        case 4:         return XPortFactory::ImportByPath(model, nullptr, false, false, true);
    }
    return 0;
}

int OnBlacklist(intptr_t)
{
    Notify(DIRECTORY_MSG_LOCAL_CHANGED);
    return 0;
}

int OnShortcuts(intptr_t)
{
    CDirectoryShortcut::GetInstance()->ReloadConfigure();
    Notify(DIRECTORY_MSG_SHORTCUT_CHANGED);
    return 0;
}

int OnRemotePhonebooks(intptr_t change)
{
    CContactRemoteModel* model = CContactRemoteModel::GetInstance();
    // A change other than 0 only runs the automatic update; the configuration, title and shortcuts
    // stay as they are.
    if (change != 0) {
        model->ProcessAutoUpdate();
        return 0;
    }
    const int result = model->ReloadConfigure();
    SetTitle("remote_contact_list.xml", Directory_GetRemoteDisplayName(), "Remote DIR");
    Notify(DIRECTORY_MSG_REMOTE_CONFIG);
    OnShortcuts(0);
    return result;
}

int OnNetworkDirectories(intptr_t)
{
    const int result = CContactBroadSoftModel::GetInstance()->ReloadConfigure(true);
    SetTitle("broadsoft_contact_list.xml", Directory_GetBroadSoftDisplayName(), "BroadSoft PhoneBook");
    if (result != 0)
        Notify(DIRECTORY_MSG_BSFT_RELOAD_FAILED);
    return result;
}

int OnLogin(intptr_t)                           // another user may have other custom directories
{
    // Must be cleared before OnNetworkDirectories reloads the configuration, or the last user's
    // choice would still be there.
    configParser_SetConfigString("BsftCustomListUse", "");
    CContactBroadSoftModel::GetInstance()->PreLoad(false);      // removes the last user's contacts, even offline
    return OnNetworkDirectories(0);
}

constexpr struct {
    uint32_t area;
    int (*handle)(intptr_t change);
} kAreas[] = {
    {ST_CONTACT,               OnPhonebook},
    {ST_CONTACT_FILE,          OnPhonebookFile},
    {ST_BLACKLIST,             OnBlacklist},
    {ST_LDAP,                  OnShortcuts},
    {ST_SUPERSEARCH,           OnShortcuts},
    {ST_FAVORITE_CONFIG,       OnShortcuts},
    {ST_REMOTE_PHONEBOOK,      OnRemotePhonebooks},
    {ST_BSFT_DIRECTORY,        OnNetworkDirectories},
    {ST_BSFT_DIRECTORY_SWITCH, OnNetworkDirectories},
    {ST_XSI,                   OnLogin},
};

}

int OnDirectoryMessage(msgObject& msg)
{
    // An area that is not in the table gives 0, which several handlers return as well.
    for (const auto& [area, handle] : kAreas)
        if (area == msg.wParam) {
            const int result = handle(msg.lParam);
            app_log(MODULE_CONTACTS, 6, "area %u (%ld): %d\n", area, static_cast<long>(msg.lParam), result);
            return result;
        }
    return 0;
}

int OnNetworkState(msgObject& msg)
{
    if (msg.wParam == 1) {
        CContactRemoteModel::GetInstance()->OnNetworkBack();
        CContactBroadSoftModel::GetInstance()->OnNetworkBack();
    }
    return 0;
}

int OnTimerOut(msgObject& msg)
{
    // Both calls are made before their results are combined, so contacts get their attempt even if
    // the groups cannot be saved.
    const bool groups = CContactGroupController::GetInstance()->OnTimeoutSaveGroup(msg.wParam);
    const bool contacts = CContactGeneralModel::GetInstance()->OnTimeoutSaveContact(msg.wParam);
    return groups && contacts;
}

}
