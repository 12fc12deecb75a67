#include "absent.h"

#include "ContactLocalSaveAction.h"

namespace NS_DIRECTORY {

bool CContactLocalSaveAction::Load()
{
    Absent(__func__);
    return {};
}

bool CContactLocalSaveAction::Save()
{
    Absent(__func__);
    return {};
}

bool CContactLocalSaveAction::LoadGroup()
{
    Absent(__func__);
    return {};
}

bool CContactLocalSaveAction::LoadItem()
{
    Absent(__func__);
    return {};
}

bool CContactLocalSaveAction::SaveGroup()
{
    Absent(__func__);
    return {};
}

bool CContactLocalSaveAction::SaveItem()
{
    Absent(__func__);
    return {};
}

}
