#include "absent.h"

#include "XPort.h"

namespace NS_DIRECTORY {

int XPortFactory::ExportToPath(const char* path)
{
    Absent(__func__);
    return {};
}

int XPortFactory::ImportByPath(const char* path, bool keepContacts, bool keepGroups, bool checkFirst)
{
    Absent(__func__);
    return {};
}

int CXPortBase::Export(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CXPortBase::Import(const std::string& path, bool keepContacts, bool keepGroups, bool checkFirst)
{
    Absent(__func__);
    return {};
}

void CXPortBase::BeforeImport(bool keepContacts, bool keepGroups)
{
    Absent(__func__);
}

void CXPortBase::AfterImport()
{
    Absent(__func__);
}

int CXPortV50::Import(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CXPortV40::Import(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CXPortR7X::Import(const std::string& path)
{
    Absent(__func__);
    return {};
}

}
