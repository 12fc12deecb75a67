#include "XMLBrowserManager.h"
#include <cstdio>
#include "ElementManager.h"
#include "Kinds/Elements.h"
#include "LoadActions.h"
#include "URIProcesser.h"
#include "WholeFile.h"
#include "XMLBrowserLoadMng.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlMsgHandler.h"
#include "screenglow.h"
#include "screenscriptui.h"
#include "trace.h"

constexpr char kPushedFile[] = "/tmp/XmlBrowserFile.xml";
constexpr TONE_TYPE kBeep = TONE_CALLWAITING;

CXMLBrowserManager::CXMLBrowserManager()
    : m_elements(std::make_unique<CElementManager>(*this)), m_loads(std::make_unique<CXMLBrowserLoadMng>(*this)),
      m_uris(std::make_unique<CURIProcesser>(*this))
{
}

CXMLBrowserManager::~CXMLBrowserManager() = default;

CXMLBrowserManager* CXMLBrowserManager::GetInstance()
{
    static auto* const browser = new CXMLBrowserManager;
    return browser;
}

void CXMLBrowserManager::Init()
{
    static const CMessageHandlers messages{
        {TM_TIMER,                 TM_TIMER,                 OnTimer},
        {PHONE_MSG_XML_PUSH_FILE,  PHONE_MSG_XML_PUSH_FILE,  ProcessMSG},
        {PHONE_MSG_XML_SIP_NOTIFY, PHONE_MSG_XML_SIP_NOTIFY, ProcessMSG},
    };
}

// Pushed objects. They may cover an active call, but neither a number that is being dialled nor an incoming call.

static int OpenPushed(CXMLBrowserManager& browser, bool (*store)(msgObject& msg, const std::string& file),
                      msgObject& msg)
{
    std::string caller;
    if (talkLogic_IsSessionInTalking() && !talkLogic_GetIncomingCallNum(caller))
        browser.CoverCall(true);
    backlight_Reset();
    const std::string file = xGetUniqueLoadName();
    if (store(msg, file))
        browser.Elements().LoadElement(file.c_str(), LOAD_OPT_PARSE | LOAD_OPT_PUSHED);
    return 1;
}

static bool TakePushedFile(msgObject&, const std::string& file)
{
    app_log(MODULE_XML_BROWSER, 6, "Rename file (%s)to(%s)\n", kPushedFile, file.c_str());
    return PutInPlace(kPushedFile, file);
}

static bool TakeNotifyBody(msgObject& msg, const std::string& file)
{
    return etlWriteBinFile(file.c_str(), msg.GetExtraData(), msg.GetExtraSize());
}

int CXMLBrowserManager::ProcessMSG(msgObject& msg)
{
    app_log(MODULE_XML_BROWSER, 6, "Receive Message: (0x%X)\n", msg.id);
    if (msg.id == PHONE_MSG_XML_PUSH_FILE)
        return OpenPushed(*GetInstance(), TakePushedFile, msg);
    if (msg.id != PHONE_MSG_XML_SIP_NOTIFY)
        return 0;
    if (configParser_GetConfigInt("EnableSIPNotifyPushXML") != 1) {
        app_log(MODULE_XML_BROWSER, 6, "warning! not accept sip notify.\n");
        return -1;
    }
    return msg.GetExtraData() ? OpenPushed(*GetInstance(), TakeNotifyBody, msg) : -1;
}

int CXMLBrowserManager::OnTimer(msgObject& msg) 
{
    return CElementStatus::OnTimer(msg.wParam) || CElementExecute::OnTimer(msg.wParam);
}

void CXMLBrowserManager::Enter(const char* url, bool exitOthers)
{
    if (!url || !IsAllowShowXML())
        return;
    if (exitOthers) {
        Exit();
        CancelDownLoad();                       // running downloads belong to the closed objects
    }
    ShowMessageBox(XB_TIP_LOADING, 0);
    if (!m_elements->LoadElement(url, LOAD_OPT_DOWNLOAD | LOAD_OPT_PARSE))
        ShowMessageBox(XB_TIP_LOADING_ERROR, 3000);
}

void CXMLBrowserManager::Exit()
{
    m_elements->DeleteAllElement();
    UpdateWnd();
}

bool CXMLBrowserManager::OnAction(int elementId, XB_ACTION_TYPE action, XBActionData data)
{
    if (action != XB_ACTION_EXIT_ALL)
        return m_elements->OnAction(elementId, action, data);
    m_elements->DeleteOthers(nullptr, 0);       // keeps forms with input, which may have waited for this call to end
    return true;
}

bool CXMLBrowserManager::GetData(XMLLogicToUIData& data) const
{
    return IsAllowShowXML() && m_elements->GetToUIData(data);
}

void CXMLBrowserManager::CancelDownLoad() { m_loads->CancelLoad(); }

// The screen

void CXMLBrowserManager::CoverCall(bool cover)
{
    m_coversCall = cover && talkLogic_SessionExist(false) && configParser_GetConfigInt("PushXMLBlockInCalling") != 1;
}

bool CXMLBrowserManager::IsAllowShowXML() const { return m_coversCall || !talkLogic_SessionExist(false); }

void CXMLBrowserManager::UpdateWnd()
{
    if (IsAllowShowXML())
        XmlBrowserUI_UpdateWnd();
    else
        app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: no allow to display !\n");
}

void CXMLBrowserManager::Redraw()
{
    if (XmlBrowserUI_IsOnTop()) {
        if (IsAllowShowXML())
            UpdateWnd();
        else
            DestroyWnd();
    }
}

void CXMLBrowserManager::OnDeleteElement(int elementId) { XmlBrowserUI_ExitXBDlg(elementId, false); }
void CXMLBrowserManager::DestroyWnd() { XmlBrowserUI_ExitXBDlg(-1, true); }

void CXMLBrowserManager::ShowMessageBox(XB_TIP_TYPE tip, unsigned ms)
{
    if (IsAllowShowXML())
        XmlBrowserUI_ShowMessage(tip, ms);
}

void CXMLBrowserManager::ExitMessageBox() { XmlBrowserUI_DestroyMessage(); }

void CXMLBrowserManager::PlayBeep()
{
    if (talkLogic_SessionExist(false))
        return;
    app_log(MODULE_XML_BROWSER, 6, "PlayBeep\n");
    voice_PlayTone(kBeep, 500, CHANNEL_HANDFREE, 1);
}

void CXMLBrowserManager::StopBeep()
{
    app_log(MODULE_XML_BROWSER, 6, "StopBeep\n");
    voice_StopTone(kBeep);
}
