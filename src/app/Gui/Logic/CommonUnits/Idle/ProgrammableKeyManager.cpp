#include "absent.h"

#include "ProgrammableKeyManager.h"

namespace NS_CU {

bool CProgrammableKeyManager::LoadProgramablekeysInfo()
{
    Absent(__func__);
    return {};
}

const ProgrammableKey* CProgrammableKeyManager::GetProgramableKeyInfo(int keyCode) const
{
    Absent(__func__);
    return {};
}

bool CProgrammableKeyManager::GetSoftkeyInfo(int keyCode, std::string& label, std::string& action,
                                             bool& isDefaultLabel) const
{
    Absent(__func__);
    return {};
}

bool CProgrammableKeyManager::ProcessProgramableKey(int keyCode)
{
    Absent(__func__);
    return {};
}

}
