#include "absent.h"

#include "DeleteManager.h"

void CBaseDeleteLater::deleteLater()
{
    Absent(__func__);
}

void CDeleteManager::deleteLater(CBaseDeleteLater* target)
{
    Absent(__func__);
}

bool CDeleteManager::OnTimer(uintptr_t timerId)
{
    Absent(__func__);
    return {};
}

void CDeleteManager::DeleteTraget()
{
    Absent(__func__);
}
