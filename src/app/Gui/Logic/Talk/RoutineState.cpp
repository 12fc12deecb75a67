#include "RoutineState.h"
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
    ROUTINE_STATE state;
    const char* name;
    const char* dialog;
    CBaseRoutine* (*create)();
};

CBaseRoutine* none() { return nullptr; }
template <class Routine> CBaseRoutine* make() { return new Routine; }

const StateRow kStates[] = {
    {ROUTINE_UNKNOWN,       "Unknown",      "",                 none},
    {ROUTINE_PREDIAL,       "Predial",      "CDlgDialingUI",    make<CPredialRoutine>},
    {ROUTINE_DIALING,       "Dialing",      "CDlgDialingUI",    make<CDialRoutine>},
    {ROUTINE_PRETRAN,       "PreTran",      "CDlgDialingUI",    make<CPreTranRoutine>},
    {ROUTINE_CONNECTING,    "Connecting",   "CDlgConnectUI",    make<CConnectingRoutine>},
    {ROUTINE_RINGBACK,      "Ringback",     "CDlgConnectUI",    make<CRingbackRoutine>},
    {ROUTINE_RINGING,       "Ringing",      "CDlgRingingUI",    make<CRingingRoutine>},
    {ROUTINE_TALKING,       "Talking",      "CDlgTalkingUI",    make<CTalkRoutine>},
    {ROUTINE_FINISHED,      "Finished",     "CDlgFinishedUI",   make<CFinishedRoutine>},
    {ROUTINE_CONNECT_CONF,  "Connect-Conf", "",                 none},
    {ROUTINE_NETWORK_CONF,  "NetworkConf",  "CDlgConnectUI",    make<CNetworkConfConnectRoutine>},
    {ROUTINE_ATS_CONF,      "ATSConf",      "CDlgTalkingUI",    make<CNetworkConfRoutine>},
    {ROUTINE_BLA_CONNECT,   "BLAConnect",   "CDlgConnectUI",    make<CBLAConnectingRoutine>},
    {ROUTINE_AUTO_REDIAL,   "AutoRedial",   "CDlgFinishedUI",   make<CAutoRedialRoutine>},
    {ROUTINE_RECALL,        "Recall",       "CDlgRingingUI",    make<CRecallRoutine>},
    {ROUTINE_RETRIEVE_PARK, "RetrievePark", "CDlgDialingUI",    make<CPreRetrieveParkRoutine>},
    {ROUTINE_PARK_NOTIFY,   "ParkNotify",   "CDlgParkNotifyUI", make<CParkNotifyRoutine>},
    {ROUTINE_DIAL_SCREEN,   "",             "CDlgDialingUI",    none},
};

const StateRow& rowOf(ROUTINE_STATE state)
{
    static const StateRow other{ROUTINE_UNKNOWN, "", "", none};
    for (const StateRow& row : kStates)
        if (row.state == state)
            return row;
    return other;
}
}

const char* GetRoutineName(ROUTINE_STATE state) { return rowOf(state).name; }
const char* GetDlgNameByRoutineState(ROUTINE_STATE state) { return rowOf(state).dialog; }
CBaseRoutine* GetRoutineByState(ROUTINE_STATE state) { return rowOf(state).create(); }
