/*
 * Holds what keys have in common: loading their record, making up the data for the screen and
 * switching their lamp. UpdateStatus takes the data from GetDataForUI, which derived keys extend
 * or replace, and sends it to the screen with the caller's status. Lamps go a separate way through
 * SetLight.
 */
#include "DssKey.h"
#include "FindRow.h"
#include "KeySets/DssKeyModule.h"
#include "KeypanelUI.h"
#include "Keys/DssKeyKinds.h"

// A lamp would otherwise stay lit after its key is gone.
CDssKey::~CDssKey() { SetLight(KEY_LIGHT_OFF); }

void CDssKey::InitDssKey(int keyIndex, const CDssKeyModule& module)
{
    DssKeyLogicData record;
    // If the module has no record for this index, the key keeps the data it has.
    if (module.GetDssKeyAttrib(keyIndex, record))
        InitDssKeyImpl(record);
}

DssKeyLogicData CDssKey::GetDataForUI()
{
    DssKeyLogicData shown = m_tRecord;
    shown.iLabelPrefixLen = 0;
    if (!shown.strLabel.empty())
        return shown;
    const DssKeyKind* kind = findDssKeyKind(GetDsskeyType());
    const KeyType* type = FindRow(kKeyTypes, GetDsskeyType());
    std::string caption = kind ? kind->label : "";
    // The caption of the type is the last resort, for a key that has neither a caption of its kind
    // nor a value to show.
    if (caption.empty() && shown.strValue.empty() && type && !(type->traits & LABELS_ITSELF))
        caption = type->caption;
    shown.strLabel = caption.empty() ? shown.strValue : caption;
    // Tells the screen how much of the label is caption: 8 for "Intercom", 0 when the label is the
    // value or the user's own text.
    shown.iLabelPrefixLen = static_cast<int>(caption.size());
    return shown;
}

void CDssKey::LightCtrl(int light, bool) { SetLight(light); }

void CDssKey::SetLight(int light, int level)
{
    static constexpr struct { KEY_LIGHT id; DSS_KEY_COLOR_TYPE color; DSS_KEY_FLUSH_TYPE flash; } kLights[] = {
        {KEY_LIGHT_GREEN,         DSS_KEY_COLOR_GREEN,  DSS_KEY_FLUSH_NONE},
        {KEY_LIGHT_RED,           DSS_KEY_COLOR_RED,    DSS_KEY_FLUSH_NONE},
        {KEY_LIGHT_ORANGE,        DSS_KEY_COLOR_ORANGE, DSS_KEY_FLUSH_NONE},
        {KEY_LIGHT_RED_FLASH1,    DSS_KEY_COLOR_RED,    DSS_KEY_FLUSH_1},
        {KEY_LIGHT_RED_FLASH2,    DSS_KEY_COLOR_RED,    DSS_KEY_FLUSH_2},
        {KEY_LIGHT_RED_FLASH3,    DSS_KEY_COLOR_RED,    DSS_KEY_FLUSH_3},
        {KEY_LIGHT_RED_FLASH4,    DSS_KEY_COLOR_RED,    DSS_KEY_FLUSH_4},
        {KEY_LIGHT_GREEN_FLASH1,  DSS_KEY_COLOR_GREEN,  DSS_KEY_FLUSH_1},
        {KEY_LIGHT_GREEN_FLASH2,  DSS_KEY_COLOR_GREEN,  DSS_KEY_FLUSH_2},
        {KEY_LIGHT_GREEN_FLASH3,  DSS_KEY_COLOR_GREEN,  DSS_KEY_FLUSH_3},
        {KEY_LIGHT_GREEN_FLASH4,  DSS_KEY_COLOR_GREEN,  DSS_KEY_FLUSH_4},
        {KEY_LIGHT_ORANGE_FLASH1, DSS_KEY_COLOR_ORANGE, DSS_KEY_FLUSH_1},
        {KEY_LIGHT_ORANGE_FLASH2, DSS_KEY_COLOR_ORANGE, DSS_KEY_FLUSH_2},
        {KEY_LIGHT_ORANGE_FLASH3, DSS_KEY_COLOR_ORANGE, DSS_KEY_FLUSH_3},
        {KEY_LIGHT_ORANGE_FLASH4, DSS_KEY_COLOR_ORANGE, DSS_KEY_FLUSH_4},
    };
    // Any light without a row in the table, such as KEY_LIGHT_OFF, switches the lamp off.
    if (const auto* lit = FindRow(kLights, light))
        dsskeyUI_TurnOnLight(GetDsskeyID(), lit->color, lit->flash, level, GetEXPModuleIndex());
    else
        dsskeyUI_TurnOffLight(GetDsskeyID(), GetEXPModuleIndex());
}

void CDssKey::UpdateStatus(int status)
{
    DssKeyLogicData shown = GetDataForUI();
    // The caller's status wins over the one that GetDataForUI worked out.
    shown.iStatus = status;
    dsskeyUI_RefreshDsskey(shown);
}
