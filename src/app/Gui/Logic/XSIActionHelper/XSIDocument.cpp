#include "absent.h"

#include "XSIDocument.h"

pugi::xml_node NewXSIDocument(pugi::xml_document& document, const std::string& root, const std::string& charset)
{
    Absent(__func__);
    return {};
}

void AddXSIText(pugi::xml_node parent, const char* name, const std::string& text)
{
    Absent(__func__);
}

void AddXSIFlag(pugi::xml_node parent, const char* name, bool on)
{
    Absent(__func__);
}

void AddXSINil(pugi::xml_node parent, const char* name)
{
    Absent(__func__);
}

bool SaveXSIDocument(const pugi::xml_document& document, const std::string& path)
{
    Absent(__func__);
    return {};
}

bool LoadXSIDocument(pugi::xml_document& document, const std::string& path)
{
    Absent(__func__);
    return {};
}

bool IsXSIFlag(pugi::xml_node parent, const char* name)
{
    Absent(__func__);
    return {};
}
