#include "absent.h"

#include "XsiPage.h"

namespace NS_DIRECTORY {

bool MyLoadDataFromFile(const std::string& localFile, XsiPage* page)
{
    Absent(__func__);
    return {};
}

bool MyLoadDataFromFile(const std::string& localFile, XsiCustomList* list)
{
    Absent(__func__);
    return {};
}

}
