/*
 * Edits the 802.1x mode and the identity and password that go with it. Mode 0 means disabled, and
 * this is tested throughout: it hides both fields, skips their checks and makes their content
 * irrelevant to the comparison. Loading fills the fields and then runs the mode handler, which
 * builds the rows; saving compares with the stored record first and writes only a difference.
 */
#include "NetworkPages.h"
#include "UIKernel.h"

static NS_SETTING::CNetworkController* Settings() { return NS_SETTING::CNetworkController::GetInstance(); }

CDlgZeroNetworkX_Mode::CDlgZeroNetworkX_Mode(QWidget* parent) : CNetworkPage(parent) { InitData(); }

void CDlgZeroNetworkX_Mode::InitData()
{
    m_cmbMode = NewChoice();
    m_editIdentity = NewEdit("2aB,123_Dial,abc,ABC", EDIT_TYPE_LONG_NAME);
    m_editPassword = NewEdit("abc,ABC,Hebrew,2aB,123", EDIT_TYPE_PASSWORD, true);
    // The numbers are the stored values. Filling comes before the connection below, so the handler
    // doesn't run for a half-filled box.
    AddChoices(m_cmbMode, {{"Disabled", 0},
                           {"EAP-MD5", 1},
                           {"EAP-TLS", 2},
                           {"PEAP-MSCHAPV2", 3},
                           {"EAP-TTLS/EAP-MSCHAPv2", 4}});
    connect(m_cmbMode, &QComboBox::currentIndexChanged, this,
            [this](int index) { OnCmbBoxX_ModeCurrentIndexChanged(index); });
}

// The fields keep their text while hidden, so a user who tries "Disabled" and goes back finds the
// entries again.
void CDlgZeroNetworkX_Mode::OnCmbBoxX_ModeCurrentIndexChanged(int)
{
    hideWidget();
    m_vecWidgetPair = {Row("802.1x Mode", m_cmbMode)};
    if (GetValue(m_cmbMode))
        m_vecWidgetPair << Row("Identity", m_editIdentity) << Row("Password", m_editPassword);
    emit ReLayout(this, 0);
}

void CDlgZeroNetworkX_Mode::GetCurrentPageData(Network802Dot1xData& data) const
{
    data = {GetText(m_editIdentity), GetText(m_editPassword), GetValue(m_cmbMode)};
}

void CDlgZeroNetworkX_Mode::SetCurrentPageData(const Network802Dot1xData& data)
{
    m_editIdentity->setText(toQString(data.identity));
    m_editPassword->setText(toQString(data.password));
    SetValue(m_cmbMode, data.mode);
    // Needed when the stored mode is already selected: the box then sends no signal and the rows
    // would not be built.
    OnCmbBoxX_ModeCurrentIndexChanged(m_cmbMode->currentIndex());
}

// With both modes 0, a different identity or password is no reason to save.
bool CDlgZeroNetworkX_Mode::ComparePageData(const Network802Dot1xData& a, const Network802Dot1xData& b)
{
    if (!a.mode && !b.mode)
        return true;
    return a.mode == b.mode && a.identity == b.identity && a.password == b.password;
}

bool CDlgZeroNetworkX_Mode::LoadPageData()
{
    Network802Dot1xData data;
    if (!Settings()->Get802Dot1xData(&data))
        return false;
    SetCurrentPageData(data);
    return true;
}

bool CDlgZeroNetworkX_Mode::IsStatusChanged()
{
    Network802Dot1xData stored, shown;
    GetCurrentPageData(shown);
    // Reads the stored record each time, so after a successful save the page compares as
    // unchanged. If the read fails it reports no change.
    return Settings()->Get802Dot1xData(&stored) && !ComparePageData(stored, shown);
}

bool CDlgZeroNetworkX_Mode::IsInputDataValid(InputDataErrorInfo& info)
{
    const auto isEmptyOrValid = [](const QLineEdit* edit) {
        return edit->text().isEmpty() || CCheckFormat::IsFormatValid(edit->text(), EDIT_TYPE_PASSWORD);
    };
    // Either field may be empty, but what is entered has to fit the password format, the identity
    // included.
    return !GetValue(m_cmbMode) ||
           (Check(isEmptyOrValid(m_editIdentity), "Identity is invalid!", m_editIdentity, info) &&
            Check(isEmptyOrValid(m_editPassword), "Password is invalid!", m_editPassword, info));
}

// The whole record is written, so disabling 802.1x stores mode 0 along with the identity and
// password still held by the hidden fields.
bool CDlgZeroNetworkX_Mode::SavePageData()
{
    Network802Dot1xData data;
    GetCurrentPageData(data);
    if (IsStatusChanged())
        Settings()->Set802Dot1xData(data);
    return true;
}
