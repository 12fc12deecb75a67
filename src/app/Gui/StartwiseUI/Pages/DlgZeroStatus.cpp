/*
 * Shows the phone's firmware, network and provisioning state as a read-only list. The table kRows
 * drives everything: the constructor creates one label for each of its rows, and LoadPageData
 * reads the data and writes each value into the label with the same index. Both loops depend on
 * m_values and kRows having the same order and length.
 */
#include "DlgZeroStatus.h"
#include "AutoProvisionController.h"
#include "CommonAPI.h"
#include "Language.h"
#include "StatusController.h"
#include "StyleUI.h"
#include "UIKernel.h"

// One snapshot of all sources, so that each is asked once per load however many rows use it. The
// flags have no initial value; LoadPageData has to set all four before a row is evaluated.
struct StatusValues {
    PhoneStatusData phone;
    PhoneNetworkStatusData ipv4, ipv6;
    AutoProvisionData provision;
    bool hasPhone, hasIPv4, hasIPv6, hasProvision;
};

// Each row names the flag that must be true before its value may be used, as a pointer to member,
// and a function that picks the text out of the snapshot. The lambdas capture nothing, which lets
// them convert to plain function pointers. A new row needs just an entry here, and its place in
// the table is its place on the screen.
static const struct {
    const char* label;
    bool scrolls;                               // may be longer than its row
    bool StatusValues::*isKnown;
    std::string (*value)(const StatusValues& now);
} kRows[] = {
    {"Firmware", false, &StatusValues::hasPhone, [](const auto& now) { return now.phone.firmware; }},
    {"MAC", false, &StatusValues::hasPhone, [](const auto& now) { return now.phone.mac; }},
    {"IPv4 IP", false, &StatusValues::hasIPv4, [](const auto& now) { return now.ipv4.ip; }},
    {"IPv4 Subnet Mask", false, &StatusValues::hasIPv4, [](const auto& now) { return now.ipv4.netmask; }},
    {"IPv4 Default Gateway", false, &StatusValues::hasIPv4, [](const auto& now) { return now.ipv4.gateway; }},
    {"IPv4 Pri DNS", false, &StatusValues::hasIPv4, [](const auto& now) { return now.ipv4.primaryDns; }},
    {"IPv4 Sec DNS", false, &StatusValues::hasIPv4, [](const auto& now) { return now.ipv4.secondaryDns; }},
    {"IPv6 IP", true, &StatusValues::hasIPv6, [](const auto& now) { return now.ipv6.ip; }},
    {"IPv6 Prifix", false, &StatusValues::hasIPv6, [](const auto& now) { return now.ipv6.prefix; }},
    {"IPv6 Defaut Gateway", true, &StatusValues::hasIPv6, [](const auto& now) { return now.ipv6.gateway; }},
    {"IPv6 Pri DNS", true, &StatusValues::hasIPv6, [](const auto& now) { return now.ipv6.primaryDns; }},
    {"IPv6 Sec DNS", true, &StatusValues::hasIPv6, [](const auto& now) { return now.ipv6.secondaryDns; }},
    {"Server URL", true, &StatusValues::hasProvision,
     [](const auto& now) { return CommonAPI_PublicUrl(now.provision.serverUrl); }},
    {"User Name", false, &StatusValues::hasProvision, [](const auto& now) { return now.provision.userName; }},
};

CDlgZeroStatus::CDlgZeroStatus(QWidget* parent) : CDlgBaseSubPage(parent)
{
    hide();
    setGeometry(0, 0, RECT_ZERO.width(), RECT_ZERO.height());
    SetPageMode(PAGE_MODE_EMBEDDED);
    for (const auto& row : kRows) {
        // Values such as IPv6 addresses can be wider than the row and get the scrolling label.
        // Both kinds are kept as QLabel, so LoadPageData needn't tell them apart.
        m_values.push_back(row.scrolls ? new qScrollTextLabel(this) : new QLabel(this));
        m_vecWidgetPair.push_back({GetLanguageHelper()->TranslateText(row.label), m_values.back()});
    }
    AddWidget(m_vecWidgetPair, true, true);
}

// A source that can't be read leaves its rows with the text they had, while the others are still
// refreshed. If the IPv6 status fails, for instance, the five IPv6 rows stay as they are. The page
// reports success even then.
bool CDlgZeroStatus::LoadPageData()
{
    m_pFrame->SetCurrentIndex(0, true);
    auto* status = NS_SETTING::CStatusController::GetInstance();
    StatusValues now;
    now.hasPhone = status->GetPhoneStatusData(&now.phone);
    now.hasIPv4 = status->GetPhoneIPv4NetworkStatus(&now.ipv4);
    now.hasIPv6 = status->GetPhoneIPv6NetworkStatus(&now.ipv6);
    now.hasProvision = NS_SETTING::CAutoProvisionController::GetInstance()->GetAutoProvisionData(&now.provision);
    for (size_t i = 0; i < m_values.size(); ++i)
        if (now.*kRows[i].isKnown)
            m_values[i]->setText(toQString(kRows[i].value(now)));
    return true;
}
