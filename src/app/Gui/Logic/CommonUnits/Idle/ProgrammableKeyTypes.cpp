#include "absent.h"

#include "ProgrammableKeyManager.h"

namespace NS_CU {

std::string CProgrammableKeyManager::GetTypeAction(DssKey_Type type)
{
    Absent(__func__);
    return {};
}

}
