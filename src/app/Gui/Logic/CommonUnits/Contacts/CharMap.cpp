#include "absent.h"

#include "CharMap.h"

namespace NS_CU {

const char* CCharMap::MyFind(wchar_t character) const
{
    Absent(__func__);
    return {};
}

std::string CCharMap::ToMapped(const std::string& text) const
{
    Absent(__func__);
    return {};
}

}
