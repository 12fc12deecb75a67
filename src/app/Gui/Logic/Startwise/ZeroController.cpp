#include "absent.h"

#include "AutopControl.h"
#include "ZeroController.h"

CZeroController* CZeroController::GetInstance()
{
    static auto* const wizard = new CZeroController(*GetAutopController());
    return wizard;
}

void CZeroController::Enter()
{
    Absent(__func__);
}

void CZeroController::EnterNextStage(const std::string& page, const std::string& action)
{
    Absent(__func__);
}

void CZeroController::SetRedirectData(const std::string& user, const std::string& password)
{
    Absent(__func__);
}

void CZeroController::Exit()
{
    Absent(__func__);
}

bool CZeroController::IsZeroEnable()
{
    Absent(__func__);
    return {};
}

void CZeroController::SetZeroLaunched(bool launched)
{
    Absent(__func__);
}

std::string CZeroController::GetNextPage(const std::string& page, const std::string& action)
{
    Absent(__func__);
    return {};
}

void CZeroController::EnterPage(const std::string& page)
{
    Absent(__func__);
}

bool CZeroController::DoSpecialCheck(const std::string& page, const std::string& action)
{
    Absent(__func__);
    return {};
}

bool CZeroController::ProcessRedirectAction(const std::string& page, const std::string& action)
{
    Absent(__func__);
    return {};
}

bool CZeroController::ProcessRedirect()
{
    Absent(__func__);
    return {};
}

void CZeroController::ProcessReboot()
{
    Absent(__func__);
}
