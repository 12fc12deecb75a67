/*
 * Implements the keys that watch another party: single BLF keys, members of a BLF list and
 * intercom keys. A reported status enters through UpdateRemoteStatus, is stored in m_cRemoteStatus
 * and reaches lamp and screen through ForceUpdate. The same status decides what a press does,
 * since the number, the pickup code and the call type are worked out anew from it each time they
 * are asked for.
 */
#include "DssKeyBLF.h"
#include "AccountManager.h"
#include "BLFList/BLFListParse.h"
#include "BLFList/PickupMenu.h"
#include "FindRow.h"
#include "KeyGuard.h"
#include "Keys/DssKeyKinds.h"
#include "configParser.h"
#include "lines.h"
#include "trace.h"

constexpr int kMode2 = 0x40;                    // mode in the remote status: calls are shown in green, not in red

DssKeyKinds blfKeyKinds()
{
    return {
        {DSSKEY_BLF,      "",         newDssKey<CDssKeyBLF>},
        {DSSKEY_BLFLIST,  "BLF List", newDssKey<CDssKeyBLFList>},
        {DSSKEY_INTERCOM, "Intercom", newDssKey<CDssKeyIntercom>},
    };
}

bool isDialogPickupOn(int accountId)
{
    // Account -1 stands for the default account.
    const int line = accountId == -1 ? acc_GetDefaultAccountID() : accountId;
    return configParser_GetConfigInt(configParser_GetAccountConfigName("AccountDialogPickup", line)) == 1;
}

// The base class

void CDssKeyBLFBase::LeavePickupMenu() const { CPickupMenu::GetInstance()->ForgetKey(GetKeyInfo().GetAbsoluteIndex()); }

int CDssKeyBLFBase::MapStatusToUI(int status)
{
    switch (status) {
        case CN_BLF_STATUS_IDLE:    return 0;
        case CN_BLF_STATUS_RINGING: return 1;
        case CN_BLF_STATUS_TALKING:
        case CN_BLF_STATUS_CALLOUT: return 2;
        case CN_BLF_STATUS_CODE_19: return 4;
        case CN_BLF_STATUS_PARKED:  return 5;
        // Reached by the unknown status and by any other without a case.
        default:                    return 3;
    }
}

DssKeyLogicData CDssKeyBLFBase::GetDataForUI()
{
    DssKeyLogicData shown = CDssKey::GetDataForUI();
    shown.iStatus = MapStatusToUI(GetRemoteStatusNoMode());
    // A bound call comes first, since a press then returns to it whatever the watched party does.
    shown.strPress = IsBound() ? "return to the call" : (PicksUp() ? "pick up " : "call ") + GetCallOutNumber();
    return shown;
}

void CDssKeyBLFBase::SetTalkStatus(Dsskey_Status status)
{
    CDssKeyBindSession::SetTalkStatus(status);
    // The text for a press depends on the key's call, so the screen is refreshed although the
    // remote status is the same.
    UpdateStatus(GetDataForUI().iStatus);
}

void CDssKeyBLFBase::ProcessUnbindDsskey()
{
    CDssKeyBindSession::ProcessUnbindDsskey();
    UpdateStatus(GetDataForUI().iStatus);
}

void CDssKeyBLFBase::UpdateRemoteStatus(uint8_t status)
{
    // A list key may have been given another member with the same status, so it is redrawn even
    // then. Keys without a value watch nobody and ignore reports.
    const bool mayBeAnotherMember = GetDsskeyType() == DSSKEY_BLFLIST;
    if ((status == m_cRemoteStatus && !mayBeAnotherMember) || GetValue().empty())
        return;
    app_log(MODULE_KEYS, 6, "key %d: party %d -> %d\n", GetKeyInfo().GetAbsoluteIndex(), m_cRemoteStatus, status);
    m_cRemoteStatus = status;
    ForceUpdate();
}

void CDssKeyBLFBase::ForceUpdate()
{
    static constexpr struct {
        BLF_STATUS_CODE id;
        KEY_LIGHT light, inMode2;
    } kLooks[] = {
        {CN_BLF_STATUS_IDLE,    KEY_LIGHT_GREEN,      KEY_LIGHT_OFF},
        {CN_BLF_STATUS_RINGING, KEY_LIGHT_RED_FLASH4, KEY_LIGHT_GREEN_FLASH2},
        {CN_BLF_STATUS_TALKING, KEY_LIGHT_RED,        KEY_LIGHT_GREEN},
        {CN_BLF_STATUS_CALLOUT, KEY_LIGHT_RED,        KEY_LIGHT_GREEN},
        {CN_BLF_STATUS_UNKOWN,  KEY_LIGHT_OFF,        KEY_LIGHT_OFF},
        {CN_BLF_STATUS_CODE_19, KEY_LIGHT_RED_FLASH1, KEY_LIGHT_RED_FLASH1},
        {CN_BLF_STATUS_PARKED,  KEY_LIGHT_RED_FLASH1, KEY_LIGHT_RED_FLASH1},
    };
    const int shown = GetDataForUI().iStatus;   // first, since it may reset the remote status of an intercom key
    // A status without a row changes neither lamp nor screen.
    const auto* look = FindRow(kLooks, GetRemoteStatusNoMode());
    if (!look)
        return;
    const int mode = GetModeOfRemoteStatus();
    const bool isDark = look->id == CN_BLF_STATUS_IDLE && (mode != 0 || configParser_GetConfigInt("BLfNotifyType") ||
                                                           configParser_GetConfigInt("BLFLedOffInIdle"));
    // A ringing party gives KEY_LIGHT_GREEN_FLASH2 in mode 0x40 and KEY_LIGHT_RED_FLASH4
    // otherwise. An idle one is green only in mode 0 with both settings off. If the remote status
    // does not control the lamp, only the screen is updated.
    if (IsStatusCtrlByRemote())
        SetLight(isDark ? KEY_LIGHT_OFF : mode == kMode2 ? look->inMode2 : look->light);
    UpdateStatus(shown);
}

bool CDssKeyBLFBase::OnKeyPress() { return !GetValue().empty() && CallOutByDsskey(); }

// BLF

std::string CDssKeyBLF::GetPickupCode() const
{
    if (GetRemoteStatus() != CN_BLF_STATUS_RINGING)
        return "";
    // On a BLF key the extension field holds a pickup code of its own, which goes before the
    // account's.
    return GetExtension().empty() ? acc_GetPickupCodeByType(GetLineID(), DIRECTED_PICKUP) : GetExtension();
}

std::string CDssKeyBLF::GetCallOutNumber() const
{
    // Relies on GetCallOutParam for the choice between pickup and plain call, so number and call
    // type agree.
    if (GetCallOutParam().m_eCallOutType != CALLOUT_PICKUP)
        return GetValue();
    const std::string code = GetPickupCode();
    return configParser_GetConfigInt("IsBLFPickupOnlySendCode") ? code : acc_PutCode(code, GetValue());
}

CallOut_Param CDssKeyBLF::GetCallOutParam() const
{
    CallOut_Param param = m_tCallOutParam;
    const bool rings = GetRemoteStatus() == CN_BLF_STATUS_RINGING;
    if (rings && GetPickupStatus() && isDialogPickupOn(GetLineID()))
        param.m_iBLFIndex = GetKeyInfo().GetAbsoluteIndex();
    // Pickup by dialog and pickup by code exclude each other. Once m_iBLFIndex is set, the call
    // type is normal and the plain number is dialled; PicksUp therefore checks the index as well
    // as the type.
    const bool sendsCode = param.m_iBLFIndex == -1 && !GetPickupCode().empty();
    param.m_eCallOutType = sendsCode ? CALLOUT_PICKUP : CALLOUT_NORMAL;
    return param;
}

// A member of a BLF list

std::string CDssKeyBLFList::GetPickupCode() const
{
    if (GetRemoteStatus() != CN_BLF_STATUS_RINGING)
        return "";
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(GetLineID());
    const std::string own = account ? account->GetBLFListCode() : "";
    // The account's code for BLF lists goes before its code for directed pickup.
    return own.empty() ? acc_GetPickupCodeByType(GetLineID(), DIRECTED_PICKUP) : own;
}

std::string CDssKeyBLFList::GetCallOutNumber() const
{
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(GetLineID());
    const bool talks = GetRemoteStatus() == CN_BLF_STATUS_TALKING;
    // The prefix depends on the member: the barge-in code while talking, the pickup code while
    // ringing, otherwise none. With a pickup code "*97" and the number 201, a press dials "*97201"
    // while it rings and "201" when idle.
    return (talks && account ? account->GetBLFListBargeInCode() : GetPickupCode()) +
           (GetExtension().empty() ? GetValue() : GetExtension());
}

CallOut_Param CDssKeyBLFList::GetCallOutParam() const
{
    CallOut_Param param = m_tCallOutParam;
    // Barging in counts as a normal call, since there is no pickup code while the member talks.
    param.m_eCallOutType = GetPickupCode().empty() ? CALLOUT_NORMAL : CALLOUT_PICKUP;
    return param;
}

void CDssKeyBLFList::SetValue(const std::string& number)
{
    // Listed calls belong to the former member, so they leave the menu before the number changes.
    if (number != GetValue())
        LeavePickupMenu();
    m_tRecord.strValue = number;
}

void CDssKeyBLFList::SetMember(const BLF_DATE* member)
{
    if (!member) {
        if (!GetValue().empty())
            ResetDsskeyInfo();
        return;
    }
    // Compared before the setters below overwrite the old data. The status comes last, because
    // UpdateRemoteStatus needs the new value and redraws the key with the new label.
    const bool isShown = GetValue() == member->strUser && GetLabel() == member->strName &&
                         GetExtension() == member->strExtension && GetRemoteStatus() == member->cStatus;
    SetLabel(member->strName);
    SetValue(member->strUser);
    SetExt(member->strExtension);
    SetRemoteName(member->strRemoteName);
    if (!isShown)
        UpdateRemoteStatus(member->cStatus);
}

void CDssKeyBLFList::ResetDsskeyInfo()
{
    SetLabel("");
    UpdateRemoteStatus(CN_BLF_STATUS_UNKOWN);   // before SetValue(""), since it ignores keys without a value
    SetValue("");
    SetExt("");
    SetRemoteName("");
}

// Intercom

std::string CDssKeyIntercom::GetCallOutNumber() const
{
    // For an intercom key the extension is the code put before the number. It is used only if the
    // setting is exactly 1 and the number may be a colleague's.
    const bool hasCode = !GetValue().empty() && configParser_GetConfigInt("IntercomLedEnable") == 1 &&
                         keyGuard_MayBeColleague(GetValue());
    return hasCode ? acc_PutCode(GetExtension(), GetValue()) : GetValue();
}

DssKeyLogicData CDssKeyIntercom::GetDataForUI()
{
    // Without a subscription the key counts as idle. This writes the stored status, so callers
    // that also read the status have to call this method first.
    if (!configParser_GetConfigInt("SubscribeIntercom"))
        m_cRemoteStatus = CN_BLF_STATUS_IDLE;
    return CDssKeyBLFBase::GetDataForUI();
}

bool CDssKeyIntercom::IsStatusCtrlByRemote() const { return configParser_GetConfigInt("IntercomLedEnable") != 0; }
