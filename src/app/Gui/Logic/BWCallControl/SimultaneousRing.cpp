#include "ServiceManagers.h"
#include "XSIDocument.h"
#include "messages.h"

static constexpr XSIService kSimultaneousRing = {
    "SimultaneousRing", "SimultaneousRing", "SimultaneousRingPersonal", "SimultaneousRingPersonal", "ISO-8859-1",
    XSI_SIMRING_SET, XSI_SIMRING_GOT, XSI_SIMRING_FAILED};
static constexpr char kNotDuringCall[] = "Do not Ring if on a Call";

void CSimultaneousRingParse::Write(pugi::xml_node root) const
{
    AddXSIFlag(root, "active", m_tRecord.active && !m_tRecord.locations.empty());
    AddXSIText(root, "incomingCalls", m_tRecord.notDuringCall ? kNotDuringCall : "Ring for all Incoming Calls");
    if (m_tRecord.locations.empty())
        return AddXSINil(root, "simRingLocations");
    pugi::xml_node locations = root.append_child("simRingLocations");
    for (const SSimRingLocation& location : m_tRecord.locations) {
        if (location.address.empty())
            continue;
        pugi::xml_node node = locations.append_child("simRingLocation");
        AddXSIText(node, "address", location.address);
        AddXSIFlag(node, "answerConfirmationRequired", location.answerConfirmationRequired);
    }
}

bool CSimultaneousRingParse::Read(pugi::xml_node root)
{
    if (!root.child("active") || !root.child("incomingCalls"))
        return false;
    m_tRecord.active = IsXSIFlag(root, "active");
    m_tRecord.notDuringCall = std::string(root.child_value("incomingCalls")) == kNotDuringCall;
    if (const pugi::xml_node locations = root.child("simRingLocations")) {
        m_tRecord.locations.clear();
        for (const pugi::xml_node& node : locations.children("simRingLocation"))
            m_tRecord.locations.push_back({IsXSIFlag(node, "answerConfirmationRequired"), node.child_value("address")});
    }
    return true;
}

CSimultaneousRingManager* CSimultaneousRingManager::GetInstance()
{
    static auto* const instance = new CSimultaneousRingManager;
    return instance;
}

CSimultaneousRingManager::CSimultaneousRingManager() : CServiceManager(kSimultaneousRing) {}
