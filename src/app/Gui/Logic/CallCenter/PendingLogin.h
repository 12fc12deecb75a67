// A log-in that the server has yet to answer. Its page has closed by then, so the user is told when it has failed. GUI
// thread.
#pragma once
#include <string>
#include <utility>
#include "TalkScreenData.h"
#include "TalkUI.h"

constexpr char kLoginRefused[] = "The login was refused.";

class CPendingLogin {
public:
    void Start() { m_isPending = true; }
    void Cancel() { m_isPending = false; }
    void End(const std::string& failure)        // "" when he is in
    {
        if (!std::exchange(m_isPending, false) || failure.empty())
            return;
        Error_Info news{-1, failure};
        talkUI_UpdateErrorInfo(news);
    }

private:
    bool m_isPending = false;
};
