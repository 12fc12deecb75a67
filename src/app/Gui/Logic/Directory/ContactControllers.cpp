#include "absent.h"

#include "ContactControllers.h"

namespace NS_DIRECTORY {

bool CContactGroupController::GetGroupDataByClickAction(ContactGroupData* group, const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

}
