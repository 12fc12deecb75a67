#include "absent.h"

#include "AdvancedCallFeatureController.h"

namespace NS_SETTING {

bool CAdvancedCallFeatureController::GetCallCompletionData(AdvancedCallFeatureCallCompletionData* data) const
{
    Absent(__func__);
    return {};
}

void CAdvancedCallFeatureController::SetCallCompletionData(const AdvancedCallFeatureCallCompletionData& data)
{
    Absent(__func__);
}

bool CAdvancedCallFeatureController::GetAutoRedialData(AdvancedCallFeatureAutoRedialData* data) const
{
    Absent(__func__);
    return {};
}

void CAdvancedCallFeatureController::SetAutoRedialData(const AdvancedCallFeatureAutoRedialData& data)
{
    Absent(__func__);
}

bool CAdvancedCallFeatureController::GetHotlineData(AdvancedCallFeatureHotlineData* data) const
{
    Absent(__func__);
    return {};
}

void CAdvancedCallFeatureController::SetHotlineData(const AdvancedCallFeatureHotlineData& data)
{
    Absent(__func__);
}

bool CAdvancedCallFeatureController::GetGeneralData(AdvancedCallFeatureGeneralData* data) const
{
    Absent(__func__);
    return {};
}

void CAdvancedCallFeatureController::SetGeneralData(const AdvancedCallFeatureGeneralData& data)
{
    Absent(__func__);
}

int CAdvancedCallFeatureController::GetDefaultAccountID() const
{
    Absent(__func__);
    return {};
}

void CAdvancedCallFeatureController::SetDefaultAccount(const int& accountId)
{
    Absent(__func__);
}

bool CAdvancedCallFeatureController::GetValidAccountList(AccountItemListData* list) const
{
    Absent(__func__);
    return {};
}

}
