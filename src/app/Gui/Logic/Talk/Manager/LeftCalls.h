// The calls that the SIP client has, noted for the phoneui that starts after this one was killed. It cannot take them
// up, so it ends them: else the far ends would stay connected to nobody.
#pragma once
#include <string>

class CSessionManager;

class CLeftCalls {
public:
    static void End();                          // what an earlier phoneui has left
    // The talks among them are former calls now, for the history and the keys that call again. Once it has been read.
    static void Log();
    void Note(const CSessionManager& sessions);

private:
    void NoteTalks(const CSessionManager& sessions);

    std::string m_noted, m_talks;
};
