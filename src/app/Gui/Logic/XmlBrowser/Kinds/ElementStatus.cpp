#include <pugixml.hpp>
#include <cstdlib>
#include "ElementKinds.h"
#include "Elements.h"
#include "IdleScreenUI.h"
#include "ObjectReader.h"
#include "threadTimer.h"
#include "trace.h"

static int ReadTimeout(const pugi::xml_node& object, int usual)
{
    const std::string text = NS_XB::ReadAttribute(object, "Timeout");
    const int seconds = atoi(text.c_str());
    return text == "0" || (seconds >= 1 && seconds <= 3600) ? seconds : usual;
}

static StatusItem ReadMessage(const pugi::xml_node& node, const std::string& sessionId)
{
    StatusItem message;
    NS_XB::ReadLineStyle(node, message);
    message.text = NS_XB::ReadDisplayText(node);
    message.account = NS_XB::ReadAttribute(node, "Account");
    message.iconPath = NS_XB::ReadWord<const char*>(node, "Icon",
                                                    {{"Forward", "/phone/resource/xml_pic/FWD-Icon.png"},
                                                     {"DND", "/phone/resource/xml_pic/DND.png"},
                                                     {"Message", "/phone/resource/xml_pic/TextMessage.png"},
                                                     {"Note", "/phone/resource/xml_pic/note.png"},
                                                     {"Warning", "/phone/resource/xml_pic/warning.png"},
                                                     {"", ""}},
                                                    "");
    message.sessionId = sessionId;
    return message;
}

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    constexpr int kMaxItems = 10;
    auto status = std::make_unique<XBStatusData>();
    StatusAttr& attr = status->attr;
    attr.beep = NS_XB::ReadSwitch(object, "Beep", true);
    attr.wrapList = NS_XB::ReadSwitch(object, "wrapList", true);
    attr.timeout = ReadTimeout(object, attr.timeout);
    attr.sessionId = NS_XB::ReadAttribute(object, "SessionID");
    for (const pugi::xml_node& node : object.children("Message")) {
        const StatusItem message = ReadMessage(node, attr.sessionId);
        if (!message.text.empty() && status->items.size() < kMaxItems)
            status->items.Add(message);
    }
    return status;
}

const ElementKind kStatusKind{XML_STATUS, "Status", Parse, newElement<CElementStatus>};

VNList<XBStatusData*> CElementStatus::m_s_listStatus;

bool CElementStatus::AfterCreate()
{
    Announce();
    std::unique_ptr<XBData> data = TakeoutData();
    if (!ReceiveStatusData(static_cast<XBStatusData*>(data.release())))
        return false;
    UpdateStatusView();
    return true;
}

static void Drop(XBStatusData* group)
{
    if (group->attr.timeout > 0)
        stopTimer(group->attr.timeout);
    ReleaseStatusData(group);
}

bool CElementStatus::ReceiveStatusData(XBStatusData* group)
{
    if (!group)
        return false;
    const StatusAttr& attr = group->attr;
    for (auto at = m_s_listStatus.begin(); at != m_s_listStatus.end(); ++at)
        if ((*at)->attr.sessionId == attr.sessionId) {
            app_log(MODULE_XML_BROWSER, 6, "remove status data. sessionId[%s], timeout[%d]\n", attr.sessionId.c_str(),
                    (*at)->attr.timeout);
            Drop(*at);
            m_s_listStatus.erase(at);
            break;
        }
    if (group->items.size() == 0) {
        if (attr.sessionId.empty())
            ReleaseStatusList();
        ReleaseStatusData(group);
        return true;
    }
    if (attr.timeout > 0)
        timerSetThreadTimer(timerIdOf(attr.timeout), attr.timeout * 1000);
    app_log(MODULE_XML_BROWSER, 6, "add status data. sessionId[%s], timeout[%d]\n", attr.sessionId.c_str(),
            attr.timeout);
    m_s_listStatus.push_back(group);
    return true;
}

void CElementStatus::ReleaseStatusList()
{
    app_log(MODULE_XML_BROWSER, 6, "clean status data.\n");
    for (XBStatusData* group : m_s_listStatus)
        Drop(group);
    m_s_listStatus.clear();
}

void CElementStatus::UpdateStatusView()
{
    VNList<CustomNotify> lines;
    for (const XBStatusData* group : m_s_listStatus)
        for (const StatusItem& item : group->items)
            lines.push_back({item.align, item.size, item.color, item.iconPath, item.text, item.account});
    IdleScreenUI_UpdateXMLBrowser(lines);
}

bool CElementStatus::OnTimer(uintptr_t timerId)
{
    for (auto at = m_s_listStatus.begin(); at != m_s_listStatus.end(); ++at)
        if (timerIdOf((*at)->attr.timeout) == timerId) {
            app_log(MODULE_XML_BROWSER, 6, "status timeout. sessionId[%s], timeout[%d]\n",
                    (*at)->attr.sessionId.c_str(), (*at)->attr.timeout);
            Drop(*at);
            m_s_listStatus.erase(at);
            UpdateStatusView();
            return true;
        }
    return false;
}
