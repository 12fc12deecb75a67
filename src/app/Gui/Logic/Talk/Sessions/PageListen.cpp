// The addresses that the phone listens to for pages.
#include <algorithm>
#include <cstdlib>
#include "CallFunctions.h"
#include "DeviceLib.h"
#include "MulticastPage.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

constexpr int kSlots = 10;

static std::string portOf(const std::string& address) { return address.substr(address.find(':') + 1); }

bool CMulticastPage::BeMulticastIP(const std::string& text)
{
    const size_t colon = text.find(':');
    if (colon == std::string::npos)
        return false;
    const std::string ip = text.substr(0, colon), port = text.substr(colon + 1);
    const int network = atoi(ip.c_str());
    return netIsValidIP(ip.c_str()) && network >= 224 && network <= 239 && !port.empty() && port.size() <= 5
           && IsAllDigit(port) && atoi(port.c_str()) <= 65535;
}

static PAGING_PARAM_T listenBlock(const std::string& address)
{
    PAGING_PARAM_T block{};
    block.direction = 1;
    address.copy(block.remoteIP, std::min(address.find(':'), sizeof(block.remoteIP) - 1));
    block.remotePort = atoi(portOf(address).c_str());
    return block;
}

// Of several slots with one port the first counts.
static std::list<RECPage_Info> configuredPages()
{
    std::list<RECPage_Info> pages;
    for (int slot = 1; slot <= kSlots; ++slot) {
        const std::string key = "ListenAddress" + std::to_string(slot);
        const std::string address = configParser_GetConfigString(key + "IPAddress");
        const auto samePort = [&](const RECPage_Info& page) { return portOf(page.strAddress) == portOf(address); };
        if (CMulticastPage::BeMulticastIP(address) && std::none_of(pages.begin(), pages.end(), samePort))
            pages.push_back({slot, configParser_GetConfigString(key + "Label"), address});
    }
    return pages;
}

static bool contains(const std::list<RECPage_Info>& pages, const std::string& address)
{
    return std::any_of(pages.begin(), pages.end(), [&](const RECPage_Info& p) { return p.strAddress == address; });
}

void CMulticastPage::InitListenInfo()
{
    if (!netIsNetworkReady())
        return;
    m_codec = configParser_GetConfigString("PayloadType").substr(0, sizeof(PAGING_PARAM_T::codec) - 1);
    const int priority = configParser_GetConfigInt("ReceivePriority");
    m_receivePriority = priority >= 0 && priority <= kSlots ? priority : 0;
    m_receiveActive = configParser_GetConfigInt("ReceiveActive") != 0;

    std::list<RECPage_Info> pages = configuredPages();
    for (const RECPage_Info& old : m_listened)
        if (!contains(pages, old.strAddress)) {
            PAGING_PARAM_T block = listenBlock(old.strAddress);
            paging_remove_listen(&block);
        }
    pages.remove_if([this](const RECPage_Info& page) {
        PAGING_PARAM_T block = listenBlock(page.strAddress);
        if (contains(m_listened, page.strAddress) || paging_add_listen(&block) == 0)
            return false;
        app_log(MODULE_TALK, 4, "[TALK] Cannot listen for pages on %s\n", page.strAddress.c_str());
        return true;
    });
    m_listened = pages;
}

void CMulticastPage::OnNetworkChange(bool ready)
{
    if (ready) {
        InitListenInfo();
        return;
    }
    for (const RECPage_Info& page : m_listened) {
        PAGING_PARAM_T block = listenBlock(page.strAddress);
        paging_remove_listen(&block);
    }
    m_listened.clear();
}

const RECPage_Info* CMulticastPage::GetPageByIP(const std::string& address) const
{
    for (const RECPage_Info& page : m_listened)
        if (page.strAddress == address)
            return &page;
    return nullptr;
}
