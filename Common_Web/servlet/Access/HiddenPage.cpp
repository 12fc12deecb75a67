#include "PageTools.h"
#include "RemoteActions.h"
#include "WebPage.h"

class HiddenServlet final : public WebPage {
public:
    HiddenServlet()
        : WebPage({"hidden", "hidden",
                   {
                       {"ForwardForbidden"},
                       {"DndForbidden"},
                       {"EnableAlwaysSetFWD"},
                       {"AutoRefuseTime"},
                       {"ToneStrategy"},
                       {"HoldTranDelay"},
                       {"HangUpAfterSuccessTrans"},
                       {"ForceToPlayBusytone"},
                       {"BeChangeSec183to180"},
                       {"AutoReleaseLineBySrv"},
                       {"ContactDisplayFirst"},
                       {"IsBLFPickupOnlySendCode"},
                       {"ForbidBLFFWDIncoming"},
                       {"SubscribeIntercom"},
                       {"IntercomLedEnable"},
                       {"BLfNotifyType"},
                       {"GroupListenInTalkingEnable"},
                       {"ResumeAfterTran"},
                       {"BSFTActive", nullptr, PageSetting::COMPUTED},         // takes effect after a restart
                   },
                   ToAll(ST_ADVANCED)},
                  {{"load", &HiddenServlet::loadConfig, BY_DEFAULT},
                   {"write", &HiddenServlet::writeConfig, CHANGES | RESTARTS},
                   {"pushXML", &HiddenServlet::pushXML, CHANGES}})
    {
    }

private:
    NewValues ComputeValues(HttpRequest* request) override
    {
        if (FieldOf(request, "reboot") != "true")
            return {};
        return {{"BSFTActive", ChangedText(request, "BSFTActive", nullptr)}};
    }
    int pushXML(HttpRequest* request, HttpResponse* response)
    {
        return response->print(ProcessPushXml(request, true) ? "success" : "failed");
    }
};

extern "C" HttpServlet* createHiddenServlet() { return new HiddenServlet; }
