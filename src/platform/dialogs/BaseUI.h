// Opens pages by name.
#pragma once
#include <string>

struct SubMenuData
{
    std::string action;                // "OpenSubPage(auto_provision)" or the bare page name
    int         pageMode = 0;
    const void* extraData = nullptr;
};

void BaseUI_RegisterDlgClass();

// The page is the dialog class of that name; its SetData gets the request, valid during the call. A name without a
// class opens a plain page that shows name and mode. Returns 1, or 0 without a name.
int  BaseUI_CreateSubPage(const SubMenuData& request);
int  BaseUI_CreateSubPage(const std::string& pageName, int pageMode);

class CNetworkChangeObject             // whether the start-up wizard has changed the network, since the phone started
{
public:
    void SetNetworkChangeFlag(bool changed) { m_changed = changed; }
    bool GetNetworkChangeFlag() const { return m_changed; }
private:
    bool m_changed = false;
};
CNetworkChangeObject* GetNetworkChangeObjectInstance();
