// Rings by the text of a call's Alert-Info. A ring is stored as its place in the list, from 1; 0 is the default ring.
#pragma once
#include <string>
#include <vector>

constexpr int kAlertRings = 10;
std::string AlertKey(int kind, const char* what);       // the setting of this kind of call; what: "Text" or "Ringer"
std::string AlertRingValue(const std::string& ring);    // the number to store for "Config:bell.wav"; unknown: 0

// Adding or deleting a ring file shifts the numbers of the others. Create this before, so that each kind of call keeps
// its ring: the destructor stores the new numbers.
class CAlertRingKeeper {
public:
    CAlertRingKeeper();
    CAlertRingKeeper(const CAlertRingKeeper&) = delete;
    ~CAlertRingKeeper();

private:
    std::vector<std::string> m_rings;
};
