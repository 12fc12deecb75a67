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
                   },
                   ToAll(ST_ADVANCED)},
                  {{"load", &HiddenServlet::loadConfig, BY_DEFAULT},
                   {"write", &HiddenServlet::writeConfig, CHANGES | RESTARTS},
                   {"pushXML", &HiddenServlet::pushXML, CHANGES}})
    {
    }

private:
    void StoreMore(HttpRequest* request) override
    {
        const char* reboot = request->getParameter("reboot");
        if (reboot && std::string(reboot) == "true")
            writeConfigOperate(FILE_GLOBAL, "BSFTActive", request, -1);
    }
    int pushXML(HttpRequest* request, HttpResponse* response)
    {
        return response->print(ProcessPushXml(request, true) ? "success" : "failed");
    }
};

extern "C" HttpServlet* createHiddenServlet() { return new HiddenServlet; }
