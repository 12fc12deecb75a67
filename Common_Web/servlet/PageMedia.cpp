#include "absent.h"

#include "PageMedia.h"

TMPL_loop* GetRingToneLoop(const char* selected, RING_OPERATOR_TYPE type, bool withPrefix)
{
    Absent(__func__);
    return {};
}

TMPL_loop* GetPhotoLoop()
{
    Absent(__func__);
    return {};
}

TMPL_loop* GetWallpaperLoop(const char* selected)
{
    Absent(__func__);
    return {};
}

void AddRingToneLoop(TMPL_loop*& loop, std::list<std::string>& names, const char* selected, const char* prefix)
{
    Absent(__func__);
}

void AddPrefixLoop(TMPL_loop*& loop, std::list<std::string>& names, const char* prefix, const char* selected)
{
    Absent(__func__);
}

std::string GetRealRingName(const char* aliased, std::string* prefix)
{
    Absent(__func__);
    return {};
}

void sortStringListByName(std::list<std::string>* names, bool ascending)
{
    Absent(__func__);
}

std::string GetStringListByIndex(std::list<std::string>& names, int index)
{
    Absent(__func__);
    return {};
}

int ProcessUserPhoto(const std::string& source, const std::string& target, int width, int height, long maxBytes,
                     bool removeSource)
{
    Absent(__func__);
    return {};
}

int GetImageTypeByData(const unsigned char* data, int size)
{
    Absent(__func__);
    return {};
}
