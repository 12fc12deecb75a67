#include "absent.h"

#include "InTalkHelpers.h"
#include "TalklogicManager.h"

CHelperImageFromSIP* CHelperImageFromSIP::GetInstance() { return &CTalklogicManager::GetInstance()->Pictures(); }
CHelperURLRecord* CHelperURLRecord::GetInstance() { return &CTalklogicManager::GetInstance()->URLRecords(); }
CHelperLDAPInTalk* CHelperLDAPInTalk::GetInstance() { return &CTalklogicManager::GetInstance()->NameSearches(); }

bool CSipPicAction::Exec()
{
    Absent(__func__);
    return {};
}

CSipPicAction* talklogic_CreateSipPicAction(const std::string& path, const std::string& url)
{
    Absent(__func__);
    return {};
}

void talklogic_DestroySipPicAction(CSipPicAction* action)
{
    Absent(__func__);
}

void CHelperImageFromSIP::SetCallID(CSipPicAction* action, int callId)
{
    Absent(__func__);
}

void CHelperImageFromSIP::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

std::string CHelperURLRecord::GetAnswerFile(int callId)
{
    Absent(__func__);
    return {};
}

void CHelperURLRecord::SetRecordCallID(NS_TA::CNetworkFileAction* action, int callId)
{
    Absent(__func__);
}

void CHelperURLRecord::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

void CHelperLDAPInTalk::SetSearchCallInfo(CCallInfo* info, const LDAPSearchInfo& search)
{
    Absent(__func__);
}

bool CHelperLDAPInTalk::RemoveCallInfo(CCallInfo* info)
{
    Absent(__func__);
    return {};
}

void CHelperLDAPInTalk::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}
