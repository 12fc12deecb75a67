#include "absent.h"

#include "AnonymousCallController.h"

namespace NS_SETTING {

bool CAnonymousCallController::GetAnonymousCallDataByLineId(AnonymousCallData* data, int lineId) const
{
    Absent(__func__);
    return {};
}

void CAnonymousCallController::SetAnonymousCallDataByLineId(int lineId, const AnonymousCallData& data)
{
    Absent(__func__);
}

bool CAnonymousCallController::GetAnonymousCallDataByClickAction(AnonymousCallData* data,
                                                                 const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

void CAnonymousCallController::SetAnonymousCallDataByClickAction(const std::string& clickAction,
                                                                 const AnonymousCallData& data)
{
    Absent(__func__);
}

int CAnonymousCallController::MyHandleAccountStatusMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
