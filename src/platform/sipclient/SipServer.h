// The main thread of the SIP client: it owns the lines and their calls, and simulates the far end as sipctl says.
#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>
#include "SipLine.h"

class CSipServer final : public CSipThread {
public:
    CSipServer();

private:
    using Words = std::vector<std::string>;

    int AfterThreadLaunched() override;
    int Handle(msgObject& msg) override;
    void OnQueryKeys(msgObject& msg);
    void OnControl(msgObject& msg);
    void TellKeys();

    // The commands of sipctl: 1 or the id of a new call; 0 for an unknown line or call.
    int Answer(const Words& words);
    int PickUp(const Words& words);
    int SimulateIncomingCall(const Words& words);
    int Refuse(const Words& words);
    int HangUp(const Words& words);
    int Hold(const Words& words);
    int Refer(const Words& words);
    int SendText(const Words& words);
    int TellVoiceMail(const Words& words);
    int SetKey(const Words& words);
    int TellEvent(const Words& words);
    int Set(const Words& words);
    int Register(const Words& words);
    int DelayAnswers(const Words& words);

    std::optional<Call> FindCall(const std::string& word) const;
    CSipLine* FindLine(const std::string& word) const;

    CCallTable m_table;
    std::vector<std::unique_ptr<CSipLine>> m_lines;
    std::array<uint8_t, 270> m_keys;            // remote states by flat key number
};
