// Whom to call. A number belongs to a line: on another server the same one may be somebody else.
#pragma once
#include <string>

class CAccount;

struct DialTarget {
    std::string strNumber{}, strName{};
    int account = -1;                           // the number's line; -1: the one that calls, or one that is gone
    std::string server{};                       // that a line had which is gone
    bool operator==(const DialTarget& other) const;
};

// With whom a call is, or was on the line that had this user and server then.
DialTarget PartyOfCall(const std::string& number, const std::string& name, int account);
DialTarget PartyOfCall(const std::string& number, const std::string& name, const std::string& lineUser,
                       const std::string& lineServer);

// The line that calls him: his own, one of its server, the other one, any: the first that works. May be null.
CAccount* LineFor(const DialTarget& party, CAccount* other = nullptr);
// His number, as he is reached from this line: "302@pbx" when it has another server.
std::string NumberOn(const CAccount* line, const DialTarget& party);
bool IsSameParty(const DialTarget& a, const DialTarget& b);     // as far as their lines are known
