#include "ActionUR.h"
#include <algorithm>
#include <deque>
#include <map>
#include <vector>
#include "ActionURI.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "FindRow.h"
#include "InputHook.h"
#include "StatusController.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "jobrunner.h"
#include "messages.h"
#include "startup.h"
#include "trace.h"

// The setting with the URL of each event
static constexpr struct { ACTION_URL_EVENT id; const char* key; } kUrls[] = {
    {AU_SETUP_COMPLETED,         "AUSetupCompleted"},       {AU_LOG_ON,                  "AULogOn"},
    {AU_LOG_OFF,                 "AULogOff"},               {AU_REGISTER_FAILED,         "AURegisterFailed"},
    {AU_OFF_HOOK,                "AUOffHook"},              {AU_ON_HOOK,                 "AUOnHook"},
    {AU_INCOMING_CALL,           "AUIncomingCall"},         {AU_REJECT_INCOMING_CALL,    "AURejectIncomingCall"},
    {AU_FORWARD_INCOMING_CALL,   "AUForwardIncomingCall"},  {AU_CALL_REMOTE_CANCELED,    "AUCallRemoteCanceled"},
    {AU_ANSWER_NEW_IN_CALL,      "AUAnswerNewInCall"},      {AU_REJECT_NEW_IN_CALL,      "AURejectNewInCall"},
    {AU_CALL_OUT,                "AUCallOut"},              {AU_CANCEL_CALL_OUT,         "AUCancelCallOut"},
    {AU_REMOTE_BUSY,             "AURemoteBusy"},           {AU_ESTABLISHED,             "AUEstablished"},
    {AU_TERMINATED,              "AUTerminated"},           {AU_OPEN_DND,                "AUOpenDnd"},
    {AU_CLOSE_DND,               "AUCloseDnd"},             {AU_OPEN_ALWAYS_FORWARD,     "AUOpenAlwaysForward"},
    {AU_CLOSE_ALWAYS_FORWARD,    "AUCloseAlwaysForward"},   {AU_OPEN_BUSY_FORWARD,       "AUOpenBusyForward"},
    {AU_CLOSE_BUSY_FORWARD,      "AUCloseBusyForward"},     {AU_OPEN_NO_ANSWER_FORWARD,  "AUOpenNoAnswerForward"},
    {AU_CLOSE_NO_ANSWER_FORWARD, "AUCloseNoAnswerForward"}, {AU_TRANSFER_CALL,           "AUTransferCall"},
    {AU_BLIND_TRANSFER,          "AUBlindTransfer"},        {AU_ATTENDED_TRANSFER,       "AUAttendedTransfer"},
    {AU_TRANSFER_FINISHED,       "AUTransferFinished"},     {AU_TRANSFER_FAILED,         "AUTransferFailed"},
    {AU_HOLD,                    "AUHold"},                 {AU_UNHOLD,                  "AUUnHold"},
    {AU_MUTE,                    "AUMute"},                 {AU_UNMUTE,                  "AUUnMute"},
    {AU_MISSED_CALL,             "AUMissedCall"},           {AU_BUSY_TO_IDLE,            "AUBusyToIdle"},
    {AU_IDLE_TO_BUSY,            "AUIdleToBusy"},           {AU_IP_CHANGED,              "AUIpChanged"},
    {AU_REMOTE_FORWARD,          "AURemoteForward"},        {AU_AUTOP_FINISH,            "AUAutopFinish"},
    {AU_REMOTE_HOLD,             "AURemoteHold"},           {AU_REMOTE_UNHOLD,           "AURemoteUnHold"},
};

// Variables

using Variables = std::vector<std::pair<std::string, std::string>>;

static Variables VariablesOf(const ActionUrlData& data)
{
    PhoneStatusData phone;
    PhoneNetworkStatusData network;
    NS_SETTING::CStatusController::GetInstance()->GetPhoneStatusData(&phone);
    NS_SETTING::CStatusController::GetInstance()->GetPhoneNetworkStatus(&network);
    return {
        {"$active_url", data.activeUrl},       {"$active_user", data.activeUser},
        {"$active_host", data.activeHost},     {"$local", data.local},
        {"$display_local", data.displayLocal}, {"$remote", data.remote},
        {"$display_remote", data.displayRemote}, {"$call_id", data.callId},
        {"$duration", data.duration},          {"$callDirection", data.callDirection},
        {"$remote_number", data.remoteNumber}, {"$account_id", data.accountId},
        {"$forward_target", data.forwardTarget}, {"$no_answer_time", data.noAnswerTime},
        {"$model", phone.model},               {"$hardware", phone.hardware},
        {"$firmware", phone.firmware},         {"$product_id", phone.productId},
        {"$mac", phone.mac},                   {"$ip", network.ip.substr(0, network.ip.find('/'))},
    };
}

// The longest variable name at this place of the text: "$remote_number", not "$remote".
static const Variables::value_type* FindVariable(const Variables& variables, const std::string& text, size_t at)
{
    const Variables::value_type* longest = nullptr;
    for (const auto& variable : variables)
        if (text.compare(at, variable.first.size(), variable.first) == 0 &&
            (!longest || variable.first.size() > longest->first.size()))
            longest = &variable;
    return longest;
}

// Names and numbers come from the far end, so they are escaped.
static std::string ExpandVariables(const std::string& url, const ActionUrlData& data)
{
    const Variables variables = VariablesOf(data);
    std::string filled;
    for (size_t at = 0; at < url.size();) {
        const auto* variable = url[at] == '$' ? FindVariable(variables, url, at) : nullptr;
        filled += variable ? CommonAPI_EscapeUrl(variable->second) : std::string(1, url[at]);
        at += variable ? variable->first.size() : 1;
    }
    return filled;
}

// Requests. Each server gets one at a time, so that events arrive in order. A slow server occupies only one worker, and
// delays no other server.

// "http://host:80" of "http://host:80/call?to=1"
static std::string ServerOf(const std::string& url)
{
    const size_t scheme = url.find("://");
    return url.substr(0, url.find_first_of("/?#", scheme == std::string::npos ? 0 : scheme + 3));
}

class CActionUrlSender : public NS_TA::CTaskActionCallbackBase {
public:
    CActionUrlSender() { m_startTimer.SetTimer(1000, nullptr, this, &CActionUrlSender::OnStartTimer); }
    void Send(int event, const std::string& url);
    void OnTaskActionCallback(NS_TA::CTaskAction* action) override;

private:
    struct Request {
        int event;
        std::string url;
    };
    struct Server {
        std::deque<Request> waiting;
        bool isBusy = false;
    };
    bool Begin(const Request& request);
    void BeginNext(Server& server);
    int OnStartTimer(msgObject& msg);

    static int OnProvisioned(msgObject&)
    {
        ActionUR_SendUrl(AU_AUTOP_FINISH);
        return 0;
    }

    const CMessageHandlers m_messages{{BROAD_MSG_AUTOP_RESULT, BROAD_MSG_AUTOP_RESULT, OnProvisioned}};
    chThreadTimer m_startTimer;                 // until the phone has started up
    std::map<std::string, Server> m_servers;
    int m_requests = 0;
};

static CActionUrlSender* g_sender;              // lives until the process ends, without a destructor call

// Drops the oldest requests if too many are waiting, since the current state matters most.
void CActionUrlSender::Send(int event, const std::string& url)
{
    constexpr size_t kMostWaiting = 20;
    Server& server = m_servers[ServerOf(url)];
    server.waiting.push_back({event, url});
    if (server.waiting.size() > kMostWaiting)
        server.waiting.pop_front();
    if (!server.isBusy)
        BeginNext(server);
}

void CActionUrlSender::BeginNext(Server& server)
{
    server.isBusy = false;
    while (!server.isBusy && !server.waiting.empty()) {
        server.isBusy = Begin(server.waiting.front());
        server.waiting.pop_front();
    }
}

bool CActionUrlSender::Begin(const Request& next)
{
    const std::string answer = "/tmp/ActionUrl" + std::to_string(++m_requests);
    auto* request = TaskAction_CreateNetworkFileAction(answer.c_str(), next.url.c_str());
    request->SetTemporary(true);
    request->SetExtraParam(next.event);
    request->SetSync(false);
    request->SetCallback(this);
    if (TaskAction_ExecAction(request))
        return true;
    TaskAction_DestroyNetworkFileAction(request);
    return false;
}

void CActionUrlSender::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    auto* request = static_cast<NS_TA::CNetworkFileAction*>(action);
    // Never the URL: it may hold a password.
    app_log(MODULE_ACTION_URL, 6, "Action URL of event %d: result %d\n", request->GetExtraParam(),
            request->GetTaskActionErrorType());
    Server& server = m_servers[ServerOf(request->GetFilePathRemote())];
    TaskAction_DestroyNetworkFileAction(request);
    BeginNext(server);
}

int CActionUrlSender::OnStartTimer(msgObject&)
{
    if (!g_bAfterInit || !netIsNetworkReady())
        return 0;
    m_startTimer.KillTimer();
    ActionUR_SendUrl(AU_SETUP_COMPLETED);
    return 0;
}

bool ActionUR_SendUrl(int event) { return ActionUR_SendUrlAndData(event, {}); }

bool ActionUR_SendUrlAndData(int event, const ActionUrlData& data)
{
    const auto* setting = FindRow(kUrls, event);
    if (!g_sender || !g_bAfterInit || !setting)
        return false;
    const std::string url = configParser_GetConfigString(setting->key);
    if (!url.empty())
        g_sender->Send(event, ExpandVariables(url, data));
    return !url.empty();
}

// Start and end

static bool OnKey(int key, bool pressed)
{
    if (pressed && key == PHONE_KEY_OFF_HOOK)
        ActionUR_SendUrl(AU_OFF_HOOK);
    else if (pressed && key == PHONE_KEY_ON_HOOK)
        ActionUR_SendUrl(AU_ON_HOOK);
    return false;                               // does not consume the key
}

bool ActionUr_Init()
{
    if (!g_sender)
        g_sender = new CActionUrlSender;
    inputHook_RegisterKeyPadHookProc(OnKey);
    ActionURI_Start();
    return true;
}

void ActionUr_Final()
{
    inputHook_UnRegisterKeyPadHookProc(OnKey);
    ActionURI_Stop();
}
