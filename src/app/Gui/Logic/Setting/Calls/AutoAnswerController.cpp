#include "absent.h"

#include "AutoAnswerController.h"

namespace NS_SETTING {

bool CAutoAnswerModel::GetStatusByLineId(int accountId) const
{
    Absent(__func__);
    return {};
}

void CAutoAnswerModel::SetStatusByLineId(int accountId, bool on)
{
    Absent(__func__);
}

void CAutoAnswerModel::RefreshStatusIcon() const
{
    Absent(__func__);
}

bool CAutoAnswerController::GetAutoAnswerDataByClickAction(AutoAnswerData* data, const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

void CAutoAnswerController::SetAutoAnswerDataByClickAction(const std::string& clickAction, const AutoAnswerData& data)
{
    Absent(__func__);
}

bool CAutoAnswerController::OnMyMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
