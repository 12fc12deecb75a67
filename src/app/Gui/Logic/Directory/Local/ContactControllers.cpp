/*
 * Finds a group's data by turning a click action into a group id.
 */
#include "ContactControllers.h"

namespace NS_DIRECTORY {

bool CContactGroupController::GetGroupDataByClickAction(ContactGroupData* group, const std::string& clickAction) const
{
    return Model().GetGroupDataById(group, CContactGeneralModel::GetGroupIdByClickAction(clickAction));
}

}
