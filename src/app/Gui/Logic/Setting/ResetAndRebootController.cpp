#include "absent.h"

#include "ResetAndRebootController.h"

namespace NS_SETTING {

bool CResetAndRebootController::GetResetData(ResetToFactoryData* data) const
{
    Absent(__func__);
    return {};
}

void CResetAndRebootController::SetResetData(const ResetToFactoryData& data)
{
    Absent(__func__);
}

bool CResetAndRebootController::RebootNow(int mode)
{
    Absent(__func__);
    return {};
}

bool CResetAndRebootController::ResetNow(int option)
{
    Absent(__func__);
    return {};
}

}
