#include "absent.h"

#include "DialRuleController.h"
#include "InTalkHelpers.h"
#include "LdapAction.h"
#include "Routines/AutoRedialManager.h"
#include "Sessions/DsskeyBindManager.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SessionManager.h"
#include "TalklogicManager.h"

CTalklogicManager::CTalklogicManager()
    : m_pKeys(std::make_unique<CDsskeyBindManager>(*this)), m_pPaging(std::make_unique<CMulticastPage>(*this)),
      m_pDialRules(std::make_unique<CDialRuleController>()), m_pAutoRedial(std::make_unique<CAutoRedialManager>()),
      m_pPictures(std::make_unique<CHelperImageFromSIP>(*this)),
      m_pURLRecords(std::make_unique<CHelperURLRecord>(*this)),
      m_pNameSearches(std::make_unique<CHelperLDAPInTalk>(*this)), m_pSessions(std::make_unique<CSessionManager>(*this))
{
}

CTalklogicManager::~CTalklogicManager() = default;

CTalklogicManager* CTalklogicManager::GetInstance()
{
    static auto* const core = new CTalklogicManager;            // never destroyed: keys unbind at the very end
    return core;
}

void CTalklogicManager::Init()
{
    Absent(__func__);
}

void CTalklogicManager::Uninit()
{
    Absent(__func__);
}

bool CTalklogicManager::OnSIPMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::OnTimer(uintptr_t timerId)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::OnCableMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::OnConfigChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CTalklogicManager::OnUpdateMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::PlayNewMailTone(TONE_TYPE tone)
{
    Absent(__func__);
}

bool CTalklogicManager::IsNetworkAvailable() const
{
    Absent(__func__);
    return {};
}

void CTalklogicManager::StopAutoRedial()
{
    Absent(__func__);
}

int talk_ProcessSIPMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int talk_ProcessPhoneMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int talk_GetWorkStatus(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int talk_ProcessTimer(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int talk_ProcessCableMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int talk_ConfigChangeMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int talk_ProcessUpdateMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void PrintSIPMessage(msgObject& msg)
{
    Absent(__func__);
}
