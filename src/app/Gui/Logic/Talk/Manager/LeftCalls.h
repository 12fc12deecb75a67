// The calls that the SIP client has, noted for the phoneui that starts after this one was killed. It cannot take them
// up, so it ends them: else the far ends would stay connected to nobody.
#pragma once
#include <string>

class CSessionManager;

class CLeftCalls {
public:
    static void End();                          // what an earlier phoneui has left
    void Note(const CSessionManager& sessions);

private:
    std::string m_noted;
};
