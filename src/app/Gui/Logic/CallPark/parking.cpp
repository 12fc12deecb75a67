#include "absent.h"

#include "parking.h"

void callPark_Init()
{
    Absent(__func__);
}

void callPark_CallPark(int localCallId, const std::string& parkTo, const std::string& farEndNumber, int accountId)
{
    Absent(__func__);
}

void callPark_GroupCallPark(int localCallId, const std::string& farEndNumber, int accountId)
{
    Absent(__func__);
}

void callPark_RetrieveCallPark(const std::string& extension, int accountId)
{
    Absent(__func__);
}
