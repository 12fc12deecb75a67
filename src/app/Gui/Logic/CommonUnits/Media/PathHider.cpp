#include "absent.h"

#include "PathHider.h"

namespace NS_CU {

std::string CPathHider::ToHide(std::string& path, int type) const
{
    Absent(__func__);
    return {};
}

std::string CPathHider::ToReal(std::string& path, int type) const
{
    Absent(__func__);
    return {};
}

}
