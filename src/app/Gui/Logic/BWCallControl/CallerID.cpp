#include "ServiceManagers.h"
#include "XSIDocument.h"
#include "messages.h"

static constexpr XSIService kBlocking = {
    "AnonymousCallState", "clid", "CallingLineIDDeliveryBlocking", "CallingLineIDDeliveryBlocking", "ISO-8859-1",
    XSI_CLID_BLOCKING_SET, XSI_CLID_BLOCKING_GOT, XSI_ANONYMOUS_FAILED};
static constexpr XSIService kRejection = {
    "AnonymousCallRejectionState", "clid", "AnonymousCallRejection", "AnonymousCallRejection", "ISO-8859-1",
    XSI_ANONYMOUS_REJECT_SET, XSI_ANONYMOUS_REJECT_GOT, XSI_ANONYMOUS_FAILED};

void CAnonymousCall::Write(pugi::xml_node root) const { AddXSIFlag(root, "active", m_tRecord); }

bool CAnonymousCall::Read(pugi::xml_node root)
{
    const std::string active = root.child_value("active");
    m_tRecord = active == "true";
    return m_tRecord || active == "false";
}

ServiceNotice CAnonymousCall::GetNotice() const { return {GetActionMethod() == ACTION_GET && m_tRecord, nullptr}; }

CCLIDManager* CCLIDManager::GetInstance()
{
    static auto* const instance = new CCLIDManager;
    return instance;
}

CCLIDManager::CCLIDManager() : m_blocking(kBlocking), m_rejection(kRejection) {}

bool CCLIDManager::GetAnonymousCallState(int line)
{
    bool on = false;
    return m_blocking.GetInfo(on, line) && on;
}

bool CCLIDManager::GetAnonymousCallRejectionState(int line)
{
    bool on = false;
    return m_rejection.GetInfo(on, line) && on;
}
