// Several calls that the talk screen shows as one entry: the user holds and ends them together.
#pragma once
#include "SingleSession.h"

class CCallGroup : public CBaseSession {
public:
    virtual CBaseSession* GetFirstSub() const = 0;
    virtual void ExitSessionAndSub() = 0;       // closes the group and ends its calls

    bool OnActionEvent(const DataUI2Logic& action) override;
    bool ProcessChannelKey(int key) override;
    bool ProcessBeforeCallOut(const std::string&, CAccount*) override { return HoldSession(true); }
    bool IsTalkSession() override { return true; }
    bool IsInHold() override;

protected:
    CCallGroup(CTalklogicManager& core, SESSION_STATE state, const char* dialog);
    // The line key holds or resumes the group; after a hold it opens a dial screen on the line. Other call keys end the
    // group. Emergency calls are protected from all this (CSingleSession::IsProtectedFrom).
    bool UseOwnKey(const CDssKeyBindSession& key, int line);
};
