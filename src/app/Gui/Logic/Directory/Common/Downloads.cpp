#include "Downloads.h"

#include <atomic>
#include "CommonAPI.h"

namespace NS_DIRECTORY {

std::string NewPageFile(const char* name)
{
    static std::atomic<int> last{0};
    return CommonAPI_FormatString("/tmp/%s.%010d.xml", name, ++last);
}

std::string WithoutLogin(const std::string& url)
{
    const size_t scheme = url.find("://"), begin = scheme == std::string::npos ? 0 : scheme + 3;
    const size_t path = url.find('/', begin), at = url.rfind('@', path);
    return at == std::string::npos || at < begin ? url : url.substr(0, begin) + url.substr(at + 1);
}

}
