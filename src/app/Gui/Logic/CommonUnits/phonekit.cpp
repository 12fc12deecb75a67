#include "absent.h"

#include "phonekit.h"

void CommonUnits_Init()
{
    Absent(__func__);
}

void CommonUnits_Final()
{
    Absent(__func__);
}

void CommonUnits_AddStatus(int id, const std::string& text)
{
    Absent(__func__);
}

void CommonUnits_RemoveStatus(int id)
{
    Absent(__func__);
}

void CommonUnits_RefreshStatus(int id, const std::string& text)
{
    Absent(__func__);
}

void CommonUnits_RefreshNetStatus()
{
    Absent(__func__);
}

bool CommonUnits_GetTopStateList(TopPhoneStateList* list)
{
    Absent(__func__);
    return {};
}

int CommonUnits_GetPopupStatus(int id)
{
    Absent(__func__);
    return {};
}

void CommonUnits_SetPopupStatus(int id, int state)
{
    Absent(__func__);
}

void CommonUnits_PopupStatus(int id)
{
    Absent(__func__);
}

void CommonUnits_ClearPopupFlag(int id)
{
    Absent(__func__);
}

void CommonUnits_ClickStatus(int id)
{
    Absent(__func__);
}

void CommonUnits_TurnOffStatusMgr()
{
    Absent(__func__);
}

void CommonUnits_TurnOnStatusMgr()
{
    Absent(__func__);
}

bool CommonUnits_GetProgramablekeyInfo(int keyCode, std::string& label, std::string& action, bool& isDefaultLabel)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_OnProgramablekeyProcess(int keyCode)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_Hide2Real(std::string& path, PHFileType type)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_Real2Hide(std::string& path, PHFileType type)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_GetRingFileList(RingFileListData* list)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetRingFileByIndex(int index)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_IsRingExist(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_IsRingCanRemove(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_AddRing(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_RemoveRing(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetDefaultRingPath()
{
    Absent(__func__);
    return {};
}

void CommonUnits_SetDefaultRingPath(int index)
{
    Absent(__func__);
}

std::string CommonUnits_GetDefaultRingFolder()
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetUserUploadRingFolder()
{
    Absent(__func__);
    return {};
}

bool CommonUnits_GetWallpaperList(WallPaperListData* list)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetWallpaperByIndex(int index)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_IsWallpaperCanRemove(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_AddWallpaper(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_RemoveWallpaper(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetDefaultWallpaper()
{
    Absent(__func__);
    return {};
}

bool CommonUnits_GetContactImageList(ContactImageListData* list)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetImagePathByIndex(int index)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_IsContactImageExist(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_IsContactImageCanRemove(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_AddContactImage(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_RemoveContactImage(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetDefaultContactImage()
{
    Absent(__func__);
    return {};
}

bool CommonUnits_GetPhotoList(PhotoListData* list)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetPhotoPathByIndex(int index)
{
    Absent(__func__);
    return {};
}

int CommonUnits_AddPhoto(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CommonUnits_RemovePhoto(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_GetThemeList(ThemeListData* list)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetThemePathByIndex(int index)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetDefThemePath()
{
    Absent(__func__);
    return {};
}

void CommonUnits_SetDefaultIcon(ECommonUnitsDefaultIconType type, const std::string& path)
{
    Absent(__func__);
}

std::string CommonUnits_GetDefaultIcon(ECommonUnitsDefaultIconType type)
{
    Absent(__func__);
    return {};
}

int CommonUnits_GetImageType(const std::string& path)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_ToKeyString(const std::string& text)
{
    Absent(__func__);
    return {};
}

int CommonUnits_SetErrorId(int error)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_GetErrorInfo()
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_RGetStringByErrorId(int error)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_SyncToServer(int syncType, int accountId, const ForwardType* forward)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_SyncToServer(int syncType)
{
    Absent(__func__);
    return {};
}

void CommonUnits_ForbidServerDndFwd()
{
    Absent(__func__);
}

bool CommonUnits_IsIncomingEmergency(const std::string& number)
{
    Absent(__func__);
    return {};
}

bool CommonUnits_IsPasswordMatched(const std::string& user, const std::string& password)
{
    Absent(__func__);
    return {};
}

std::string CommonUnits_EncryptedText(const char* text, const char* salt)
{
    Absent(__func__);
    return {};
}

bool accessCtr_Process(ETL_MsgQueueHelper::msgObject* msg)
{
    Absent(__func__);
    return {};
}

bool accessCtr_NeedRequest()
{
    Absent(__func__);
    return {};
}

void accessCtr_ClearDelayNotifyFlag()
{
    Absent(__func__);
}

void accessCtr_SetPermissions(bool allow)
{
    Absent(__func__);
}
