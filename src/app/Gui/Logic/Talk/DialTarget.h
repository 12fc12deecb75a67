// A party to call. Its number belongs to a line: on another server the same number may be somebody else.
#pragma once
#include <string>

class CAccount;

struct DialTarget {
    std::string strNumber{}, strName{};
    int account = -1;                           // line of the number; -1: the calling line, or one that was deleted
    std::string server{};                       // the number's server, used if its line is unknown
    bool operator==(const DialTarget& other) const;
};

// The far end of a call on this line, or of a former call on the line that had this user and server then.
DialTarget PartyOfCall(const std::string& number, const std::string& name, int account);
DialTarget PartyOfCall(const std::string& number, const std::string& name, const std::string& lineUser,
                       const std::string& lineServer);

// The line on which to call the party: the first that works of the party's own line, one of its server, `other`, and
// any other line. May be null.
CAccount* LineFor(const DialTarget& party, CAccount* other = nullptr);
// The party's number as dialled on this line: "302@pbx" when the party has another server.
std::string NumberOn(const CAccount* line, const DialTarget& party);
bool IsSameParty(const DialTarget& a, const DialTarget& b);     // as far as their lines are known
