#include "absent.h"

#include "AutopControl.h"

CAutopControl* GetAutopController()
{
    static auto* const autop = new CAutopControl;
    return autop;
}

void CAutopControl::Init(bool launched)
{
    Absent(__func__);
}

void CAutopControl::Exit()
{
    Absent(__func__);
}

void CAutopControl::SetAutopNow(bool now)
{
    Absent(__func__);
}

bool CAutopControl::IsAutopNow()
{
    Absent(__func__);
    return {};
}

bool CAutopControl::WaitingForNetwork()
{
    Absent(__func__);
    return {};
}

void CAutopControl::ReadyRedirect()
{
    Absent(__func__);
}

bool CAutopControl::LaunchAutoP()
{
    Absent(__func__);
    return {};
}

void CAutopControl::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

bool CAutopControl::ReadyToConnect(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CAutopControl::ConnectServer()
{
    Absent(__func__);
    return {};
}

bool CAutopControl::ConnectWithMac(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CAutopControl::ConnectWithCfg(const std::string& url)
{
    Absent(__func__);
    return {};
}

std::string CAutopControl::GetConfigMacFile()
{
    Absent(__func__);
    return {};
}

std::string CAutopControl::GetConfigFileByPhone()
{
    Absent(__func__);
    return {};
}

std::string CAutopControl::PacketCfg(const std::string& url, const std::string& file)
{
    Absent(__func__);
    return {};
}

std::string CAutopControl::PacketRedirectURL() const
{
    Absent(__func__);
    return {};
}

bool CAutopControl::ParseUserName(const std::string& url)
{
    Absent(__func__);
    return {};
}

int ProcessRedirectMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}
