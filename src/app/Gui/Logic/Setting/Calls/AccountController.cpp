#include "absent.h"

#include "AccountController.h"

namespace NS_SETTING {

bool CAccountController::GetAccountByClickAction(AccountDetailData* data, const std::string& action) const
{
    Absent(__func__);
    return {};
}

void CAccountController::SetAccountByClickAction(const std::string& action, const AccountDetailData& data)
{
    Absent(__func__);
}

}
