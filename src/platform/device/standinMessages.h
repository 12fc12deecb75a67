// Messages of the programs that stand in for outside ones. Each is a line in the record:
//   sip < app_sipClient0 0x40003 7 1 "sip:200@pbx"     received
//   sip > 0xA0006 7 0 [1124]                           posted to phoneui
//   sip > 0xA000D 1000 0 [1200] = 1                    sent to phoneui, with its reply
#pragma once
#include <cstdint>
#include <string>
#include "MessageTable.h"

// A thread of such a program.
class CStandinThread : public chThreadLocal {
public:
    CStandinThread(const char* program, const char* name) : chThreadLocal(name), m_program(program), m_name(name) {}
    int TryThreadMessage(msgObject& msg) final;

    void RunOnThisThread();                     // on the calling thread, until TM_QUIT

protected:
    virtual int Handle(msgObject& msg) = 0;

    void Post(uint32_t id, int wParam, int lParam, const std::string& data = {}) const;
    int Send(uint32_t id, int wParam, int lParam, const std::string& data = {}) const;      // the phone's reply

private:
    std::string m_program, m_name;
};

inline std::string WithNul(const std::string& text) { return text + '\0'; }

template <class Record>
std::string BytesOf(const Record& record)
{
    return std::string(reinterpret_cast<const char*>(&record), sizeof record);
}
