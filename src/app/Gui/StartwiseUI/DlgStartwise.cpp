#include "absent.h"

#include "DlgStartwise.h"

CDlgStartwise::CDlgStartwise()
{
    Absent(__func__);
}

void CDlgStartwise::SetPageType(const std::string& page)
{
    Absent(__func__);
}

void CDlgStartwise::Init()
{
    Absent(__func__);
}

void CDlgStartwise::Uninit()
{
    Absent(__func__);
}

void CDlgStartwise::SetData(void* data)
{
    Absent(__func__);
}

void CDlgStartwise::OnReturnToIdle()
{
    Absent(__func__);
}

bool CDlgStartwise::OnAction(const QString& action)
{
    Absent(__func__);
    return {};
}

bool CDlgStartwise::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

ZeroPageType CDlgStartwise::ActionToType(const std::string& page)
{
    Absent(__func__);
    return {};
}

void CDlgStartwise::RefreshPage()
{
    Absent(__func__);
}

void CDlgStartwise::UpdateTitle()
{
    Absent(__func__);
}

void CDlgStartwise::SetSoftkeyData()
{
    Absent(__func__);
}

void CDlgStartwise::StartRemain()
{
    Absent(__func__);
}

void CDlgStartwise::OnRemainTimeOut()
{
    Absent(__func__);
}

void CDlgStartwise::DelayOperator(DELAY_OPERATOR_TYPE type)
{
    Absent(__func__);
}

void CDlgStartwise::OnDelayOperator()
{
    Absent(__func__);
}
