// The addresses that the phone listens to for pages.
#include <cstdlib>
#include "CallFunctions.h"
#include "DeviceLib.h"
#include "MulticastPage.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

// The slot number is also the priority of a page and its call ID, so slots begin at 1, and 0 is
// left for no match and for the page sent.
constexpr int kSlots = 10;

static std::string PortOf(const std::string& address) { return address.substr(address.find(':') + 1); }

bool CMulticastPage::BeMulticastIP(const std::string& text)
{
    const size_t colon = text.find(':');
    if (colon == std::string::npos)
        return false;
    const std::string ip = text.substr(0, colon), port = text.substr(colon + 1);
    const int network = atoi(ip.c_str());
    // 224 to 239 is the range of IPv4 multicast in the first number. The limit of five digits
    // keeps atoi within int before the value is compared.
    return netIsValidIP(ip.c_str()) && network >= 224 && network <= 239 && !port.empty() && port.size() <= 5 &&
           IsAllDigit(port) && atoi(port.c_str()) <= 65535;
}

void CMulticastPage::InitListenInfo()
{
    if (!netIsNetworkReady())
        return;
    m_codec = configParser_GetConfigString("PayloadType").substr(0, sizeof(PAGING_PARAM_T::codec) - 1);
    const int priority = configParser_GetConfigInt("ReceivePriority");
    // A value out of range counts as 0, and then no page interrupts an ordinary call.
    m_receivePriority = priority >= 0 && priority <= kSlots ? priority : 0;
    m_receiveActive = configParser_GetConfigInt("ReceiveActive") != 0;
    for (int slot = 1; slot <= kSlots; ++slot)
        ChangeListen(slot);
}

// If several slots have the same port, the first one counts.
void CMulticastPage::ChangeListen(int slot)
{
    const std::string key = "ListenAddress" + std::to_string(slot);
    const RECPage_Info page{slot, configParser_GetConfigString(key + "Label"),
                            configParser_GetConfigString(key + "IPAddress")};
    const RECPage_Info* former = GetPageById(slot);
    // Comes before the check of the new address, so a slot that was cleared stops listening.
    if (former && former->strAddress != page.strAddress)
        RemoveListen(*former);
    if (!BeMulticastIP(page.strAddress))
        return;
    RECPage_Info* samePort = ExistInList(page.strAddress);
    if (samePort && samePort->iId < slot)
        return;
    // Same address in this slot or a higher one: the entry is changed in place, and the library
    // goes on listening without a break. Slot 2 takes over the entry of slot 5 in this way.
    if (samePort && samePort->strAddress == page.strAddress) {
        *samePort = page;
        return;
    }
    if (samePort)
        RemoveListen(*samePort);
    AddListen(page);
}

PAGING_PARAM_T CMulticastPage::GetPageInfo(const RECPage_Info& page)
{
    PAGING_PARAM_T block{};
    block.direction = 1;
    setText(block.remoteIP, page.strAddress.substr(0, page.strAddress.find(':')));
    block.remotePort = atoi(PortOf(page.strAddress).c_str());
    return block;
}

void CMulticastPage::AddListen(const RECPage_Info& page)
{
    PAGING_PARAM_T block = GetPageInfo(page);
    // m_listened holds just the addresses that the library has accepted, so a refused slot is
    // tried again by the next InitListenInfo.
    if (paging_add_listen(&block) == 0)
        m_listened.push_back(page);
    else
        app_log(MODULE_TALK, 4, "[TALK] Cannot listen for pages on %s\n", page.strAddress.c_str());
}

void CMulticastPage::RemoveListen(const RECPage_Info& page)
{
    // The entry must still be in m_listened for BreakOffCallInPage, which finds the priority of
    // the address there.
    PAGING_PARAM_T block = GetPageInfo(page);
    // Ends a page that is playing, since nothing would report its end. If the phone listens again, it hears the rest.
    BreakOffCallInPage(block);
    paging_remove_listen(&block);
    // Copies the ID because page may refer to the entry being removed, as in OnNetworkChange.
    m_listened.remove_if([id = page.iId](const RECPage_Info& other) { return other.iId == id; });
}

void CMulticastPage::OnNetworkChange(bool ready)
{
    if (ready)
        InitListenInfo();
    // Ends because RemoveListen takes the entry off the list whatever the library returns.
    while (!ready && !m_listened.empty())
        RemoveListen(m_listened.front());
}

RECPage_Info* CMulticastPage::ExistInList(const std::string& address)
{
    for (RECPage_Info& page : m_listened)
        if (PortOf(page.strAddress) == PortOf(address))
            return &page;
    return nullptr;
}

int CMulticastPage::GetPriorityByIP(const std::string& ip, int port) const
{
    const std::string address = ip + ":" + std::to_string(port);
    for (const RECPage_Info& page : m_listened)
        if (page.strAddress == address)
            return page.iId;
    return 0;
}

const RECPage_Info* CMulticastPage::GetPageById(int id) const
{
    for (const RECPage_Info& page : m_listened)
        if (page.iId == id)
            return &page;
    return nullptr;
}
