/*
 * Edits the VLAN switch, number and priority of the WAN port. The fields themselves hold the
 * user's input, and the stored record is read afresh each time it is needed for loading, comparing
 * or saving. Switching the VLAN off hides both number fields and resets them, which the checks and
 * the comparison take into account. A save also has to pass the rules about conflicts with other
 * settings.
 */
#include "Language.h"
#include "MsgBox.h"
#include "NetworkPages.h"
#include "SettingRules.h"
#include "configParser.h"

constexpr char kDigits[] = "123";

static NS_SETTING::CNetworkController* Settings() { return NS_SETTING::CNetworkController::GetInstance(); }

CDlgZeroNetwork_VLAN::CDlgZeroNetwork_VLAN(QWidget* parent) : CNetworkPage(parent) { InitData(); }

void CDlgZeroNetwork_VLAN::InitData()
{
    m_cmbEnable = NewChoice();
    m_editVID = NewEdit(kDigits, EDIT_TYPE_NUMBER);
    m_editPriority = NewEdit(kDigits, EDIT_TYPE_NUMBER);
    // Tighter than the limit set by NewEdit: four digits are enough for 4094 and one for 7.
    m_editVID->setMaxLength(4);
    m_editPriority->setMaxLength(1);
    AddChoices(m_cmbEnable, {{"Disabled", false}, {"Enabled", true}});
    connect(m_cmbEnable, &QComboBox::currentIndexChanged, this,
            [this](int index) { OnCmbBoxEnableVLANChanged(index); });
}

void CDlgZeroNetwork_VLAN::OnCmbBoxEnableVLANChanged(int)
{
    // Number and priority go back to 1 and 0 when the VLAN is off, because IsInputDataValid checks
    // both fields even while they are hidden. A bad entry left there would block saving with no
    // visible field to correct.
    hideWidget();
    m_vecWidgetPair = {Row("WAN Port VLAN", m_cmbEnable)};
    if (GetValue(m_cmbEnable)) {
        m_vecWidgetPair << Row("VID Number", m_editVID) << Row("Priority", m_editPriority);
    } else {
        m_editVID->setText("1");
        m_editPriority->setText("0");
    }
    emit ReLayout(this, 0);
}

void CDlgZeroNetwork_VLAN::GetCurrentPageData(NetworkVlanData& data) const
{
    data.wanOn = GetValue(m_cmbEnable);
    data.wanVid = m_editVID->text().toInt();
    data.wanPriority = m_editPriority->text().toInt();
}

// The numbers are set before the switch, and the handler runs last. If the VLAN is off it replaces
// them with 1 and 0, so a stored number of 12 is not shown in that case. The direct call covers a
// switch whose index didn't change and which therefore sent no signal.
void CDlgZeroNetwork_VLAN::SetCurrentPageData(const NetworkVlanData& data)
{
    m_editVID->setText(QString::number(data.wanVid));
    m_editPriority->setText(QString::number(data.wanPriority));
    SetValue(m_cmbEnable, data.wanOn);
    OnCmbBoxEnableVLANChanged(m_cmbEnable->currentIndex());
}

// Two records with the VLAN off are equal whatever their numbers, since the page resets the
// numbers in that state and would otherwise look edited.
bool CDlgZeroNetwork_VLAN::ComparePageData(const NetworkVlanData& a, const NetworkVlanData& b)
{
    if (!a.wanOn && !b.wanOn)
        return true;
    return a.wanOn == b.wanOn && a.wanVid == b.wanVid && a.wanPriority == b.wanPriority;
}

bool CDlgZeroNetwork_VLAN::LoadPageData()
{
    NetworkVlanData data;
    if (!Settings()->GetVlanData(&data))
        return false;
    SetCurrentPageData(data);
    return true;
}

bool CDlgZeroNetwork_VLAN::IsStatusChanged()
{
    NetworkVlanData stored, shown;
    GetCurrentPageData(shown);
    // If the stored record can't be read, the page counts as unchanged.
    return Settings()->GetVlanData(&stored) && !ComparePageData(stored, shown);
}

bool CDlgZeroNetwork_VLAN::IsInputDataValid(InputDataErrorInfo& info)
{
    const auto isNumber = [](const QLineEdit* edit) {
        return CCheckFormat::IsFormatValid(edit->text(), EDIT_TYPE_NUMBER);
    };
    // Both formats are checked before the ranges, so configParser_Allows gets a number to judge.
    // An entry of 4095 passes the first check and fails the third.
    return Check(isNumber(m_editVID), "VID nubmer is invalid!", m_editVID, info) &&
           Check(isNumber(m_editPriority), "Priority is invalid!", m_editPriority, info) &&
           Check(configParser_Allows("VlanWanVid", GetText(m_editVID)), "VID number should be 1-4094!", m_editVID,
                 info) &&
           Check(configParser_Allows("VlanWanPriority", GetText(m_editPriority)), "Priority should be 0-7!",
                 m_editPriority, info);
}

bool CDlgZeroNetwork_VLAN::SavePageData()
{
    if (!IsStatusChanged())
        return true;
    NetworkVlanData data;
    // The stored record is read first because GetCurrentPageData fills just the three WAN fields;
    // anything else in the record is written back as it was.
    if (!Settings()->GetVlanData(&data))
        return false;
    GetCurrentPageData(data);
    // The rules see the new switch state, "1" for on. If they object, the reason is shown and
    // nothing is stored.
    const std::string reason = CheckConflicts({{"VlanWanSwitch", std::to_string(data.wanOn)}});
    if (!reason.empty()) {
        MsgBox_PopupMessageBox(GetLanguageHelper()->TranslateText("Note"),
                               GetLanguageHelper()->TranslateText(reason.c_str()), POPUPBOX_NOTE, 3000, "", "");
        return false;
    }
    Settings()->SetVlanData(data);
    return true;
}
