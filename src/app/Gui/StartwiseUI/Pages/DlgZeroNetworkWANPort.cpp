/*
 * Lets the user choose how the WAN port gets its address and edit the PPPoE account or static
 * addresses that go with it, for IPv4 or IPv6. The constructor creates the widgets, SetMode then
 * fixes the IP version and fills the type box, and LoadPageData reads the stored settings into the
 * m_loaded members and from there into the fields. Those members remain the baseline:
 * IsStatusChanged compares the fields with them, and SavePageData moves them forward as it writes.
 * The chosen type decides which rows are shown, checked, compared and saved.
 */
#include "DlgZeroNetworkWANPort.h"
#include <tuple>
#include "DeviceLib.h"
#include "SettingRules.h"
#include "UIKernel.h"

constexpr char kTextMethods[] = "123_Dial,abc,ABC,2aB";
constexpr char kAddressMethods[] = "123,abc,ABC,Hebrew,2aB";

static NS_SETTING::CNetworkController* Settings() { return NS_SETTING::CNetworkController::GetInstance(); }

CDlgZeroNetworkWANPort::CDlgZeroNetworkWANPort(QWidget* parent) : CNetworkPage(parent) { InitData(); }

void CDlgZeroNetworkWANPort::InitData()
{
    m_cmbType = NewChoice();
    m_editIP = NewEdit(kAddressMethods, EDIT_TYPE_IPV4);
    m_editMask = NewEdit(kAddressMethods, EDIT_TYPE_IPV4_MASK);
    m_editGateway = NewEdit(kAddressMethods, EDIT_TYPE_IPV4);
    m_editPriDNS = NewEdit(kAddressMethods, EDIT_TYPE_IPV4);
    m_editSecDNS = NewEdit(kAddressMethods, EDIT_TYPE_IPV4);
    m_editPppoeUser = NewEdit(kTextMethods, EDIT_TYPE_LONG_NAME);
    m_editPppoePassword = NewEdit(kTextMethods, EDIT_TYPE_PASSWORD, true);
}

// Zero stands for IPv4 and any other value for IPv6. Call it once, after construction and before
// LoadPageData: until then the type box has no choices to select, and a second call would append
// them again and connect the box twice.
void CDlgZeroNetworkWANPort::SetMode(int mode)
{
    m_mode = mode;
    if (m_mode) {
        // InitData sized the fields for IPv4. In IPv6 mode the mask field holds a prefix length
        // and the address fields need room for longer text, so the limits are set anew.
        CCheckFormat::SetMaxLength(m_editMask, EDIT_TYPE_IPV6_PREFIX);
        for (QLineEdit* edit : {m_editIP, m_editGateway, m_editPriDNS, m_editSecDNS})
            CCheckFormat::SetMaxLength(edit, EDIT_TYPE_IPV6);
    }
    AddPageContent();
    // Connected after the choices are in place, because filling the box changes its current index
    // and would otherwise lay out the page before anything is loaded.
    connect(m_cmbType, &QComboBox::currentIndexChanged, this, [this](int index) { OnCmbBoxTypeChanged(index); });
}

void CDlgZeroNetworkWANPort::AddPageContent()
{
    // IPv6 has no PPPoE entry, so "Static IP" is 1 here but 2 for IPv4. These numbers are what is
    // stored, and IsPppoe, IsStatic and IsAddress rely on the same values.
    if (m_mode)
        AddChoices(m_cmbType, {{"DHCP", 0}, {"Static IP", 1}});
    else
        AddChoices(m_cmbType, {{"DHCP", 0}, {"PPPoE", 1}, {"Static IP", 2}});
}

// SetValue selects nothing if the stored type has no entry in the box. The stored type then stands
// in, so that it is neither taken for DHCP (an empty box reads as 0) nor reported as a change.
int CDlgZeroNetworkWANPort::ChosenType() const
{
    return m_cmbType->currentIndex() < 0 ? m_loadedType.type : GetValue(m_cmbType);
}

bool CDlgZeroNetworkWANPort::IsPppoe() const { return !m_mode && ChosenType() == 1; }
bool CDlgZeroNetworkWANPort::IsStatic() const { return ChosenType() == (m_mode ? 1 : 2); }

// Rebuilds the row list from the type now chosen; the index passed by the signal is not needed.
// All widgets are hidden first so that rows of the former type don't stay on screen, and ReLayout
// is emitted once the new list is complete.
void CDlgZeroNetworkWANPort::OnCmbBoxTypeChanged(int)
{
    hideWidget();
    m_vecWidgetPair = {Row(m_mode ? "IPv6 WAN Type" : "IPv4 WAN Type", m_cmbType)};
    if (IsPppoe())
        m_vecWidgetPair << Row("PPPoE User", m_editPppoeUser) << Row("PPPoE PWD", m_editPppoePassword);
    else if (IsStatic() && m_mode)
        m_vecWidgetPair << Row("IPv6 IP", m_editIP) << Row("IPv6 IP Prefix", m_editMask)
                        << Row("IPv6 Default Gateway", m_editGateway) << Row("IPv6 Pri.DNS", m_editPriDNS)
                        << Row("IPv6 Sec.DNS", m_editSecDNS);
    else if (IsStatic())
        m_vecWidgetPair << Row("IPv4 IP", m_editIP) << Row("IPv4 Subnet Mask", m_editMask)
                        << Row("IPv4 Gateway", m_editGateway) << Row("IPv4 Pri.DNS", m_editPriDNS)
                        << Row("IPv4 Sec.DNS", m_editSecDNS);
    emit ReLayout(this, 0);
}

// What is shown and what is stored

void CDlgZeroNetworkWANPort::SetCurrentPageData(const NetworkWanTypeData& data)
{
    SetValue(m_cmbType, data.type);
    // Called directly because the box sends no signal when its index stays the same, for example
    // when the page is loaded a second time.
    OnCmbBoxTypeChanged(m_cmbType->currentIndex());
}

void CDlgZeroNetworkWANPort::SetCurrentPageData(const NetworkWanStaticIpData& data)
{
    m_editIP->setText(toQString(data.ip));
    m_editMask->setText(toQString(data.netmask));
    m_editGateway->setText(toQString(data.gateway));
    m_editPriDNS->setText(toQString(data.primaryDns));
    m_editSecDNS->setText(toQString(data.secondaryDns));
}

void CDlgZeroNetworkWANPort::SetCurrentPageData(const NetworkWanPppoeData& data)
{
    m_editPppoeUser->setText(toQString(data.user));
    m_editPppoePassword->setText(toQString(data.password));
}

void CDlgZeroNetworkWANPort::GetCurrentPageData(NetworkWanStaticIpData& data) const
{
    // The values are assigned by position, so their order has to match the order of the fields in
    // the struct.
    data = {GetText(m_editIP), GetText(m_editMask), GetText(m_editGateway), GetText(m_editPriDNS),
            GetText(m_editSecDNS)};
}

void CDlgZeroNetworkWANPort::GetCurrentPageData(NetworkWanPppoeData& data) const
{
    data = {GetText(m_editPppoeUser), GetText(m_editPppoePassword)};
}

bool CDlgZeroNetworkWANPort::ComparePageData(const NetworkWanStaticIpData& a, const NetworkWanStaticIpData& b)
{
    return std::tie(a.ip, a.netmask, a.gateway, a.primaryDns, a.secondaryDns) ==
           std::tie(b.ip, b.netmask, b.gateway, b.primaryDns, b.secondaryDns);
}

bool CDlgZeroNetworkWANPort::ComparePageData(const NetworkWanPppoeData& a, const NetworkWanPppoeData& b)
{
    return a.user == b.user && a.password == b.password;
}

bool CDlgZeroNetworkWANPort::LoadPageData()
{
    for (QLineEdit* edit : {m_editIP, m_editGateway, m_editPriDNS, m_editSecDNS, m_editMask})
        SetCurrentInputMethod(edit, EDIT_TYPE_IPV4);
    for (QLineEdit* edit : {m_editPppoeUser, m_editPppoePassword})
        SetCurrentInputMethod(edit, EDIT_TYPE_PASSWORD);

    // The reads stop at the first failure, and the page then returns before any field has been
    // filled. For IPv6 the PPPoE account is not read at all, since that mode can't choose it.
    const bool isRead = m_mode ? Settings()->GetIPv6WanTypeData(&m_loadedType) &&
                                     Settings()->GetWanStaticIPv6Data(&m_loadedStatic)
                               : Settings()->GetWanTypeData(&m_loadedType) &&
                                     Settings()->GetWanPppoeData(&m_loadedPppoe) &&
                                     Settings()->GetWanStaticData(&m_loadedStatic);
    if (!isRead)
        return false;
    // The blanked copy also becomes the baseline for IsStatusChanged, so merely opening the page
    // on such a phone is not a change. The netmask is kept as a starting value.
    if (!IsAddress(m_loadedStatic.ip))          // a new phone has zeros, which the user would have to delete first
        m_loadedStatic = {"", m_loadedStatic.netmask, "", "", ""};
    SetCurrentPageData(m_loadedType);
    SetCurrentPageData(m_loadedPppoe);
    SetCurrentPageData(m_loadedStatic);
    return true;
}

// Only the fields that belong to the chosen type count. An address typed under "Static IP" is no
// change once the user has gone back to a stored DHCP.
bool CDlgZeroNetworkWANPort::IsStatusChanged()
{
    if (ChosenType() != m_loadedType.type)
        return true;
    NetworkWanPppoeData pppoe;
    NetworkWanStaticIpData address;
    GetCurrentPageData(pppoe);
    GetCurrentPageData(address);
    return (IsPppoe() && !ComparePageData(pppoe, m_loadedPppoe)) ||
           (IsStatic() && !ComparePageData(address, m_loadedStatic));
}

// Asks the setting rules about the address together with a static type, whatever the box shows,
// since LoadPageData calls this before the box is set. An empty answer means that no rule objects.
bool CDlgZeroNetworkWANPort::IsAddress(const std::string& ip) const
{
    const SettingValues chosen = m_mode ? SettingValues{{"NetworkIPv6WANType", "1"}, {"NetworkIPv6WanIP", ip}}
                                        : SettingValues{{"NetworkWanType", "2"}, {"NetworkWanStaticIp", ip}};
    return CheckConflicts(chosen).empty();
}

static bool IsValid(const QLineEdit* edit, EDIT_TYPE type) { return CCheckFormat::IsFormatValid(edit->text(), type); }

// The checks are chained with &&, so the first one to fail ends the chain and info names that
// field. DHCP has no fields and passes at once.
bool CDlgZeroNetworkWANPort::IsInputDataValid(InputDataErrorInfo& info)
{
    const auto isEmptyOr = [](const QLineEdit* edit, EDIT_TYPE type) {
        return GetText(edit).empty() || IsValid(edit, type);
    };
    // PPPoE needs a user name, but its password may be left empty.
    if (IsPppoe())
        return Check(!GetText(m_editPppoeUser).empty() && IsValid(m_editPppoeUser, EDIT_TYPE_PASSWORD),
                     "User name is invalid!", m_editPppoeUser, info) &&
               Check(isEmptyOr(m_editPppoePassword, EDIT_TYPE_PASSWORD), "Password is invalid!", m_editPppoePassword,
                     info);
    if (!IsStatic())
        return true;
    const EDIT_TYPE address = m_mode ? EDIT_TYPE_IPV6 : EDIT_TYPE_IPV4;
    const EDIT_TYPE mask = m_mode ? EDIT_TYPE_IPV6_PREFIX : EDIT_TYPE_IPV4_MASK;
    // The cheap checks come first: netIsIPUsed is asked only for IPv4, and only about an address
    // that has already passed the format and the rules. The two DNS servers may be empty, the
    // gateway may not.
    return Check(IsValid(m_editIP, address) && IsAddress(GetText(m_editIP)), "IP address is invalid!", m_editIP,
                 info) &&
           Check(m_mode || !netIsIPUsed(GetText(m_editIP).c_str()), "IP address has been used!", m_editIP, info) &&
           Check(IsValid(m_editMask, mask), m_mode ? "IPv4 Subnet mask is invalid!" : "Subnet mask is invalid!",
                 m_editMask, info) &&
           Check(IsValid(m_editGateway, address), "Gateway is invalid!", m_editGateway, info) &&
           Check(isEmptyOr(m_editPriDNS, address), "Pri.DNS is invalid!", m_editPriDNS, info) &&
           Check(isEmptyOr(m_editSecDNS, address), "Sec.DNS is invalid!", m_editSecDNS, info);
}

// Writes the type and then the details of that type. The baseline is updated on the way, so saving
// again without an edit returns at the first test. The input is not checked here; that is the work
// of IsInputDataValid.
bool CDlgZeroNetworkWANPort::SavePageData()
{
    if (!IsStatusChanged())
        return true;
    m_loadedType.type = ChosenType();
    if (m_mode)
        Settings()->SetIPv6WanTypeData(m_loadedType);
    else
        Settings()->SetWanTypeData(m_loadedType);

    // With DHCP neither branch runs, so a stored account or static address is kept for when the
    // user switches back.
    if (IsPppoe()) {
        GetCurrentPageData(m_loadedPppoe);
        Settings()->SetWanPppoeData(m_loadedPppoe);
    } else if (IsStatic()) {
        GetCurrentPageData(m_loadedStatic);
        if (m_mode)
            Settings()->SetWanStaticIPv6Data(m_loadedStatic);
        else
            Settings()->SetWanStaticData(m_loadedStatic);
    }
    return true;
}
