// The calls of all lines. Any thread.
#pragma once
#include <map>
#include <mutex>
#include <optional>
#include <string>

struct Party {
    std::string number, host, name;
};

enum class CallState { CALLING, RINGING, TALKING };

struct Call {
    int id;
    int line;
    Party farEnd;
    CallState state;
    int count;                                  // consecutive number of the call, from 1
};

class CCallTable {
public:
    Call Enter(int id, int line, const Party& farEnd, CallState state);
    Call EnterNew(int line, const Party& farEnd, CallState state);      // with an id of its own, from 1000 up
    std::optional<Call> Find(int id) const;
    std::optional<Call> Newest() const;
    bool Talk(int id);                          // false: already talking, or no such call
    bool Drop(int id);                          // false: no such call

private:
    mutable std::mutex m_mutex;
    std::map<int, Call> m_calls;
    int m_count = 0;
    int m_nextId = 1000;
};
