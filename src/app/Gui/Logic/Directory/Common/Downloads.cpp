#include "Downloads.h"

#include <atomic>
#include "CommonAPI.h"

namespace NS_DIRECTORY {

std::string NewPageFile(const char* name)
{
    static std::atomic<int> tempFileCounter{0};
    return CommonAPI_FormatString("/tmp/%s.%010d.xml", name, ++tempFileCounter);
}

}
