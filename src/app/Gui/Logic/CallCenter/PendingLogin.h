// A log-in that the server has yet to answer. Its page closes before the answer, so a message box reports a failure.
// GUI thread.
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
    void End(const std::string& failure)        // "": logged in
    {
        if (!std::exchange(m_isPending, false) || failure.empty())
            return;
        Error_Info news{-1, failure};
        talkUI_UpdateErrorInfo(news);
    }

private:
    bool m_isPending = false;
};
