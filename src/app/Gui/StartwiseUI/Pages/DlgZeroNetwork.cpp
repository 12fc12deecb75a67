#include "absent.h"

#include "DlgZeroNetwork.h"

CDlgZeroNetwork::CDlgZeroNetwork(QWidget* parent)
{
    Absent(__func__);
}

void CDlgZeroNetwork::Init()
{
    Absent(__func__);
}

bool CDlgZeroNetwork::IsStatusChanged() const
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork::CheckInputData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork::SaveNetworkData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetwork::DoReLayout(CBaseDialog* page, int row)
{
    Absent(__func__);
}

void CDlgZeroNetwork::DoFocusChanged(int row)
{
    Absent(__func__);
}

void CDlgZeroNetwork::SetErrorFocus(QLineEdit* edit)
{
    Absent(__func__);
}
