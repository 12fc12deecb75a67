// Keys with a web address.
#include "DssKeyKinds.h"
#include "RunningAction.h"
#include "callcore.h"
#include "jobrunner.h"
#include "threadTimer.h"
#include "trace.h"

// Requests the address, and shows the result by the key's lamp.
class CDssKeyURL : public CDssKey, public NS_TA::CTaskActionCallbackBase {
public:
    // Refuses a press while the last result is still shown, or when the key has no address. True
    // means that a request was started, not that it succeeded: the outcome arrives later in
    // OnTaskActionCallback.
    bool OnKeyPress() override
    {
        if (GetValue().empty() || m_result.IsRunning())
            return false;
        auto* request =
            TaskAction_CreateNetworkFileAction("/tmp/DsskeyURL.txt", TaskAction_WholeUrl(GetValue()).c_str());
        if (!request)
            return false;
        request->SetCheckUrl(true);
        m_request = NS_TA::StartAction<NS_TA::CTaskAction>(request, this);
        return m_request != nullptr;
    }

    void OnTaskActionCallback(NS_TA::CTaskAction* action) override
    {
        constexpr int kResultTime = 5000, kFlashTime = 300;     // ms
        const NS_TA::TaskActionErrorType answer = action->GetTaskActionErrorType();
        app_log(MODULE_KEYS, 6, "URL key %d: answer %d\n", GetDsskeyID(), answer);
        // The answer is read before this, as the action is not touched once m_request has let go
        // of it.
        m_request.reset();
        m_result.Start(kResultTime);
        SetURLState(answer == NS_TA::TA_SUCCESS);
        // Neither success nor TA_URL_NOT_OK is an unclear answer: the lamp starts red, and OnTimer
        // swaps its colour every 300 ms, about 16 times within the 5 s.
        if (!m_green && answer != NS_TA::TA_URL_NOT_OK)
            m_flash.Start(kFlashTime);
    }

    bool OnTimer(uintptr_t timer) override
    {
        if (m_flash.Is(timer)) {
            SetURLState(!m_green);
            return true;
        }
        if (!m_result.Is(timer))
            return false;
        // Both timers must stop here: a running m_result would go on blocking OnKeyPress, and
        // m_flash would light the lamp again after it is turned off.
        m_result.Cancel();
        m_flash.Cancel();
        SetLight(KEY_LIGHT_OFF);
        return true;
    }

private:
    void SetURLState(bool green)
    {
        m_green = green;
        SetLight(green ? KEY_LIGHT_GREEN_FLASH2 : KEY_LIGHT_RED_FLASH2, kFeatureLevel);
    }

    NS_TA::RunningAction<NS_TA::CTaskAction> m_request;
    bool m_green = false;                       // the lamp's colour; alternates after an unclear answer
    IntervalTimer m_result, m_flash;            // presses are ignored while m_result runs
};

// The server at this address records the call in focus.
class CDssKeyURLRecord : public CDssKey {
public:
    bool OnKeyPress() override
    {
        // An empty address fails before the call logic is asked; the absolute index tells it which
        // key was pressed.
        return !GetValue().empty() && talkLogic_Record(GetKeyInfo().GetAbsoluteIndex(), DSSKEY_URLRECORD);
    }
};

DssKeyKinds urlKeyKinds()
{
    return {
        {DSSKEY_URL,       "URL",        newDssKey<CDssKeyURL>},
        {DSSKEY_URLRECORD, "URL Record", newDssKey<CDssKeyURLRecord>},
    };
}
