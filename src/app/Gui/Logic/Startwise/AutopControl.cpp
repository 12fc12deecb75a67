/*
 * Brings the phone to its provisioning server: it waits for an IP address, may ask a redirect
 * service for the server, tests the server with a small download and then hands over to the
 * autoServer thread. Control runs from WaitingForNetwork through ContinueWithNetwork to
 * ReadyRedirect or directly to LaunchAutoP, and OnTaskActionCallback decides after a transfer
 * whether to go round again. All delays share one timer and one pending step. Init has to run
 * before the other steps, since it resets the counters and flags they rely on.
 */
#include "AutopControl.h"
#include <cstdlib>
#include <utility>
#include <unistd.h>
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "NetworkFileActionDownloadHelper.h"
#include "configParser.h"
#include "etlIni.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "startwise.h"
#include "startwiseui.h"
#include "trace.h"

constexpr char kFactoryFile[] = "/phone/factory/system/system.ini", kUserFile[] = "/config/user/user.ini";
// The limits are counted differently: the third failed transfer ends the attempts, while ten
// redirects and ten launches are still allowed and the eleventh fails.
constexpr int kMaxRetries = 3, kMaxRedirects = 10, kMaxLaunches = 10;
constexpr int kMaxRunSeconds = 600;             // for new firmware over a slow line
constexpr int kRedirected = 302, kUnauthorized = 401;           // status of a transfer

static bool IsFtp(const std::string& url) { return url.compare(0, 6, "ftp://") == 0; }
static std::string WithoutFile(const std::string& url) { return url.substr(0, url.rfind('/')); }

static CAutopControl* g_pControler = nullptr;

CAutopControl* GetAutopController()
{
    if (!g_pControler)
        g_pControler = new CAutopControl;
    return g_pControler;
}

void ExitAutop()
{
    // Without this check, leaving would create a controller only to delete it.
    if (!g_pControler)
        return;
    g_pControler->Exit();
    // The pointer is cleared before the destructor runs, so the next GetAutopController() creates
    // a new object.
    delete std::exchange(g_pControler, nullptr);
}

int ProcessRedirectMsg(msgObject& msg)
{
    const bool succeeded = msg.wParam == 1, reboots = msg.lParam == 1;
    app_log(MODULE_WIZARD, 6, "redirect done msg = %d, reboot = %d\n", succeeded, reboots);
    CAutopControl& autop = *GetAutopController();
    // A result counts only while a launched run is being watched. One that arrives after the
    // timeout or after Exit changes neither settings nor page.
    if (!autop.FinishAutoP())
        return 0;
    // After a failure the setting stays at 1, so the redirect is tried again at the next start.
    if (succeeded && autop.IsRedirectEnable())
        configParser_SetConfigInt("RedirectEnable", 0);         // not again at the next start
    // CZeroController::Exit reads this later to decide whether it still has to offer a restart.
    autop.SetRebootByAutop(reboots);
    Startwise_OpenDlg(succeeded ? ZERO_UPDATE_FINISH : ZERO_UPDATE_FAIL);
    return 0;
}

void CAutopControl::Init(bool launched)
{
    // Built once, although Init runs at each start of the wizard. The handlers ask
    // GetAutopController() instead of capturing this, because the table outlives a controller
    // deleted by ExitAutop.
    static const CMessageHandlers messages{
        {BROAD_MSG_AUTOP_RESULT, BROAD_MSG_AUTOP_RESULT, ProcessRedirectMsg},
        {MSG_NETWORK_CHANGED, MSG_CABLE_CONNECTED,
         [](msgObject&) { GetAutopController()->ContinueWithNetwork(); return 0; }},
        {TM_TIMER, TM_TIMER, [](msgObject& msg) { return GetAutopController()->OnTimer(msg); }},
    };
    m_bRedirectEnable = launched && configParser_GetConfigInt("RedirectEnable") == 1;
    m_strUserName = configParser_GetConfigString("RedirectUser");
    // A stored password without a user name is ignored.
    m_strPassword = m_strUserName.empty() ? "" : configParser_GetConfigString("RedirectPassword");
    // Without a stored name the first 401 leads to the login page. With one, the request is
    // repeated once before the user is asked.
    m_bAskCredentials = m_strUserName.empty();
    m_nRetryCount = m_redirectCount = m_launchCount = 0;
    m_bFileAppended = m_bRebootByAutop = m_bZeroStart = false;
    m_bUseCommonFile = true;
}

// Ends what is still running: the pending step, the transfer and a watched provisioning run. The
// counters and the reboot flag are left as they are, and the latter is still read after this call.
void CAutopControl::Exit()
{
    app_log(MODULE_WIZARD, 6, "redirect exit\n");
    StopWaiting();
    SetAutopNow(false);
    // Zero once the run has reported its result or timed out, so the program is told to quit only
    // while the wizard is still watching it.
    if (m_autoServer) {
        app_log(MODULE_WIZARD, 6, "PostMsg To Autop TM_QUIT\n");
        msgPostMsgToThread(m_autoServer, TM_QUIT, 0, 0);
        m_autoServer = 0;
    }
    // A callback that still arrives for this transfer no longer matches m_transfer and is ignored.
    m_transfer.reset();
    m_bRedirectEnable = m_bZeroStart = false;
    m_strServerURL.clear();
    m_strRedirectServiceURL.clear();
    m_strUserName.clear();
    m_strPassword.clear();
}

// The flag is kept in the user's settings file because it has to survive the reboot between a
// changed network and provisioning.
void CAutopControl::SetAutopNow(bool now) { etlSetRegistryInt(kUserFile, "Zero", "bAutopNow", now); }
bool CAutopControl::IsAutopNow() { return etlGetRegistryInt(kUserFile, "Zero", "bAutopNow", 0) == 1; }

// There is room for one step only: a second call before the timer fires replaces the first step.
void CAutopControl::RunAfter(int ms, void (CAutopControl::*next)())
{
    m_next = next;
    m_delayTimer.Start(ms);
}

int CAutopControl::OnTimer(msgObject& msg)
{
    // The timer is cancelled before the step runs, because the step may start it again, as
    // LaunchAutoP does. The other way round, that new start would be lost.
    if (m_delayTimer.Is(msg.wParam) && m_delayTimer.Cancel())
        (this->*m_next)();
    return 0;
}

// The network

void CAutopControl::WaitingForNetwork()
{
    int tries = configParser_GetConfigInt("RedirectWaitTimes"), delay = configParser_GetConfigInt("RedirectDelayTime");
    // If either setting is below 1, both are replaced, which gives 5 * 1000 = 5000 ms.
    if (tries < 1 || delay < 1) {
        tries = 5;
        delay = 1000;
    }
    Startwise_OpenDlg(ZERO_NETWORK_CHECK);
    m_needsNetwork = true;
    // Without a cable there is nothing to wait for, so the delay is 0. The timer has to be started
    // before ContinueWithNetwork, which cancels it if an address is already there; started
    // afterwards, it would overwrite the step chosen there.
    RunAfter(netIsCableConnected() ? tries * delay : 0, &CAutopControl::ShowNoNetwork);
    // If the network is already up, no message may come to announce it, so the state is checked
    // once directly.
    ContinueWithNetwork();
}

// Since the timer is shared, this also drops a pending retry or launch check, not just the wait
// for the network.
void CAutopControl::StopWaiting()
{
    m_needsNetwork = false;
    m_delayTimer.Cancel();
}

void CAutopControl::ContinueWithNetwork()
{
    EtlText address;
    // m_needsNetwork lets only the first suitable message through, so repeated network messages
    // don't start provisioning twice. When another condition fails it stays set, and a later
    // message can still continue.
    if (!m_needsNetwork || !netIsCableConnected() || !netGetWanIP(address) || Startwise_HasChanges())
        return;
    app_log(MODULE_WIZARD, 6, "WAN IP = %s\n", static_cast<const char*>(address));
    StopWaiting();
    if (m_bRedirectEnable)
        ReadyRedirect();
    else
        LaunchAutoP();
}

// Leaves m_needsNetwork set on purpose: if the network comes up after this page,
// ContinueWithNetwork still goes on.
void CAutopControl::ShowNoNetwork()
{
    app_log(MODULE_WIZARD, 6, "Not get IP Address!\n");
    Startwise_OpenDlg(ZERO_NETWORK_FAIL);
}

// The way to the server

void CAutopControl::ReadyRedirect()
{
    Startwise_OpenDlg(ZERO_REDIRECTOR_NOTE);
    // A known server is contacted directly. If its URL is that of the service itself, the service
    // is asked again instead of having a file name appended.
    if (!m_strServerURL.empty() && m_strServerURL != m_strRedirectServiceURL) {
        ConnectServer();
        return;
    }
    const std::string service(etlGetRegistryString(kFactoryFile, "Redirect", "Server", ""));
    if (service.empty()) {
        app_log(MODULE_WIZARD, 4, "there is no redirect service in %s\n", kFactoryFile);
        Startwise_OpenDlg(ZERO_UPDATE_FAIL);
        return;
    }
    // Remembered so that OnTaskActionCallback can tell an answer of the service from one of the
    // server.
    m_strRedirectServiceURL = service + "/service.do?method=redirect&mac=" + std::string(netGetMACText('-'));
    ReadyToConnect(m_strRedirectServiceURL);
}

bool CAutopControl::ConnectServer()
{
    // Starts with the file for all phones; Retry switches between the two kinds.
    return m_bUseCommonFile ? ConnectWithCfg(m_strServerURL) : ConnectWithMac(m_strServerURL);
}

bool CAutopControl::ConnectWithMac(const std::string& url)
{
    m_bUseCommonFile = false;
    app_log(MODULE_WIZARD, 6, "now try connect mac config\n");
    return !url.empty() && ReadyToConnect(PacketCfg(url, GetConfigMacFile()));
}

bool CAutopControl::ConnectWithCfg(const std::string& url)
{
    m_bUseCommonFile = true;
    app_log(MODULE_WIZARD, 6, "now try connect cfg config\n");
    return !url.empty() && ReadyToConnect(PacketCfg(url, GetConfigFileByPhone()));
}

std::string CAutopControl::GetConfigMacFile() { return std::string(netGetMACText(0)) + ".cfg"; }

std::string CAutopControl::GetConfigFileByPhone()
{
    // The first non-empty name wins, with the system settings before the factory file. The fixed
    // name is used if neither has one.
    for (const char* file : {"/config/system/system.ini", kFactoryFile}) {
        const std::string name(etlGetRegistryString(file, "AutoProvision", "strCommName", ""));
        if (!name.empty())
            return name;
    }
    return "v000000000023.cfg";
}

std::string CAutopControl::PacketCfg(const std::string& url, const std::string& file)
{
    if (!m_bFileAppended && CommonAPI_EndsWith(url, ".cfg"))
        return url;                             // already names a file
    std::string folder = CommonAPI_EndsWith(url, ".cfg") ? WithoutFile(url) : url;
    m_bFileAppended = true;
    if (!CommonAPI_EndsWith(folder, "/"))
        folder += '/';
    return folder + file;
}

// `url` contains no login: name and password are passed to the transfer separately.
bool CAutopControl::ReadyToConnect(const std::string& url)
{
    char path[] = "/tmp/zeroXXXXXX";            // mkstemp makes the file private, since it may contain passwords
    // mkstemp writes the final name into path, hence the array. Only the name is needed, so the
    // descriptor is closed again below.
    const int file = mkstemp(path);
    NS_TA::CNetworkFileAction* action = file < 0 ? nullptr : TaskAction_CreateNetworkFileAction(path, url.c_str());
    if (file >= 0)
        close(file);
    if (action) {
        action->SetTemporary(true);             // only a check: the provisioning program downloads the file itself
        action->SetRead(true);
        action->SetUsername(m_strUserName);
        action->SetPassword(m_strPassword);
        // The outcome arrives in OnTaskActionCallback, which accepts only the transfer held here.
        m_transfer = NS_TA::StartAction(action, this);
    }
    if (action && m_transfer)
        return true;
    // Failures to create the file, the action or the transfer all show their page here, so callers
    // may ignore the result.
    Startwise_OpenDlg(ZERO_UPDATE_FAIL);
    return false;
}

void CAutopControl::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    // Filters out a transfer that has been replaced or dropped meanwhile.
    if (action != m_transfer.get())
        return;
    // Moved to a local so that the transfer lives until this method ends, while ReadyRedirect may
    // already put the next one into m_transfer.
    const auto transfer = std::move(m_transfer);
    // Has to be determined before the redirect below changes m_strServerURL.
    const bool asksService = m_strServerURL.empty() || m_strServerURL == m_strRedirectServiceURL;
    std::string redirectUrl;
    transfer->GetRedirectURL(redirectUrl);
    // ParseUserName stores the URL itself, without the login, if it finds one. Otherwise the URL
    // is taken over as it is.
    if (!redirectUrl.empty() && !ParseUserName(redirectUrl))
        m_strServerURL = redirectUrl;
    const int result = transfer->GetTaskActionErrorType();
    app_log(MODULE_WIZARD, 6, "redirect result = %d\n", result);
    // The transfer has followed the service's redirect, perhaps to a folder, which cannot be downloaded itself.
    const bool isRedirected = result == kRedirected || (asksService && !redirectUrl.empty() && result != kUnauthorized);
    // The file for all phones, or for this one, may be empty. An empty answer of the service is no such file.
    const bool isEmptyFile = result == NS_TA::TA_EMPTY_FILE && (!asksService || !redirectUrl.empty());
    if (result == NS_TA::TA_SUCCESS || isEmptyFile) {
        OnServerFound(*transfer);
    } else if (isRedirected) {
        // After a redirect a 401 shows the login page at once, except for FTP with a known user
        // name, where the request is first repeated.
        m_bAskCredentials = !(IsFtp(m_strServerURL) && !m_strUserName.empty());
        // Bounds the loop if servers keep redirecting to each other.
        if (++m_redirectCount <= kMaxRedirects)
            ReadyRedirect();
        else
            Startwise_OpenDlg(ZERO_UPDATE_FAIL);
    } else if (result == kUnauthorized) {
        if (m_bAskCredentials)
            Startwise_OpenDlg(ZERO_REDIRECTOR_CONFIG);
        else {
            // Set before the repetition, so a second 401 asks the user instead of looping.
            m_bAskCredentials = true;
            ReadyRedirect();
        }
    } else {
        Retry();
    }
}

void CAutopControl::OnServerFound(const NS_TA::CNetworkFileAction& transfer)
{
    // Goes back to the folder if the name was appended here, so that the provisioning program gets
    // the folder. A file named by the redirect itself is kept.
    if (m_bFileAppended && CommonAPI_EndsWith(m_strServerURL, ".cfg"))
        m_strServerURL = WithoutFile(m_strServerURL);
    if (m_strUserName.empty()) {                // else it was known, or part of the redirect URL
        m_strUserName = transfer.GetUserName();
        m_strPassword = transfer.GetPassword();
    }
    // Init reads both again at the next start of the wizard.
    configParser_SetConfigString("RedirectUser", m_strUserName);
    configParser_SetConfigString("RedirectPassword", m_strPassword);
    LaunchAutoP();
}

void CAutopControl::Retry()
{
    constexpr int kPause = 3000;                // ms
    // The counter is raised inside the log call, so this line can't be removed without moving the
    // increment.
    app_log(MODULE_WIZARD, 6, "retry connect times = %d\n", ++m_nRetryCount);
    if (m_nRetryCount >= kMaxRetries) {
        Startwise_OpenDlg(ZERO_UPDATE_FAIL);
        return;
    }
    // With three attempts the order is common file, file of this phone, common file.
    m_bUseCommonFile = !m_bUseCommonFile;
    RunAfter(kPause, &CAutopControl::ReadyRedirect);
}

// Logins in URLs

bool CAutopControl::ParseUserName(const std::string& url)
{
    // Works on a copy, so m_strServerURL changes only if a login was found.
    std::string server = url;
    if (!NS_TA::TakeLogin(server, m_strUserName, m_strPassword))
        return false;
    m_strServerURL = server;
    m_bAskCredentials = false;
    return true;
}

std::string CAutopControl::PacketRedirectURL() const
{
    const size_t scheme = m_strServerURL.find("://");
    if (scheme == std::string::npos || m_strUserName.empty())
        return m_strServerURL;
    return m_strServerURL.substr(0, scheme + 3) + CommonAPI_EscapeUrl(m_strUserName) + ":" +
           CommonAPI_EscapeUrl(m_strPassword) + "@" + m_strServerURL.substr(scheme + 3);
}

// The provisioning program

// Called again every second while the program works: if it has restarted, the new process needs the request again.
void CAutopControl::LaunchAutoP()
{
    constexpr int kPause = 1000;                // ms
    const unsigned thread = msgGetThreadByName("autoServer");
    // A thread other than the remembered one, or none at all, means that the request still has to
    // be delivered.
    const bool isNew = !thread || thread != m_autoServer;
    // Two limits apply: undelivered or repeated requests use up the launches, and a running
    // program uses up its seconds. The launches are not reset by a success, so a program that
    // keeps restarting also comes to an end.
    const bool takesTooLong = isNew ? ++m_launchCount > kMaxLaunches : --m_secondsLeft <= 0;
    if (takesTooLong) {
        m_autoServer = 0;                       // a program that is only slow continues without the wizard
        Startwise_OpenDlg(ZERO_UPDATE_FAIL);
        return;
    }
    if (isNew) {
        Startwise_OpenDlg(ZERO_UPDATING);
        const std::string url = m_bRedirectEnable ? PacketRedirectURL() : "";
        // The length includes the terminating zero.
        const bool posted = m_bRedirectEnable
            ? msgPostMsgToThreadEx(thread, AUTOP_MSG_RUN, 1, 0, static_cast<int>(url.size()) + 1, url.c_str())
            : msgPostMsgToThread(thread, AUTOP_MSG_RUN, 0, 0);
        app_log(MODULE_WIZARD, 6, "PostMsg2Autop = %d\n", posted);
        // After a failed post this is 0, so the next check counts as new and posts again.
        m_autoServer = posted ? thread : 0;
        m_secondsLeft = kMaxRunSeconds;
    }
    RunAfter(kPause, &CAutopControl::LaunchAutoP);
}

bool CAutopControl::FinishAutoP()
{
    // True once per run at most, because the thread is forgotten below. Cancelling the timer keeps
    // the next check from posting the request again.
    if (!m_autoServer)
        return false;
    m_autoServer = 0;
    m_delayTimer.Cancel();
    return true;
}
