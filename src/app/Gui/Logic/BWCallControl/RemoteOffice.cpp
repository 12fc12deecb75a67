#include "ServiceManagers.h"
#include "XSIDocument.h"
#include "messages.h"

static constexpr XSIService kRemoteOffice = {
    "RemoteOffice", "RemoteOffice", "RemoteOffice", "RemoteOffice", "ISO-8859-1",
    XSI_REMOTE_OFFICE_SET, XSI_REMOTE_OFFICE_GOT, XSI_REMOTE_OFFICE_FAILED};

void CRemoteOfficeParse::Write(pugi::xml_node root) const
{
    AddXSIFlag(root, "active", m_tRecord.active);
    if (m_tRecord.number.empty())
        AddXSINil(root, "remoteOfficeNumber");
    else
        AddXSIText(root, "remoteOfficeNumber", m_tRecord.number);
}

bool CRemoteOfficeParse::Read(pugi::xml_node root)
{
    m_tRecord = {IsXSIFlag(root, "active"), root.child_value("remoteOfficeNumber")};
    return root.child("active");
}

ServiceNotice CRemoteOfficeParse::GetNotice() const { return {m_tRecord.active, &m_tRecord.number}; }

CRemoteOfficeManager* CRemoteOfficeManager::GetInstance()
{
    static auto* const instance = new CRemoteOfficeManager;
    return instance;
}

CRemoteOfficeManager::CRemoteOfficeManager() : CServiceManager(kRemoteOffice) {}
