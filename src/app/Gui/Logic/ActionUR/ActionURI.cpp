#include "ActionURI.h"
#include <algorithm>
#include <cstdlib>
#include <optional>
#include "CallInfo.h"
#include "CommonAPI.h"
#include "UIManager.h"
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

// The web pages append the sender: "&RIP=10.0.0.1&Login=user".
static std::string SenderOf(const std::string& text) { return text.substr(std::min(text.rfind("&RIP="), text.size())); }

static std::string TakeCommand(msgObject& msg)
{
    const std::string text = textOf(msg), sender = SenderOf(text);
    app_log(MODULE_ACTION_URL, 6, "Action URI 0x%x %s\n", msg.id, sender.c_str());
    backlight_RegisterEvent(BACKLIGHT_RESET, true);
    return text.substr(0, text.size() - sender.size());
}

// Returns 1 if the command is accepted, 0 for an unknown key, 403 if it is forbidden. On the phone's pages only the
// administrator may press keys, except call keys: pages do not check the sender's rights, and can do more than the web
// pages allow other users. During an emergency call all keys and calls are forbidden, since nobody outside knows what
// the user needs.
static int CheckCommand(const std::string& text)
{
    const std::string key = ValueOf("key", text);
    if (key == "DNDOn" || key == "DNDOff")
        return 1;
    if (talkLogic_HasEmergencyCall())
        return 403;
    if (!ValueOf("number", text).empty())
        return 1;
    if (!CURIProcesser::IsKey(key))
        return 0;
    const bool isAdmin = SenderOf(text).find("&Login=admin") != std::string::npos;
    const bool actsOnPage = UIManager_IsInPage() && CURIProcesser::UsesPage("Key:" + key);
    return actsOnPage && !isAdmin ? 403 : 1;
}

// Whether to execute the command now. Replies before the command runs, since a key may open a message box that waits
// for the user.
static bool IsPermitted(msgObject& msg)
{
    const bool isPermitted = accessCtr_Process(&msg);
    msg.ReplyMessage(1);                        // also while the user is asked; rejected requests already have a reply
    return isPermitted;
}

static int OnActionUri(msgObject& msg)
{
    if (const int answer = CheckCommand(textOf(msg)); answer != 1) {
        msg.ReplyMessage(answer);
        return 1;
    }
    if (!IsPermitted(msg))
        return 1;
    const std::string text = TakeCommand(msg);
    const std::string number = ValueOf("number", text), key = ValueOf("key", text);
    if (!number.empty())
        talkLogic_CallOut(number, "", -1, nullptr);
    else if (key == "DNDOn")
        dnd_On(acc_GetDefaultAccountID());
    else if (key == "DNDOff")
        dnd_Off(acc_GetDefaultAccountID());
    else
        GetURIProcesserInstance()->ProcessKey(key.c_str());
    return 1;
}

static int OnRedirectCall(msgObject& msg)
{
    if (!IsPermitted(msg))
        return 1;
    const std::string target = ValueOf("redirectcall", TakeCommand(msg));
    const CCallInfo* call = talkLogic_GetIncomingCallInfo();
    if (call && !target.empty())
        talkLogic_DeflectCall(call->m_iCallID, target);
    return 1;
}

static int OnSetPhoneCfg(msgObject& msg)
{
    if (IsPermitted(msg))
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
