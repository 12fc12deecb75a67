#include "absent.h"

#include "DssKeyController.h"

namespace NS_SETTING {

std::string CDssKeyController::GetDssKeyNameByType(int position, bool keyEvent) const
{
    Absent(__func__);
    return {};
}

int CDssKeyController::GetDssKeyType(const std::string& name) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyController::MapDssKeyTypeToUI(int type, int& position) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyController::BeSameDsskeyData(const DssKeyData& a, const DssKeyData& b) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyController::IsAutoBlfListEnable() const
{
    Absent(__func__);
    return {};
}

int CDssKeyController::GetUsableAccountId() const
{
    Absent(__func__);
    return {};
}

int CDssKeyController::GetAccountNum() const
{
    Absent(__func__);
    return {};
}

}
