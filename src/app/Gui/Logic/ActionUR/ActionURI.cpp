#include "ActionURI.h"
#include <cstdlib>
#include <optional>
#include "CallInfo.h"
#include "CommonAPI.h"
#include "URIProcesser.h"
#include "WholeFile.h"
#include "awaymode.h"
#include "callcore.h"
#include "etlMsgHandler.h"
#include "lines.h"
#include "messageData.h"
#include "phonekit.h"
#include "screenglow.h"
#include "trace.h"

// Of "number=1%2B2&x=y" the "number" is "1+2". Empty when the text does not begin with this name.
static std::string ValueOf(const std::string& name, const std::string& text)
{
    if (text.compare(0, name.size() + 1, name + "=") != 0)
        return {};
    const size_t value = name.size() + 1;
    return CommonAPI_UnescapeUrl(text.substr(value, text.find('&', value) - value));
}

// The web pages add the client's address.
static std::string TakeCommand(msgObject& msg)
{
    const std::string text = textOf(msg);
    const size_t address = text.rfind("&RIP=");
    const std::string sender = address == text.npos ? "" : text.substr(address + 1);
    app_log(MODULE_ACTION_URL, 6, "Action URI 0x%x %s\n", msg.id, sender.c_str());
    backlight_RegisterEvent(BACKLIGHT_RESET, true);
    return text.substr(0, address);
}

static bool IsKnown(const std::string& command)
{
    const std::string key = ValueOf("key", command);
    return !ValueOf("number", command).empty() || key == "DNDOn" || key == "DNDOff" || CURIProcesser::IsKey(key);
}

static int OnActionUri(msgObject& msg)
{
    msg.ReplyMessage(IsKnown(textOf(msg)));     // first, for a key may open a box that waits for the user
    if (!accessCtr_Process(&msg))
        return 1;
    const std::string text = TakeCommand(msg);
    const std::string number = ValueOf("number", text), key = ValueOf("key", text);
    if (!number.empty())
        talkLogic_CallOut(number, "", -1, nullptr);
    else if (key == "DNDOn")
        dnd_On(acc_GetDefaultAccountID());
    else if (key == "DNDOff")
        dnd_Off(acc_GetDefaultAccountID());
    else if (!key.empty())
        GetURIProcesserInstance()->ProcessKey(key.c_str());
    else
        app_log(MODULE_ACTION_URL, 4, "An action URI that the phone does not know\n");
    return 1;
}

static int OnRedirectCall(msgObject& msg)
{
    if (!accessCtr_Process(&msg))
        return 1;
    const std::string target = ValueOf("redirectcall", TakeCommand(msg));
    const CCallInfo* call = talkLogic_GetIncomingCallInfo();
    if (call && !target.empty())
        talkLogic_DeflectCall(call->m_iCallID, target);
    return 1;
}

static int OnSetPhoneCfg(msgObject& msg)
{
    if (accessCtr_Process(&msg))
        fwd_SetPhoneCfg(TakeCommand(msg).c_str());
    return 1;
}

static int OnExportPhoneCfg(msgObject& msg)
{
    const std::string account = ValueOf("account", TakeCommand(msg));
    ETL_StringHelper::chReferenceStringT<char> report;
    const bool written = fwd_GetFwdInfo(report, account.empty() ? acc_GetDefaultAccountID() : atoi(account.c_str())) &&
                         ReplaceFile("/tmp/phonecfg.ini", std::string(report));
    msg.ReplyMessage(written);
    return 1;
}

static std::optional<CMessageHandlers> g_messages;

void ActionURI_Start()
{
    g_messages.emplace({
        MessageRow{PHONE_MSG_ACTION_URI,      PHONE_MSG_ACTION_URI,      OnActionUri},
        MessageRow{PHONE_MSG_REDIRECT_CALL,   PHONE_MSG_REDIRECT_CALL,   OnRedirectCall},
        MessageRow{PHONE_MSG_SETPHONE_CFG,    PHONE_MSG_SETPHONE_CFG,    OnSetPhoneCfg},
        MessageRow{PHONE_MSG_EXPORT_PHONECFG, PHONE_MSG_EXPORT_PHONECFG, OnExportPhoneCfg},
    });
}

void ActionURI_Stop() { g_messages.reset(); }
