#include "absent.h"

#include <pugixml.hpp>
#include "DssKeyController.h"

namespace NS_SETTING {

bool CDssKeyController::GetDssKeyDataByClickAction(DssKeyData* data, const std::string& action, int expIndex) const
{
    Absent(__func__);
    return {};
}

void CDssKeyController::SetDssKeyDataByClickAction(const DssKeyData& data, const std::string& action, int expIndex)
{
    Absent(__func__);
}

bool CDssKeyController::GetDssKeyDataById(DssKeyData* data, int index, int module, int expIndex) const
{
    Absent(__func__);
    return {};
}

void CDssKeyController::SetDssKeyDataById(const DssKeyData& data, int index, int module, int expIndex)
{
    Absent(__func__);
}

bool CDssKeyController::SaveConfigToINI(int index, pugi::xml_node item, int module, int expIndex)
{
    Absent(__func__);
    return {};
}

void CDssKeyController::CopyXMLConfigToINI(pugi::xml_node root, int module, int expIndex)
{
    Absent(__func__);
}

}
