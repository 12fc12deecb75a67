/*
 * Offers the wizard to the rest of the program as plain functions that forward to the single
 * CZeroController; zero_Enter passes on the launch state first, because entering depends on it.
 */
#include "startwise.h"
#include "ZeroController.h"

static CZeroController& Wizard() { return *CZeroController::GetInstance(); }

bool zero_IsDue() { return CZeroController::IsDue(); }
void zero_Enter(bool bLaunched)
{
    Wizard().SetZeroLaunched(bLaunched);
    Wizard().Enter();
}
void zero_EnterNextStage(const std::string& page, const std::string& action) { Wizard().EnterNextStage(page, action); }
void zero_SetRedirectData(const std::string& user, const std::string& password)
{
    Wizard().SetRedirectData(user, password);
}
void zero_Exit() { Wizard().Exit(); }
