#include "phonekit.h"
#include <sys/random.h>
#include <cstdlib>
#include <cstring>
#include <map>
#include <optional>
#include "AutoPCodePaser.h"
#include "Contacts/CharMap.h"
#include "Contacts/RError.h"
#include "EmergencyManager.h"
#include "Guards/AccessManager.h"
#include "Guards/WatchDog.h"
#include "Idle/ProgrammableKeyManager.h"
#include "Idle/StatusManager.h"
#include "Media/ContactImageManager.h"
#include "Media/PathHider.h"
#include "Media/PhotoFileManager.h"
#include "Media/RingFileManager.h"
#include "Media/ThemeManager.h"
#include "Media/WallpaperManager.h"
#include "Server/CallWaitingCode.h"
#include "Server/FeatureSyncManager.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "filePassword.h"
#include "prefs.h"

using namespace NS_CU;

// Start and end

static std::optional<CMessageHandlers> g_messages;

static CCallWaitingCode& CallWaiting()
{
    static CCallWaitingCode callWaiting(*CFeatureCode::GetInstance());
    return callWaiting;
}

static void ReloadSoftKeys()
{
    CProgrammableKeyManager::GetInstance()->LoadProgramablekeysInfo();
    EtlMsgHandler_NotifyApp(false, PHONESTATE_TOP_LIST_CHANGED, 0, 0);
}

static int ProcessConfigChangeMSG(msgObject& msg)
{
    switch (msg.wParam) {
        case ST_CALLWAITING:
            CallWaiting().OnConfigChange();
            break;
        case ST_PROGRAMKEY:
            ReloadSoftKeys();
            break;
        case ST_FEATURE_SYNC:
            CFeatureSyncManager::GetInstance()->OnConfigChange();
            break;
        case ST_RING:
            CRingFileManager::GetInstance()->OnConfigChange(msg);
            break;
        case ST_WALLPAPER:
            CWallpaperManager::GetInstance()->OnConfigChange(msg);
            break;
    }
    return 0;
}

static int ProcessAccountMSG(msgObject& msg)
{
    CallWaiting().OnAccountStatus(int(msg.wParam), LINE_STATE(msg.lParam));
    return 0;
}

void CommonUnits_Init()
{
    CWatchDog::CreateWatchDogThread();
    CFeatureSyncManager::GetInstance();
    CStatusManager::GetInstance();
    fwd_dnd_Init();
    CallWaiting();
    CContactImageManager::GetInstance();
    CProgrammableKeyManager::GetInstance();
    g_messages.emplace({
        MessageRow{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, ProcessConfigChangeMSG},
        MessageRow{ACCOUNT_STATUS_CHANGED,  ACCOUNT_STATUS_CHANGED,  ProcessAccountMSG},
        MessageRow{PHONE_MSG_CALL_RINGBACK, PHONE_MSG_CALL_FINISHED, ToMember<&CFeatureCode::ProcessSIPMsg>},
        MessageRow{TM_TIMER,                TM_TIMER,                ToMember<&CFeatureCode::OnTimer>},
    });
}

void CommonUnits_Final()
{
    g_messages.reset();
    CFeatureSyncManager::ReleaseInstance();
    CContactImageManager::ReleaseInstance();
    CStatusManager::ReleaseInstance();
    CWatchDog::DestoryWatchDogThread();
}

// Idle

static CStatusManager* Statuses() { return CStatusManager::GetInstance(); }

void CommonUnits_AddStatus(int id, const std::string& text) { Statuses()->AddStatus(id, text); }
void CommonUnits_RemoveStatus(int id) { Statuses()->RemoveStatus(id); }
void CommonUnits_RefreshStatus(int id, const std::string& text) { Statuses()->RefreshStatus(id, text); }
void CommonUnits_RefreshNetStatus() { Statuses()->RefreshNetStatus(); }
bool CommonUnits_GetTopStateList(TopPhoneStateList* list) { return Statuses()->GetTopStateList(list); }
int CommonUnits_GetPopupStatus(int id) { return Statuses()->GetPopupStatus(id); }
void CommonUnits_SetPopupStatus(int id, int state) { Statuses()->SetPopupStatus(id, state); }
void CommonUnits_PopupStatus(int id) { Statuses()->PopupStatus(id); }
void CommonUnits_ClearPopupFlag(int id) { Statuses()->ClearPopupFlag(id); }
void CommonUnits_ClickStatus(int id) { Statuses()->ClickStatus(id); }
void CommonUnits_TurnOffStatusMgr() { Statuses()->TurnOff(); }
void CommonUnits_TurnOnStatusMgr() { Statuses()->TurnOn(); }

bool CommonUnits_GetProgramablekeyInfo(int keyCode, std::string& label, std::string& action, bool& isDefaultLabel)
{
    return CProgrammableKeyManager::GetInstance()->GetSoftkeyInfo(keyCode, label, action, isDefaultLabel);
}

bool CommonUnits_IsEmergencyKey(int keyCode)
{
    const ProgrammableKey* key = CProgrammableKeyManager::GetInstance()->GetProgramableKeyInfo(keyCode);
    CallOut_Param wishes;
    wishes.m_bIntercom = key && key->type == DSSKEY_INTERCOM;
    return key && (key->type == DSSKEY_SPEEDDIAL || wishes.m_bIntercom) &&
           talkLogic_IsEmergencyCall(key->value, wishes);
}

bool CommonUnits_OnProgramablekeyProcess(int keyCode)
{
    return CProgrammableKeyManager::GetInstance()->ProcessProgramableKey(keyCode);
}

// Media

static CRingFileManager* Rings() { return CRingFileManager::GetInstance(); }
static CWallpaperManager* Wallpapers() { return CWallpaperManager::GetInstance(); }
static CContactImageManager* ContactImages() { return CContactImageManager::GetInstance(); }
static CPhotoFileManager* Photos() { return CPhotoFileManager::GetInstance(); }
static CThemeManager* Themes() { return CThemeManager::GetInstance(); }

std::string CommonUnits_Hide2Real(std::string& path, PHFileType type) { return CPathHider::ToReal(path, type); }
std::string CommonUnits_Real2Hide(std::string& path, PHFileType type) { return CPathHider::ToHide(path, type); }

bool CommonUnits_GetRingFileList(RingFileListData* list) { return Rings()->GetRingList(list); }
std::string CommonUnits_GetRingFileByIndex(int index) { return Rings()->GetRingByIndex(index); }
bool CommonUnits_IsRingExist(const std::string& path) { return Rings()->IsRingExist(path); }
bool CommonUnits_IsRingCanRemove(const std::string& path) { return Rings()->IsCanRemove(path); }
int CommonUnits_AddRing(const std::string& path) { return Rings()->AddRingFile(path); }
int CommonUnits_RemoveRing(const std::string& path) { return Rings()->RemoveRingFile(path); }
std::string CommonUnits_GetDefaultRingPath() { return Rings()->GetDefaultRingFile(); }
std::string CommonUnits_GetDefaultRingFolder() { return Rings()->GetDefaultRingFolder(); }
std::string CommonUnits_GetUserUploadRingFolder() { return Rings()->GetUserUploadRingFolder(); }
void CommonUnits_SetDefaultRingPath(int index) { Rings()->SetDefaultRingFile(index < 0 ? 0 : index); }

bool CommonUnits_GetWallpaperList(WallPaperListData* list) { return Wallpapers()->GetWallpaperList(list); }
std::string CommonUnits_GetWallpaperByIndex(int index) { return Wallpapers()->GetWallpaperByIndex(index); }
bool CommonUnits_IsWallpaperCanRemove(const std::string& path) { return Wallpapers()->IsCanRemove(path); }
int CommonUnits_AddWallpaper(const std::string& path) { return Wallpapers()->AddWallpaper(path); }
int CommonUnits_RemoveWallpaper(const std::string& path) { return Wallpapers()->RemoveWallpaper(path); }
std::string CommonUnits_GetDefaultWallpaper() { return Wallpapers()->GetDefaultWallpaper(); }

bool CommonUnits_GetContactImageList(ContactImageListData* list) { return ContactImages()->GetImageList(list); }
std::string CommonUnits_GetImagePathByIndex(int index) { return ContactImages()->GetImagePathByIndex(index); }
bool CommonUnits_IsContactImageExist(const std::string& path) { return ContactImages()->IsImageExist(path); }
bool CommonUnits_IsContactImageCanRemove(const std::string& path) { return ContactImages()->IsCanRemove(path); }
int CommonUnits_AddContactImage(const std::string& path) { return ContactImages()->AddImage(path); }
int CommonUnits_RemoveContactImage(const std::string& path) { return ContactImages()->RemoveImage(path); }
std::string CommonUnits_GetDefaultContactImage() { return ContactImages()->GetDefaultImage(); }

bool CommonUnits_GetPhotoList(PhotoListData* list) { return Photos()->GetPhotoList(list); }
std::string CommonUnits_GetPhotoPathByIndex(int index) { return Photos()->GetPhotoByIndex(index); }
int CommonUnits_AddPhoto(const std::string& path) { return Photos()->AddPhoto(path); }
int CommonUnits_RemovePhoto(const std::string& path) { return Photos()->RemovePhoto(path); }

bool CommonUnits_GetThemeList(ThemeListData* list) { return Themes()->GetThemeList(list); }
std::string CommonUnits_GetThemePathByIndex(int index) { return Themes()->GetThemePathByIndex(index); }
std::string CommonUnits_GetDefThemePath() { return Themes()->GetDefThemePath(); }

static std::map<int, std::string> g_icons;      // by ECommonUnitsDefaultIconType

void CommonUnits_SetDefaultIcon(ECommonUnitsDefaultIconType type, const std::string& path) { g_icons[type] = path; }
std::string CommonUnits_GetDefaultIcon(ECommonUnitsDefaultIconType type) { return g_icons[type]; }

int CommonUnits_GetImageType(const std::string& path)
{
    int type = 0;
    for (const char* folder : {"phone/resource/sysdata/", "phone/resource/vardata/", "data/userdata/"}) {
        ++type;
        if (path.find(folder) != std::string::npos)
            return type;
    }
    return 0;
}

// Contacts

std::string CommonUnits_ToKeyString(const std::string& text) { return CCharMap::GetInstance()->ToMapped(text); }
int CommonUnits_SetErrorId(int error) { return CRError::GetInstance()->SetErrorId(error); }
std::string CommonUnits_GetErrorInfo() { return CRError::GetInstance()->RGetErrorInfo(); }
std::string CommonUnits_RGetStringByErrorId(int error) { return CRError::GetInstance()->RGetStringByErrorId(error); }

// Server

bool CommonUnits_SyncToServer(int syncType, int accountId, const ForwardType* forward)
{
    return CFeatureSyncManager::GetInstance()->PostSyncMessageToServer(syncType, accountId, forward);
}

bool CommonUnits_SyncToServer(int syncType) { return CommonUnits_SyncToServer(syncType, -1, nullptr); }
void CommonUnits_ForbidServerDndFwd() {}

// Guards

bool CommonUnits_IsIncomingEmergency(const std::string& number)
{
    return CEmergencyManager::GetInstance()->IsEmergencyImcomingCall(number);
}

bool CommonUnits_IsPasswordMatched(const std::string& user, const std::string& password)
{
    const filePassword users;
    const std::string name = users.GetNameInFile(Setting_GetUserDisplayName(user), user);
    return users.IsRightUserPassword(name.c_str(), password.c_str());
}

bool CommonUnits_IsPinRight(const std::string& pin)
{
    const std::string stored = configParser_GetConfigString("UnlockPIN");
    return filePassword::IsEncryptedAs(pin.c_str(), stored) ||
           (!stored.empty() && CommonUnits_EncryptedText(pin.c_str(), stored.c_str()) == stored);
}

static char RandomSaltCharacter()
{
    unsigned char byte;
    if (getrandom(&byte, 1, 0) != 1)
        abort();
    return "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789./"[byte % 64];
}

// crypt(3) takes 8 characters and gives 13, of which the first two are the salt.
std::string CommonUnits_EncryptedText(const char* text, const char* salt)
{
    const std::string clear = text ? text : "";
    const size_t blocks = clear.empty() ? 1 : (clear.size() + 7) / 8;
    std::string salts = salt ? salt : "";
    while (salts.size() < blocks * 13)
        if (!salts.empty() && salts.size() % 13 == 0)
            salts += salts.substr(0, 2);
        else
            salts += RandomSaltCharacter();

    std::string encrypted;
    for (size_t i = 0; i < blocks; ++i) {
        const std::string block = filePassword::GetEncryptedText(clear.substr(i * 8, 8).c_str(),
                                                                 salts.substr(i * 13, 2).c_str());
        if (block.empty())
            return {};
        encrypted += block;
    }
    return encrypted;
}

bool accessCtr_Process(msgObject* msg) { return msg && CAccessManager::GetInstance()->ProcessMsg(*msg); }
bool accessCtr_NeedRequest() { return CAccessManager::GetInstance()->IsDelayNotify(); }
void accessCtr_ClearDelayNotifyFlag() { CAccessManager::GetInstance()->ClearDelayNotifyFlag(); }
void accessCtr_SetPermissions(bool allow) { CAccessManager::GetInstance()->SetPermissions(allow); }
