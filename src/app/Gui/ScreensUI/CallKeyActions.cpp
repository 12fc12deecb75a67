#include "CallKeyActions.h"
#include <string>
#include "InputHook.h"
#include "TalkFace.h"
#include "TalkScreenData.h"
#include "TalkSoftKeys.h"
#include "TalkUI.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"

static struct {                                 // about the session in front
    int session = -1, caller = -1;
    int heard = -1;                             // session that hears the user, in front or not; -1: none
    CPressAction end;                           // hangs up that session, else the one in front
    int entry = -1;                             // DIAL_TYPE, while a number is being entered
    bool isLineOpen = true, rings = false, completesTransfer = false;
    int joins = 1;                              // parties that the conference key would join; 0: not possible
    std::string state;                          // what the call keys would do, such as "5 hold"; "": no call
} g_front;

static std::string StateOf(const DataLogic2UI& front)
{
    if (front.iSessionID == -1 || front.strDlgName == "CDlgFinishedUI")
        return "";
    const auto* talk = front.pData.As<DataTalking2UI>();
    const char* const step = front.waitsForAnswer             ? " answer"
                             : front.pData.As<DataConnect>()  ? " wait for"
                             : talk && IsTransferring(*talk)  ? " take back"
                             : IsOnHold(front)                ? " resume" : " hold";
    return std::to_string(front.iSessionID) + step;
}

void callKeyActions_Update(const DataLogic2UI& front)
{
    const auto* dial = front.pData.As<DataDial>();
    const auto* talk = front.pData.As<DataTalking2UI>();
    g_front.session = front.iSessionID;
    g_front.caller = front.caller;
    g_front.heard = front.heard == -1 && !IsOnHold(front) ? front.iSessionID : front.heard;
    g_front.end = EndAction(front.heard == -1 ? front.iSessionID : front.heard, front);
    g_front.entry = dial && !front.waitsForAnswer ? int(dial->eDialType) : -1;
    g_front.isLineOpen = !dial || dial->isLineOpen;
    g_front.rings = front.waitsForAnswer;
    g_front.joins = talk ? talk->m_bAllowConf + talk->m_bAllowSwap : 1;
    g_front.completesTransfer = CompletesTransfer(front);
    g_front.state = StateOf(front);
    callKeyActions_Refresh();
}

static std::string Typed() { return g_front.entry == -1 ? "" : talkUI_GetInputContent(); }

static CPressAction HeadsetAction()
{
    if (g_front.rings)
        return AnswerAction(g_front.caller);
    return "moves the voice from " + std::to_string(voice_GetCurrentChannel());
}

static CPressAction SpeakerAction()
{
    if (g_front.session == -1)
        return CPressAction("opens a line");
    const bool isOn = voice_GetHandfreeStatus() && !voice_GetHandsetStatus() && g_front.isLineOpen &&
                      voice_GetCurrentChannel() != CHANNEL_GROUP;
    if (isOn && g_front.heard != -1 && !g_front.rings)
        return g_front.end;
    const bool takesCaller = g_front.entry != -1 && !isOn && Typed().empty() && g_front.caller != -1;
    return takesCaller ? AnswerAction(g_front.caller) : HeadsetAction();
}

// "" while there is no party: no call, or no number has been entered.
static std::string CallAction()
{
    const std::string typed = Typed();
    const bool begins = g_front.entry == DIAL_TYPE_NORMAL || g_front.entry == DIAL_TYPE_PREDIAL;
    return g_front.state.empty() || (begins && typed.empty())
               ? "" : g_front.state + " " + std::to_string(g_front.entry) + " " + typed;
}

void callKeyActions_Refresh()
{
    const std::string call = CallAction();
    const bool isCovered = !call.empty() && !UIManager_IsInTalk();          // then the call's key only shows the call
    const struct {
        int key;
        CPressAction action;
    } actions[] = {
        {PHONE_KEY_HOLD, call},
        {PHONE_KEY_CONFERENCE, call + std::to_string(g_front.joins)},
        {PHONE_KEY_REDIAL, call},
        {PHONE_KEY_TRANSFER, g_front.completesTransfer ? "put through" : call},
        {PHONE_KEY_PROGRAMMABLE, isCovered ? call + " covered" : call},
        {PHONE_KEY_HANDFREE, SpeakerAction()},
        {PHONE_KEY_HEADSET, HeadsetAction()},
        {PHONE_KEY_EHS_CLOSE, g_front.end},
        {PHONE_KEY_MUTE, talkLogic_GetMuteStatus() ? CPressAction(std::to_string(g_front.heard) + " unmute")
                                                   : CPressAction("mute", CPressAction::HARMLESS)},
    };
    for (const auto& row : actions)
        inputHook_GuardOf(row.key).SetAction(row.action);
}
