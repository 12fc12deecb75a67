#include "absent.h"

#include <pugixml.hpp>
#include "DssKeyModule.h"

void CDssKeyModule::LoadFromFile(const std::string& path)
{
    Absent(__func__);
}

bool CDssKeyModule::ReloadDssKeyAttrib(int keyIndex)
{
    Absent(__func__);
    return {};
}

void CDssKeyModule::Clear()
{
    Absent(__func__);
}

bool CDssKeyModule::SaveToFile(const std::vector<int>& keyIndexes)
{
    Absent(__func__);
    return {};
}

bool CDssKeyModule::CorrectDsskeyType(DSSKEYINFO key, pugi::xml_node item)
{
    Absent(__func__);
    return {};
}
