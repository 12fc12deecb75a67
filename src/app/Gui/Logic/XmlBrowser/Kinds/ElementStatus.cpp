#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kStatusKind{};

bool CElementStatus::AfterCreate()
{
    Absent(__func__);
    return {};
}

bool CElementStatus::ReceiveStatusData(XBStatusData* group)
{
    Absent(__func__);
    return {};
}

void CElementStatus::ReleaseStatusList()
{
    Absent(__func__);
}

void CElementStatus::UpdateStatusView()
{
    Absent(__func__);
}

bool CElementStatus::OnTimer(uintptr_t timerId)
{
    Absent(__func__);
    return {};
}

VNList<XBStatusData*> CElementStatus::m_s_listStatus{};
