#include "parking.h"
#include "CallParkManager.h"

void callPark_Init() { GetCallParkManager(); }

void callPark_CallPark(int localCallId, const std::string& parkTo, const std::string& farEndNumber, int accountId)
{
    GetCallParkManager()->CallPark(localCallId, parkTo, farEndNumber, accountId);
}
void callPark_GroupCallPark(int localCallId, const std::string& farEndNumber, int accountId)
{
    GetCallParkManager()->GroupCallPark(localCallId, farEndNumber, accountId);
}
void callPark_RetrieveCallPark(const std::string& extension, int accountId)
{
    GetCallParkManager()->RetrieveCallPark(extension, accountId);
}
