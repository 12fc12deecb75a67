#include "absent.h"

#include "CallParkManager.h"

static long NextId()
{
    static long last = 0;
    return ++last;
}

CCallParkHelperBase::CCallParkHelperBase() : m_lID(NextId()) {}

CCallParkManager* GetCallParkManager()
{
    static auto* const manager = new CCallParkManager;
    return manager;
}

void CCallParkHelperBase::ProcessCallIDCallBack(const std::string& callId)
{
    Absent(__func__);
}

void CCallParkHelperBase::OnProcessCmdFinish() const
{
    Absent(__func__);
}

void CCallParkCmdHelper::DoCallPark(int localCallId, const std::string& parkTo, const std::string& farEndNumber,
                                    int accountId)
{
    Absent(__func__);
}

void CCallParkCmdHelper::ProcessCallIDCallBack(const std::string& callId)
{
    Absent(__func__);
}

void CGroupCallParkCmdHelper::DoGroupCallPark(int localCallId, const std::string& farEndNumber, int accountId)
{
    Absent(__func__);
}

void CGroupCallParkCmdHelper::ProcessCallIDCallBack(const std::string& callId)
{
    Absent(__func__);
}

void CRetrieveParkCmdHelper::DoRetrieveParkPark(const std::string& extension, int accountId)
{
    Absent(__func__);
}

CCallParkManager::CCallParkManager()
{
    Absent(__func__);
}

void CCallParkManager::CallPark(int localCallId, const std::string& parkTo, const std::string& farEndNumber,
                                int accountId)
{
    Absent(__func__);
}

void CCallParkManager::GroupCallPark(int localCallId, const std::string& farEndNumber, int accountId)
{
    Absent(__func__);
}

void CCallParkManager::RetrieveCallPark(const std::string& extension, int accountId)
{
    Absent(__func__);
}

void CCallParkManager::ProcessCallParkMSG(msgObject& msg)
{
    Absent(__func__);
}

void CCallParkManager::ClearCmdHelperByID(long id)
{
    Absent(__func__);
}
