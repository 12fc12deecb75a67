#include "PathHider.h"
#include "phonekit.h"

namespace NS_CU {

static const struct {
    const char* alias;
    const char* folders[5];                     // by PHFileType
} kFolders[] = {
    {"Resource:", {nullptr, "/phone/resource/sysdata/contact-image/", "/phone/resource/sysdata/ePhoto/",
                   "/phone/resource/sysdata/sound/", "/phone/resource/sysdata/wallpaper/"}},
    {"Booked:",   {nullptr, "/phone/resource/vardata/contact-image/", "/phone/resource/vardata/ePhoto/",
                   "/phone/resource/vardata/sound/", "/phone/resource/vardata/wallpaper/"}},
    {"Config:",   {nullptr, "/data/userdata/contact-image/", "/data/userdata/ePhoto/",
                   "/data/userdata/sound/", "/data/userdata/wallpaper/"}},
    {"Default:",  {nullptr, "/phone/resource/default/", nullptr,
                   "/phone/resource/sys-res/sound/", "/phone/resource/sys-res/image/"}},
};

static bool IsType(int type) { return type >= PH_FILE_CONTACT_IMAGE && type <= PH_FILE_WALLPAPER; }

std::string CPathHider::ToHide(std::string& path, int type)
{
    const size_t name = path.rfind('/') + 1;    // 0 without a folder
    for (const auto& row : kFolders)
        if (IsType(type) && row.folders[type] && path.compare(0, name, row.folders[type]) == 0)
            return path.replace(0, name, row.alias);
    return path;
}

std::string CPathHider::ToReal(std::string& path, int type)
{
    const size_t name = path.find(':') + 1;
    if (path.empty() || EscapesFolder(path.substr(name)))
        return path;
    for (const auto& row : kFolders)
        if (IsType(type) && row.folders[type] && path.compare(0, name, row.alias) == 0)
            return path.replace(0, name, row.folders[type]);
    return path;
}

bool EscapesFolder(const std::string& path) { return ("/" + path + "/").find("/../") != std::string::npos; }

}
