#include <algorithm>
#include "ServiceManagers.h"
#include "XSIDocument.h"
#include "messages.h"

static constexpr XSIService kMobility = {
    "Mobility", "BroadSoftWorkMobility", "BroadworksMobility", "BroadWorksMobility", "UTF-8",
    XSI_MOBILITY_SET, XSI_MOBILITY_GOT, XSI_MOBILITY_FAILED};

static constexpr const char* kPhones[] = {"Fixed", "Mobile", "Both"};   // by phonesToRing

static constexpr struct { bool SMobility::*flag; const char* name; } kFlags[] = {
    {&SMobility::alertClickToDialCalls,     "alertClickToDialCalls"},
    {&SMobility::alertGroupPagingCalls,     "alertGroupPagingCalls"},
    {&SMobility::enableDiversionInhibitor,  "enableDiversionInhibitor"},
    {&SMobility::requireAnswerConfirmation, "requireAnswerConfirmation"},
    {&SMobility::broadworksCallControl,     "broadworksCallControl"},
};

void CMobilityParse::Write(pugi::xml_node root) const
{
    AddXSIFlag(root, "active", m_tRecord.active);
    AddXSIText(root, "phonesToRing", kPhones[std::clamp(m_tRecord.phonesToRing, 0, 2)]);
    AddXSIText(root, "mobilePhoneNumber", m_tRecord.mobilePhoneNumber);
    for (const auto& row : kFlags)
        AddXSIFlag(root, row.name, m_tRecord.*row.flag);
}

bool CMobilityParse::Read(pugi::xml_node root)
{
    m_tRecord.active = root.child("active").text().as_bool(m_tRecord.active);
    for (const auto& row : kFlags)
        m_tRecord.*row.flag = root.child(row.name).text().as_bool(m_tRecord.*row.flag);
    if (const pugi::xml_node number = root.child("mobilePhoneNumber"))
        m_tRecord.mobilePhoneNumber = number.child_value();
    const std::string phones = root.child_value("phonesToRing");
    const auto place = std::find(std::begin(kPhones), std::end(kPhones), phones);
    m_tRecord.phonesToRing = place == std::end(kPhones) ? 0 : int(place - kPhones);
    return true;
}

ServiceNotice CMobilityParse::GetNotice() const
{
    return {GetActionMethod() == ACTION_GET && m_tRecord.active, nullptr};
}

CMobilityManager* CMobilityManager::GetInstance()
{
    static auto* const instance = new CMobilityManager;
    return instance;
}

CMobilityManager::CMobilityManager() : CServiceManager(kMobility) {}
