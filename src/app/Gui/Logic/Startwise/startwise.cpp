#include "startwise.h"
#include "ZeroController.h"

static CZeroController& wizard() { return *CZeroController::GetInstance(); }

bool zero_IsDue() { return CZeroController::IsDue(); }
void zero_Enter(bool bLaunched)
{
    wizard().SetZeroLaunched(bLaunched);
    wizard().Enter();
}
void zero_EnterNextStage(const std::string& page, const std::string& action) { wizard().EnterNextStage(page, action); }
void zero_SetRedirectData(const std::string& user, const std::string& password)
{
    wizard().SetRedirectData(user, password);
}
void zero_Exit() { wizard().Exit(); }
