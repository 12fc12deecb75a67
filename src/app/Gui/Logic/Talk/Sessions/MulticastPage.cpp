#include "absent.h"

#include "Manager/TalklogicManager.h"
#include "MulticastPage.h"

CMulticastPage* CMulticastPage::GetInstance() { return &CTalklogicManager::GetInstance()->Paging(); }

CMulticastPage::~CMulticastPage()
{
    Absent(__func__);
}

void CMulticastPage::InitInfo()
{
    Absent(__func__);
}

bool CMulticastPage::CallPageOut(const std::string& label, const std::string& address, CDssKeyBindSession* key)
{
    Absent(__func__);
    return {};
}

bool CMulticastPage::PagingTalkSwitch(int callId, bool start)
{
    Absent(__func__);
    return {};
}

bool CMulticastPage::StartPagingTalk(PAGING_PARAM_T* param)
{
    Absent(__func__);
    return {};
}

bool CMulticastPage::StopPagingTalk(PAGING_PARAM_T* param, STOPPAGE reason)
{
    Absent(__func__);
    return {};
}

bool CMulticastPage::RestartWaitPage()
{
    Absent(__func__);
    return {};
}

int CMulticastPage::GetCodecIDByName(const std::string& name)
{
    Absent(__func__);
    return {};
}

const char* CMulticastPage::GetCodecNameByID(int payloadType)
{
    Absent(__func__);
    return {};
}

bool CMulticastPage::OnListenMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CMulticastPage::ReceiveCallInPage(PAGING_PARAM_T* param)
{
    Absent(__func__);
}

bool CMulticastPage::BreakOffCallInPage(PAGING_PARAM_T* param)
{
    Absent(__func__);
    return {};
}

int CMulticastPage::CheckRecvCondition(int priority)
{
    Absent(__func__);
    return {};
}

void CMulticastPage::SetPageVoiceParam(CCallInfo* info, const PAGING_PARAM_T* received)
{
    Absent(__func__);
}

void CMulticastPage::SetVoiceParam(VOICE_PARAM* param, const PAGING_PARAM_T* received)
{
    Absent(__func__);
}

void CMulticastPage::SetMultiPageParam(CCallInfo* info, const PAGING_PARAM_T* received)
{
    Absent(__func__);
}

int CMulticastPage::GetRtpPort()
{
    Absent(__func__);
    return {};
}
