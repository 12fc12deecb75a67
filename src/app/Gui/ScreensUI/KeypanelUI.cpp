#include "KeypanelUI.h"
#include "BaseUI.h"
#include "KeyPanel.h"
#include "etlMsgHandler.h"
#include "messages.h"

static CKeyPanel* Panel() { return CKeyPanel::GetInstance(); }

static int OnSettings(msgObject& msg)
{
    if (msg.wParam == ST_DSSKEY_LENGTH)
        Panel()->ShowLineKeys();
    return 0;
}

void dsskeyUI_RegisterDlgClass()
{
    static const CMessageHandlers messages{{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnSettings}};
}
void dsskeyUI_Open() { Panel()->Open(); }

void dsskeyUI_TurnOnLight(int keyIndex, DSS_KEY_COLOR_TYPE color, DSS_KEY_FLUSH_TYPE flash, int, int expIndex)
{
    Panel()->SetLamp(expIndex, keyIndex, 1 + color + 3 * flash);
}
void dsskeyUI_TurnOffLight(int keyIndex, int expIndex) { Panel()->SetLamp(expIndex, keyIndex, 0); }

void dsskeyUI_TurnOnPageBtnLight(DSSKEYINFO, DSS_KEY_COLOR_TYPE, DSS_KEY_FLUSH_TYPE, int) {}
void dsskeyUI_TurnOffPageBtnLight(DSSKEYINFO) {}
void dsskeyUI_StopEXPPageFlash(int, int) {}
void dsskey_SwitchPageTip(bool on) { Panel()->SetTips(on); }

void dsskeyUI_RefreshDsskey(DssKeyLogicData& record) { Panel()->SetKey(record); }
void dsskeyUI_RefreshEXP() { Panel()->ReadModules(); }

void dsskeyUI_EnterDssKeyConfigPage(DSSKEY_MODULE_TYPE type, int keyIndex, int expIndex)
{
    const int key = DSSKEYINFO(type, keyIndex, expIndex);
    BaseUI_CreateSubPage({"key_config", keyIndex, &key});
}
