// A list of the open calls, in case phoneui crashes. The next phoneui cannot take them over, so it ends them: otherwise
// the far ends would stay connected to nobody.
#pragma once
#include <string>

class CSessionManager;

class COrphanedCalls {
public:
    static void End();                          // the calls of a phoneui that has crashed
    // Adds the answered calls to the call log, for the history, redial and call return. Call after the log was loaded.
    static void Log();
    void Save(const CSessionManager& sessions);

private:
    void SaveAnswered(const CSessionManager& sessions);

    std::string m_savedCalls, m_savedAnswered;
};
