#include "PageMedia.h"
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include "ImageScale.h"
#include "PageText.h"
#include "PageTools.h"
#include "WholeFile.h"
#include "trace.h"

constexpr char kResource[] = "/phone/resource/sysdata/", kUser[] = "/data/userdata/";

static std::list<std::string> FilesIn(const std::string& folder, std::initializer_list<const char*> endings,
                                      bool sorted)
{
    std::list<std::string> names;
    for (const char* ending : endings)
        ReadFiles::FindFiles(&names, folder, ending, false, true);
    if (sorted)
        sortStringListByName(&names, true);
    return names;
}

// "1" for the user's uploads, which can be deleted.
static const char* IsOwn(const char* prefix) { return prefix && strcmp(prefix, "Config") == 0 ? "1" : ""; }

static std::string LastPart(const std::string& text)
{
    const size_t slash = text.rfind('/'), colon = text.rfind(':');
    return text.substr((slash != std::string::npos ? slash : colon) + 1);
}

TMPL_loop* GetRingToneLoop(const char* selected, RING_OPERATOR_TYPE type, bool withPrefix)
{
    std::list<std::string> first;
    if (type == RING_WITH_COMMON || type == RING_WITH_AUTO)
        first = {type == RING_WITH_COMMON ? "Common" : "Auto"};
    std::list<std::string> resource = FilesIn(std::string(kResource) + "sound/", {".wav"}, true);
    std::list<std::string> user = FilesIn(std::string(kUser) + "sound/", {".wav"}, true);

    std::string chosen = selected ? LastPart(selected) : "", owner;
    GetRealRingName(selected, &owner);
    if (selected && type == RING_BY_POSITION) {
        const int place = atoi(chosen.c_str()) - 1, count = int(resource.size());
        owner = place < count ? "Resource" : "Config";
        chosen = place < 0       ? ""
                 : place < count ? GetStringListByIndex(resource, place)
                                 : GetStringListByIndex(user, place - count);
    }
    TMPL_loop* loop = nullptr;
    const auto add = [&](std::list<std::string>& names, const char* prefix) {       // two rings may have the same name
        const bool isThere = !chosen.empty() && (owner.empty() || owner == prefix);
        AddRingToneLoop(loop, names, isThere ? chosen.c_str() : nullptr, withPrefix ? prefix : nullptr);
    };
    add(first, "Default");
    add(resource, "Resource");
    add(user, "Config");
    return loop;
}

static TMPL_loop* GetPictureLoop(const char* folder, const char* first, std::initializer_list<const char*> resource,
                                 std::initializer_list<const char*> user, bool sorted, const char* selected)
{
    std::list<std::string> start = {first};
    std::list<std::string> own = FilesIn(std::string(kResource) + folder, resource, sorted);
    std::list<std::string> uploaded = FilesIn(std::string(kUser) + folder, user, sorted);
    TMPL_loop* loop = nullptr;
    AddPrefixLoop(loop, start, "Default", selected);
    AddPrefixLoop(loop, own, "Resource", selected);
    AddPrefixLoop(loop, uploaded, "Config", selected);
    return loop;
}

TMPL_loop* GetPhotoLoop()
{
    return GetPictureLoop("contact-image/", "default_contact_image.png", {".png"}, {".jpeg", ".jpg", ".png", ".bmp"},
                          false, nullptr);
}

TMPL_loop* GetWallpaperLoop(const char* selected)
{
    if (!selected) {
        log_log(MODULE_WEB, 3, "GetWallpaperLoop para error\n");
        return nullptr;
    }
    return GetPictureLoop("wallpaper/", "Default.jpg", {".png", ".jpg"}, {".png", ".jpg", ".bmp"}, true, selected);
}

void AddRingToneLoop(TMPL_loop*& loop, std::list<std::string>& names, const char* selected, const char* prefix)
{
    for (const std::string& name : names) {
        const bool isWord = !prefix || name == "Common" || name == "Auto";
        if (!name.empty())
            loop = AddRow(loop, {{"selValue", isWord ? name : std::string(prefix) + ":" + name},
                                 {"selName", name},
                                 {"selected", selected && name == selected ? "selected" : ""},
                                 {"own", IsOwn(prefix)}});
    }
}

void AddPrefixLoop(TMPL_loop*& loop, std::list<std::string>& names, const char* prefix, const char* selected)
{
    for (const std::string& name : names) {
        const std::string value = prefix ? std::string(prefix) + ":" + name : name;
        if (!name.empty())
            loop = AddRow(loop, {{"selValue", value},
                                 {"selName", name},
                                 {"selected", selected && value == selected ? "selected" : ""},
                                 {"own", IsOwn(prefix)}});
    }
}

std::string GetRealRingName(const char* aliased, std::string* prefix)
{
    const char* colon = aliased ? strchr(aliased, ':') : nullptr;
    if (!colon)
        return "";
    if (prefix)
        prefix->assign(aliased, colon);
    return colon + 1;
}

void sortStringListByName(std::list<std::string>* names, bool ascending)
{
    if (names)
        names->sort([=](const std::string& a, const std::string& b) { return ascending ? a < b : b < a; });
}

std::string GetStringListByIndex(std::list<std::string>& names, int index)
{
    return index >= 0 && index < int(names.size()) ? *std::next(names.begin(), index) : "";
}

// Replaces the extension by the first of `endings`, unless it is one of them.
static std::string WithEnding(const std::string& name, std::initializer_list<const char*> endings)
{
    std::filesystem::path path = name;
    const std::string present = path.extension();
    for (const char* ending : endings)
        if (strcasecmp(present.c_str(), ending) == 0)
            return name;
    return present.find(' ') == std::string::npos ? path.replace_extension(*endings.begin()).string()
                                                  : name + *endings.begin();      // "J. Smith"
}

std::string RingName(const std::string& name) { return WithEnding(name, {".wav"}); }

std::string PictureName(const std::string& name, const std::string& file)
{
    unsigned char start[8] = "";
    std::ifstream(file, std::ios::binary).read(reinterpret_cast<char*>(start), sizeof start);
    switch (GetImageTypeByData(start, sizeof start)) {
        case 1: return WithEnding(name, {".bmp"});
        case 2: return WithEnding(name, {".jpg"});
        default: return WithEnding(name, {".png"});             // others are converted to PNG
    }
}

int ProcessUserPhoto(const std::string& source, const std::string& target, int width, int height, long maxBytes,
                     bool removeSource)
{
    const std::string fresh = target + ".new";
    const int answer = ScaleImage(source, fresh, width, height, maxBytes);
    const bool isStored = answer == 1 && PutInPlace(fresh, target);
    if (!isStored)
        remove(fresh.c_str());
    if (removeSource)
        remove(source.c_str());
    return answer == 1 && !isStored ? 0 : answer;
}

int GetImageTypeByData(const unsigned char* data, int size)
{
    static constexpr struct { const char* start; int length, type; } kTypes[] = {
        {"BM", 2, 1}, {"\xFF\xD8", 2, 2}, {"\x89PNG\r\n\x1A\n", 8, 3}};
    for (const auto& type : kTypes)
        if (data && size >= type.length && memcmp(data, type.start, type.length) == 0)
            return type.type;
    return 0;
}
