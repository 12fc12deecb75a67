#include "RoutineState.h"
#include "FindRow.h"
#include "Routines/AutoRedialRoutine.h"
#include "Routines/BLAConnectingRoutine.h"
#include "Routines/NetworkConfConnectRoutine.h"
#include "Routines/NetworkConfRoutine.h"
#include "Routines/ParkNotifyRoutine.h"
#include "Routines/PreRetrieveParkRoutine.h"
#include "Routines/PreTranRoutine.h"
#include "Routines/PredialRoutine.h"
#include "Routines/RecallRoutine.h"
#include "Routines/RingbackRoutine.h"

namespace {
struct StateRow {
    ROUTINE_STATE id;
    const char* name;
    const char* dialog;
    CBaseRoutine* (*create)();
};

CBaseRoutine* None() { return nullptr; }
template <class Routine> CBaseRoutine* Make() { return new Routine; }

const StateRow kStates[] = {
    {ROUTINE_UNKNOWN,       "Unknown",      "",                 None},
    {ROUTINE_PREDIAL,       "Predial",      "CDlgDialingUI",    Make<CPredialRoutine>},
    {ROUTINE_DIALING,       "Dialing",      "CDlgDialingUI",    Make<CDialRoutine>},
    {ROUTINE_PRETRAN,       "PreTran",      "CDlgDialingUI",    Make<CPreTranRoutine>},
    {ROUTINE_CONNECTING,    "Connecting",   "CDlgConnectUI",    Make<CConnectingRoutine>},
    {ROUTINE_RINGBACK,      "Ringback",     "CDlgConnectUI",    Make<CRingbackRoutine>},
    {ROUTINE_RINGING,       "Ringing",      "CDlgRingingUI",    Make<CRingingRoutine>},
    {ROUTINE_TALKING,       "Talking",      "CDlgTalkingUI",    Make<CTalkRoutine>},
    {ROUTINE_FINISHED,      "Finished",     "CDlgFinishedUI",   Make<CFinishedRoutine>},
    {ROUTINE_CONNECT_CONF,  "Connect-Conf", "",                 None},
    {ROUTINE_NETWORK_CONF,  "NetworkConf",  "CDlgConnectUI",    Make<CNetworkConfConnectRoutine>},
    {ROUTINE_ATS_CONF,      "ATSConf",      "CDlgTalkingUI",    Make<CNetworkConfRoutine>},
    {ROUTINE_BLA_CONNECT,   "BLAConnect",   "CDlgConnectUI",    Make<CBLAConnectingRoutine>},
    {ROUTINE_AUTO_REDIAL,   "AutoRedial",   "CDlgFinishedUI",   Make<CAutoRedialRoutine>},
    {ROUTINE_RECALL,        "Recall",       "CDlgRingingUI",    Make<CRecallRoutine>},
    {ROUTINE_RETRIEVE_PARK, "RetrievePark", "CDlgDialingUI",    Make<CPreRetrieveParkRoutine>},
    {ROUTINE_PARK_NOTIFY,   "ParkNotify",   "CDlgParkNotifyUI", Make<CParkNotifyRoutine>},
    {ROUTINE_DIAL_SCREEN,   "",             "CDlgDialingUI",    None},
};

const StateRow& RowOf(ROUTINE_STATE state)
{
    static const StateRow other{ROUTINE_UNKNOWN, "", "", None};
    const StateRow* row = FindRow(kStates, state);
    return row ? *row : other;
}
}

const char* GetRoutineName(ROUTINE_STATE state) { return RowOf(state).name; }
const char* GetDlgNameByRoutineState(ROUTINE_STATE state) { return RowOf(state).dialog; }
CBaseRoutine* GetRoutineByState(ROUTINE_STATE state) { return RowOf(state).create(); }
