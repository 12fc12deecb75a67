/*
 * Provides the entry points of several phone features, each of which only passes its name to
 * Absent and returns an empty result if it has one.
 */
#include "absent.h"

#include "Features.h"

void SuperSearch_PreInit()
{
    Absent(__func__);
}

void csta_Init()
{
    Absent(__func__);
}

void CallCompletion_Init()
{
    Absent(__func__);
}

void CallCompletion_Subscibe(int accountId, int callId, const std::string& displayName, const std::string& number,
                             const std::string& server)
{
    Absent(__func__);
}

void CallCompletion_UnsubscribeByCallId(int callId)
{
    Absent(__func__);
}

const DoorPhoneEntry* application_FindDoorPhoneByNumber(const char* number)
{
    Absent(__func__);
    // Null, as for a number without a door phone.
    return {};
}

std::string application_GetDoorPhonePhoto()
{
    Absent(__func__);
    return {};
}
