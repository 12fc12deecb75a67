#include "absent.h"

#include "ObjectReader.h"

namespace NS_XB {

std::string ReadAttribute(const pugi::xml_node& node, const char* name)
{
    Absent(__func__);
    return {};
}

std::string ReadChild(const pugi::xml_node& node, const char* name)
{
    Absent(__func__);
    return {};
}

bool ReadSwitch(const pugi::xml_node& node, const char* name, bool fallback)
{
    Absent(__func__);
    return {};
}

int ReadNumber(const pugi::xml_node& node, const char* name, int fallback)
{
    Absent(__func__);
    return {};
}

int ReadDefaultIndex(const pugi::xml_node& object)
{
    Absent(__func__);
    return {};
}

void ReadAttr(const pugi::xml_node& object, ScreenAttr& attr)
{
    Absent(__func__);
}

void ReadAttr(const pugi::xml_node& object, TitledAttr& attr)
{
    Absent(__func__);
}

void ReadSoftkeys(const pugi::xml_node& object, VNVector<SoftkeyParam>& softkeys)
{
    Absent(__func__);
}

void ReadLineStyle(const pugi::xml_node& line, LineStyle& style)
{
    Absent(__func__);
}

}
