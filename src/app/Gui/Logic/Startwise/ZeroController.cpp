/*
 * Chooses the wizard's next page from the current page and soft key, and decides when provisioning
 * takes over. Waiting, redirects and launching are left to the shared CAutopControl.
 * SetZeroLaunched has to come before Enter, which reads the state it sets up. A key press goes
 * through EnterNextStage, where special cases are tried before the table of transitions. If the
 * network settings have changed, provisioning takes a detour through a reboot and a stored flag.
 */
#include "ZeroController.h"
#include "AutopControl.h"
#include "BaseUI.h"
#include "FeatureUI.h"
#include "ResetAndRebootController.h"
#include "configParser.h"
#include "startwise.h"
#include "startwiseui.h"
#include "trace.h"

// Looked up at each use instead of being stored, because ExitAutop may delete the object.
static CAutopControl& Autop() { return *GetAutopController(); }

CZeroController* CZeroController::GetInstance()
{
    // Created at the first use and kept until the process ends.
    static auto* const controller = new CZeroController;
    return controller;
}

bool CZeroController::IsDue()
{
    // One reason is enough, so a pending redirect or a provisioning run resumed after a reboot
    // starts the wizard even if ForbidZeroSwitch forbids it.
    return configParser_GetConfigInt("RedirectEnable") == 1 || CAutopControl::IsAutopNow() || IsZeroEnable();
}

bool CZeroController::IsZeroEnable() { return configParser_GetConfigInt("ForbidZeroSwitch") == 0; }

void CZeroController::SetZeroLaunched(bool launched)
{
    m_bZeroLaunched = launched;
    Autop().Init(launched);
}

// Has to be called before "next" on the login page, since the transfer started there uses these
// values.
void CZeroController::SetRedirectData(const std::string& user, const std::string& password)
{
    Autop().SetUserName(user);
    Autop().SetPassword(password);
}

void CZeroController::Exit()
{
    Autop().Exit();
    m_bZeroLaunched = false;
    // Read after Autop().Exit(), which leaves the reboot flag alone. A restart is offered only if
    // the network has changed and provisioning doesn't reboot the phone anyway.
    if (GetNetworkChangeObjectInstance()->GetNetworkChangeFlag() && !Autop().IsRebootByAutop())
        SettingUI_OfferRestart();
}

void CZeroController::Enter()
{
    app_log(MODULE_WIZARD, 6, "Zero enter\n");
    // Checked before IsZeroEnable, so unattended provisioning goes ahead even where the wizard's
    // pages are forbidden.
    if (Autop().IsRedirectEnable() || CAutopControl::IsAutopNow()) {
        Autop().WaitingForNetwork();
    } else if (m_bZeroLaunched && !IsZeroEnable()) {
        app_log(MODULE_WIZARD, 6, "zero is forbided\n");
        // Applies only to a launched wizard; if it was opened otherwise, the main page appears
        // despite the setting.
        Startwise_Destroy();
    } else {
        Startwise_OpenDlg(ZERO_MAIN);
    }
}

// From page to page

void CZeroController::EnterNextStage(const std::string& page, const std::string& action)
{
    // After a key press, neither the timer nor a network message may change the page behind the
    // user's back.
    Autop().StopWaiting();
    if (DoSpecialCheck(page, action))
        return;
    app_log(MODULE_WIZARD, 6, "[Zero]::EnterPage[ current page = %s, softkey action = %s ]\n", page.c_str(),
            action.c_str());
    EnterPage(GetNextPage(page, action));
}

// Looks for the first row that matches both texts. A pair that isn't listed leads to the main
// page, so an unknown action never leaves the user without a page.
std::string CZeroController::GetNextPage(const std::string& page, const std::string& action)
{
    static constexpr struct { const char *page, *action, *next; } kTransitions[] = {
        {ZERO_MAIN,           "next",   ZERO_NETWORK},
        {ZERO_MAIN,           "status", ZERO_STATUS},
        {ZERO_NETWORK,        "next",   ZERO_AUTO_PROVISION},
        {ZERO_NETWORK,        "back",   ZERO_MAIN},
        {ZERO_STATUS,         "back",   ZERO_MAIN},
        {ZERO_AUTO_PROVISION, "next",   ZERO_UPDATING},
        {ZERO_AUTO_PROVISION, "back",   ZERO_NETWORK},
    };
    for (const auto& way : kTransitions)
        if (page == way.page && action == way.action)
            return way.next;
    return ZERO_MAIN;
}

void CZeroController::EnterPage(const std::string& page)
{
    app_log(MODULE_WIZARD, 6, "[Zero]::EnterPage[ next page is = %s ]\n", page.c_str());
    constexpr int kInWizard = 1;
    // This page is a settings page shared with the wizard; it is created differently and told that
    // it runs inside the wizard.
    if (page == ZERO_AUTO_PROVISION)
        BaseUI_CreateSubPage("auto_provision", kInWizard);
    else
        Startwise_OpenDlg(page);
}

bool CZeroController::DoSpecialCheck(const std::string& page, const std::string& action)
{
    // Comes first because with a redirect "next" on the network page starts provisioning, where
    // the table would lead to ZERO_AUTO_PROVISION.
    if (ProcessRedirectAction(page, action))
        return true;
    if (page != ZERO_AUTO_PROVISION || action != "next")
        return false;
    app_log(MODULE_WIZARD, 6, "special check, current page = %s, softkey action = %s\n", page.c_str(), action.c_str());
    Provision();
    return true;
}

bool CZeroController::ProcessRedirectAction(const std::string& page, const std::string& action)
{
    // Returning false hands the key back to the normal rules, here and for pairs not listed below.
    if (!Autop().IsRedirectEnable())
        return false;
    app_log(MODULE_WIZARD_SCREENS, 6, "CRedirectController special check, current page = %s, softkey action = %s\n",
            page.c_str(), action.c_str());
    if (page == ZERO_REDIRECTOR_CONFIG && action == "next") {
        Autop().ReadyRedirect();
    } else if (page == ZERO_NETWORK && action == "next") {
        Provision();
    } else if (page == ZERO_NETWORK && action == "back") {
        // With a redirect, Enter has skipped the main page, so going back closes the wizard.
        Startwise_Destroy();
    } else {
        return false;
    }
    return true;
}

// Changed network settings need a reboot first; otherwise the wait for an address starts at once.
void CZeroController::Provision()
{
    if (GetNetworkChangeObjectInstance()->GetNetworkChangeFlag())
        ProcessReboot();
    else
        Autop().WaitingForNetwork();
}

void CZeroController::ProcessReboot()
{
    app_log(MODULE_WIZARD, 6, "network is changed, need reboot\n");
    // Stored before the reboot, so that IsDue and Enter find it after the start and continue with
    // provisioning.
    CAutopControl::SetAutopNow(true);
    if (NS_SETTING::CResetAndRebootController::GetInstance()->RebootNow(1))
        EnterPage(ZERO_REBOOTING);
}
