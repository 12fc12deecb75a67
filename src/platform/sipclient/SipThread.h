// A thread of the SIP client, and what it tells the phone about calls.
#pragma once
#include "CallTable.h"
#include "standinMessages.h"

class CSipThread : public CStandinThread {
protected:
    CSipThread(const std::string& name, CCallTable& calls) : CStandinThread("sip", name.c_str()), m_calls(calls) {}

    void Establish(const Call& call);
    void Fail(const Call& call, int status, const std::string& reason);
    void Finish(const Call& call, const std::string& reason = {});

    CCallTable& m_calls;
};

// The setting [sip] KEY.
std::string SipSetting(const char* key, const char* fallback);

// "486 Busy Here"
struct SipStatus {
    explicit SipStatus(const std::string& text);
    int code = 0;
    std::string reason;
};
