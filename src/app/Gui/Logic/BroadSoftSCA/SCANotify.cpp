#include "absent.h"

#include "SCAStatusManager.h"

std::vector<SCA_Info> ParseSCAStatus(const std::string& text)
{
    Absent(__func__);
    return {};
}
