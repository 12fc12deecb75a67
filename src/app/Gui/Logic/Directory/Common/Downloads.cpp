#include "absent.h"

#include "Downloads.h"

namespace NS_DIRECTORY {

std::string NewPageFile(const char* name)
{
    Absent(__func__);
    return {};
}

}
