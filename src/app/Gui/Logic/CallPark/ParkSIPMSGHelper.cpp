#include "ParkSIPMSGHelper.h"
#include <pugixml.hpp>
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

// "sip:2001@pbx" is 2001; any other text stays as it is.
static std::string NumberOf(const std::string& identity)
{
    const size_t sip = identity.find("sip:"), at = identity.find('@', sip);
    if (sip == std::string::npos || at == std::string::npos)
        return identity;
    return identity.substr(sip + 4, at - sip - 4);
}

void ParkSIPMSGHelper::ProcessParkSIPMsg(msgObject& msg)
{
    if (!configParser_GetConfigInt("CallParkVisualNotifySwitch") || !configParser_GetConfigInt("BSFTActive"))
        return;
    pugi::xml_document document;
    const std::string body = textOf(msg);
    if (!body.empty() && !document.load_buffer(body.data(), body.size()))
        return;                                 // truncated, so it is ignored
    const pugi::xml_node identity =
        document.document_element().child("callpark").child("parked").child("identity");
    const std::string number = NumberOf(identity.child_value()), display = identity.attribute("display").value();
    const bool isParked = !number.empty();
    app_log(MODULE_PARKING, 6, "msg.wParam = %d,bEnable = %d\n", static_cast<int>(msg.wParam), isParked);
    const std::string data = number + '\0' + display + '\0';
    EtlMsgHandler_NotifyAppEx(false, CALLPARK_NOTIFY, msg.wParam, isParked, static_cast<int>(data.size()), data.data());
}
