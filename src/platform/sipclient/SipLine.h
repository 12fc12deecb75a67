// One line of the SIP client and the requests that the phone sends to its thread.
#pragma once
#include <atomic>
#include <list>
#include "SipThread.h"
#include "threadTimer.h"

constexpr int kSipLines = 7, kPstnLine = -2;

class CSipLine final : public CSipThread {
public:
    CSipLine(int line, CCallTable& calls, chThreadLocal& server);
    ~CSipLine() override;

    int Line() const { return m_line; }
    bool ShouldRegister() const;                // when the program starts
    void Register();

    // Sets how late the far end answers requests of this kind, in ms, or kNever. False for an unknown kind.
    static constexpr int kNever = -1;
    static bool DelayAnswers(const std::string& request, int ms);

private:
    struct DelayedRequest {
        explicit DelayedRequest(msgObject& from)
            : msg(from.id, from.wParam, from.lParam, from.GetExtraSize(), from.GetExtraData()) {}
        msgObject msg;
        IntervalTimer timer;
    };

    int Handle(msgObject& msg) override;
    int Answer(msgObject& msg);
    bool IsDelayed(msgObject& msg);

    void OnRegister(msgObject& msg);
    int OnConfigChange(msgObject& msg);
    void OnBeforeReboot(msgObject& msg);
    int OnTimer(msgObject& msg);
    void OnInvite(msgObject& msg);
    void OnAccept(msgObject& msg);
    int OnEndCall(msgObject& msg);
    int OnHold(msgObject& msg);
    int OnTransfer(msgObject& msg);
    int OnConference(msgObject& msg);
    int OnConferenceAdd(msgObject& msg);
    void OnTextMessage(msgObject& msg);
    void OnSeizeLine(msgObject& msg);
    void OnAgent(msgObject& msg);
    void OnHoteling(msgObject& msg);
    void OnQuit(msgObject& msg);

    void TellState(int state, const std::string& info = {});
    int Setting(const char* accountKey) const;

    const int m_line;
    chThreadLocal& m_server;
    std::atomic<bool> m_registered{false};
    IntervalTimer m_reboot;
    std::list<DelayedRequest> m_delayedRequests;    // in the order of their arrival
    int m_agentState = 0;                       // as in PHONE_MSG_ACD_STATUS_UPDATE; 0: logged out
    bool m_hasGuest = false;
};
