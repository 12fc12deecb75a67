#include "DssKey.h"
#include "KeySets/DssKeyModule.h"
#include "KeypanelUI.h"
#include "Keys/DssKeyKinds.h"
#include "Manager/TalklogicManager.h"
#include "Sessions/SessionManager.h"
#include "UIManager.h"

CDssKey::~CDssKey() { SetLight(KEY_LIGHT_OFF); }

void CDssKey::InitDssKey(int keyIndex, const CDssKeyModule& module)
{
    DssKeyLogicData record;
    if (module.GetDssKeyAttrib(keyIndex, record))
        InitDssKeyImpl(record);
}

DssKeyLogicData CDssKey::GetDataForUI()
{
    DssKeyLogicData shown = m_tRecord;
    shown.iLabelPrefixLen = 0;
    const DssKeyKind* kind = findDssKeyKind(GetDsskeyType());
    if (shown.strLabel.empty() && kind)
        shown.strLabel = kind->label;
    if (shown.strLabel.empty())
        shown.strLabel = shown.strValue;
    return shown;
}

void CDssKey::LightCtrl(int light, bool) { SetLight(light); }

void CDssKey::SetLight(int light, int level)
{
    static constexpr DSS_KEY_COLOR_TYPE kSteady[] = {DSS_KEY_COLOR_GREEN, DSS_KEY_COLOR_RED, DSS_KEY_COLOR_ORANGE};
    static constexpr DSS_KEY_COLOR_TYPE kFlashing[] = {DSS_KEY_COLOR_RED, DSS_KEY_COLOR_GREEN, DSS_KEY_COLOR_ORANGE};
    if (light <= KEY_LIGHT_OFF || light > KEY_LIGHT_ORANGE_FLASH1)
        dsskeyUI_TurnOffLight(GetDsskeyID(), GetEXPModuleIndex());
    else if (light < KEY_LIGHT_RED_FLASH4)
        dsskeyUI_TurnOnLight(GetDsskeyID(), kSteady[light - KEY_LIGHT_GREEN], DSS_KEY_FLUSH_NONE, level,
                             GetEXPModuleIndex());
    else                                        // four of each colour, the fastest first
        dsskeyUI_TurnOnLight(GetDsskeyID(), kFlashing[(light - KEY_LIGHT_RED_FLASH4) / 4],
                             static_cast<DSS_KEY_FLUSH_TYPE>(4 - light % 4), level, GetEXPModuleIndex());
}

void CDssKey::UpdateStatus(int status)
{
    DssKeyLogicData shown = GetDataForUI();
    shown.iStatus = status;
    dsskeyUI_RefreshDsskey(shown);
}

void CDssKey::ReturnToCalls()
{
    UIManager_ReturnToIdle(false);
    CTalklogicManager::GetInstance()->UpdateWnd(UPDATE_ALL);
}

bool CDssKey::ActOnCall(TALK_ACTION_TYPE action)
{
    CBaseSession* focused = CSessionManager::GetInstance()->GetFocusedSession();
    if (!focused || !CTalklogicManager::GetInstance()->ProcessDsskeyAction(focused, action, 0, 0, nullptr))
        return false;
    UIManager_ReturnToIdle(false);
    return true;
}

bool CDssKey::OfferToCall()
{
    CBaseSession* focused = CSessionManager::GetInstance()->GetFocusedSession();
    bool update = true;
    if (!focused || !focused->ProcessNoBindDsskey(this, update))
        return false;
    if (update)
        ReturnToCalls();
    return true;
}
