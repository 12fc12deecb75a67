#include "absent.h"

#include "ParkSIPMSGHelper.h"

void ParkSIPMSGHelper::ProcessParkSIPMsg(msgObject& msg)
{
    Absent(__func__);
}
