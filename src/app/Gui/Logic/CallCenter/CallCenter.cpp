/*
 * Tracks the state of the call-centre agent and sends the agent's requests through the SIP client
 * of the first account with ACD switched on. A request leaves g_status alone; the state follows
 * when a report arrives as a message and passes through SetStatus, which tells the rest of the
 * program. Get_ACDType chooses the way out: type 1 sends plain ACD messages, type 2 sends XML
 * documents and also allows the INFO requests at the end.
 */
#include "CallCenter.h"
#include <utility>
#include "FindAccount.h"
#include "FindRow.h"
#include "TalkUI.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

// The agent's state, as the server reports it

static ACD_STATUS g_status = ACD_STATUS_LOGGED_OUT;

// The range is checked before the cast, so a number such as 9 from a message never becomes a
// state. A repeated state ends at the exchange, and listeners hear of real changes only.
static void SetStatus(intptr_t status, const std::string& reason)
{
    if (status < ACD_STATUS_LOGGED_OUT || status > ACD_STATUS_WRAP_UP)
        return;
    if (std::exchange(g_status, ACD_STATUS(status)) == status)
        return;
    app_log(MODULE_CALL_CENTER, 6, "The agent's state is %d now, %s\n", g_status, reason.c_str());
    // The size includes the terminating null.
    EtlMsgHandler_NotifyAppEx(false, ACD_STATUS_CHANGED, ACD_GetAccountId(), status, int(reason.size() + 1),
                              reason.c_str());
}

static int OnSipReport(msgObject& msg)
{
    SetStatus(msg.lParam, "");
    return 0;
}

static int OnServerEvent(msgObject& msg)
{
    // Other lines may send this event too; theirs must not change the agent's state.
    if (int(msg.wParam) == ACD_GetAccountId())
        SetStatus(msg.lParam, textOf(msg));
    return 0;
}

// The library has no init function: it registers its handlers on first use.
static void Listen()
{
    // Being static, the handlers are registered once and stay for the rest of the run.
    static const CMessageHandlers messages{
        {PHONE_MSG_ACD_STATUS_UPDATE, PHONE_MSG_ACD_STATUS_UPDATE, OnSipReport},
        {ACD_STATUS_FROM_SERVER,      ACD_STATUS_FROM_SERVER,      OnServerEvent},
    };
}

// Searches anew at each call, so a changed setting counts at once. Most functions here come
// through this one, which is how the handlers get registered.
int ACD_GetAccountId()
{
    Listen();
    return FindAccount(&CAccount::GetACDSwitch);
}

bool CallCenter_IsACDOn() { return ACD_GetAccountId() != -1; }
// Without an ACD account the answer is logged out, whatever state was last stored.
ACD_STATUS ACD_GetAcdStatus() { return CallCenter_IsACDOn() ? g_status : ACD_STATUS_LOGGED_OUT; }

// 0 without an ACD account, 2 if EnableACDBroadsoft is set, otherwise 1.
int Get_ACDType()
{
    if (!CallCenter_IsACDOn())
        return 0;
    return configParser_GetConfigInt("EnableACDBroadsoft") != 0 ? 2 : 1;
}

bool ACD_ProcessAfterLogin()
{
    if (!CallCenter_IsACDOn())
        return false;
    // A state that the server has already reported is kept; only a logged-out agent becomes
    // unavailable.
    if (g_status == ACD_STATUS_LOGGED_OUT)
        SetStatus(ACD_STATUS_UNAVAILABLE, "");
    return true;
}

void ACD_Sync_On()
{
    Listen();
    // Once the setting is on, further calls do not broadcast a change again.
    if (configParser_GetConfigInt("BroadsoftFeatureKeySync") != 0)
        return;
    configParser_SetConfigInt("BroadsoftFeatureKeySync", 1);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_FEATURE_SYNC, 0);
}

// Requests

static std::string AgentStateDocument(ACD_ACTION action)
{
    // Each action that ACD_ReqChangeACDStatus lets through needs a row, since the result of
    // FindRow is used directly.
    static constexpr struct { ACD_ACTION id; const char* state; } kStates[] = {
        {ACD_ACTION_LOGGED_ON,  "loggedOn"},  {ACD_ACTION_READY,              "ready"},
        {ACD_ACTION_LOGGED_OFF, "loggedOff"}, {ACD_ACTION_NOT_READY,          "notReady"},
        {ACD_ACTION_WORKING_AFTER_CALL, "workingAfterCall"},
    };
    return std::string(R"(<?xml version="1.0" encoding="ISO-8859-1"?>)"
                       R"(<SetAgentState xmlns="http://www.ecma-international.org/standards/ecma-323/csta/ed3">)"
                       "<device/><requestedAgentState>") +
           FindRow(kStates, action)->state + "</requestedAgentState></SetAgentState>";
}

// Returns 0 if there is no ACD account or the action is out of range. Success means that the
// request was handed to the SIP client, not that the server agreed.
int ACD_ReqChangeACDStatus(ACD_ACTION action)
{
    const int id = ACD_GetAccountId();
    const CAccount* account = acc_GetAccountByAccountID(id);
    if (!account || action < ACD_ACTION_LOGGED_ON || action > ACD_ACTION_WORKING_AFTER_CALL)
        return 0;
    if (Get_ACDType() == 1)
        return account->PostSIPClientThreadMsg(SIP_REQ_ACD, id, action);
    const std::string text = AgentStateDocument(action);
    // The document goes without its terminating null, unlike the text in SendInfo.
    const int size = int(text.size());
    return account->PostSIPClientThreadMsgEx(SIP_REQ_FEATURE_SYNC, id, size, size, text.data());
}

int ACD_ReqLogin() { return ACD_ReqChangeACDStatus(ACD_ACTION_LOGGED_ON); }

// What a BroadWorks server offers

bool CallCenter_IsCallInfoOn() { return Get_ACDType() == 2; }
bool CallCenter_IsTraceOn() { return Get_ACDType() == 2; }
bool CallCenter_IsDispCodeOn() { return Get_ACDType() == 2; }
bool CallCenter_IsEmergencyEscalationOn() { return Get_ACDType() == 2; }

// Sends one line of text about a call, for type 2 only. The user sees the confirmation only after
// the message has been posted; otherwise the result is 0 and nothing is shown.
static int SendInfo(int callId, const std::string& text)
{
    constexpr int kCallCenter = 6;
    const CAccount* account = acc_GetAccountByAccountID(ACD_GetAccountId());
    if (!account || Get_ACDType() != 2 ||
        !account->PostSIPClientThreadMsgEx(SIP_REQ_INFO, callId, kCallCenter, int(text.size() + 1), text.c_str()))
        return 0;
    talkUI_TellHere("Sent to the call centre");
    return 1;
}

int CallCenter_OriginatedTrace(int callId) { return SendInfo(callId, "OriginatedTrace"); }

int CallCenter_SendDispCode(const std::string& code, int callId) { return SendInfo(callId, "DispositionCode=" + code); }

int CallCenter_EmergencyEscalation(const std::string& supervisor, int callId)
{
    return SendInfo(callId, "EmergencyEscalation=" + supervisor);
}

bool CallCenter_IsEnableQueueStatusLightOn() { return false; }
ACD_QueueStatus ACD_GetQueueStatus() { return {}; }
