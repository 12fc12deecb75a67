#include "absent.h"

#include "KeypanelUI.h"

void dsskeyUI_RegisterDlgClass()
{
    Absent(__func__);
}

void dsskeyUI_Open()
{
    Absent(__func__);
}

void dsskeyUI_TurnOnLight(int keyIndex, DSS_KEY_COLOR_TYPE color, DSS_KEY_FLUSH_TYPE flash, int level, int expIndex)
{
    Absent(__func__);
}

void dsskeyUI_TurnOffLight(int keyIndex, int expIndex)
{
    Absent(__func__);
}

void dsskeyUI_TurnOnPageBtnLight(DSSKEYINFO key, DSS_KEY_COLOR_TYPE color, DSS_KEY_FLUSH_TYPE flash, int level)
{
    Absent(__func__);
}

void dsskeyUI_TurnOffPageBtnLight(DSSKEYINFO key)
{
    Absent(__func__);
}

void dsskeyUI_StopEXPPageFlash(int expIndex, int page)
{
    Absent(__func__);
}

void dsskey_SwitchPageTip(bool on)
{
    Absent(__func__);
}

void dsskeyUI_RefreshDsskey(DssKeyLogicData& record)
{
    Absent(__func__);
}

void dsskeyUI_RefreshEXP()
{
    Absent(__func__);
}

void dsskeyUI_EnterDssKeyConfigPage(DSSKEY_MODULE_TYPE type, int keyIndex, int expIndex)
{
    Absent(__func__);
}
