#include "absent.h"

#include "startwise.h"

void zero_Enter(bool bLaunched)
{
    Absent(__func__);
}

void zero_EnterNextStage(const std::string& page, const std::string& action)
{
    Absent(__func__);
}

void zero_SetRedirectData(const std::string& user, const std::string& password)
{
    Absent(__func__);
}

void zero_Exit()
{
    Absent(__func__);
}
