#include "absent.h"

#include "RError.h"

namespace NS_CU {

int CRError::SetErrorId(int error)
{
    Absent(__func__);
    return {};
}

std::string CRError::RGetStringByErrorId(int error) const
{
    Absent(__func__);
    return {};
}

std::string CRError::RGetErrorInfo() const
{
    Absent(__func__);
    return {};
}

}
