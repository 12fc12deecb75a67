// Rings by the text of a call's Alert-Info. A ring is stored as its place in the list, from 1; 0 is the default ring.
#pragma once
#include <string>
#include <vector>

constexpr int kAlertRings = 10;
std::string AlertKey(int kind, const char* what);       // the setting with its "Text" or its "Ringer"
std::string AlertRingValue(const std::string& ring);    // as stored: "Config:bell.wav"; others are the default ring

// While a ring comes or goes, the others move in the list. Each kind of call keeps its own.
class CAlertRingKeeper {
public:
    CAlertRingKeeper();
    CAlertRingKeeper(const CAlertRingKeeper&) = delete;
    ~CAlertRingKeeper();

private:
    std::vector<std::string> m_rings;
};
