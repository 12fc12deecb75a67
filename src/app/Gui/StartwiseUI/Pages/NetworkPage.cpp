#include "absent.h"

#include "NetworkPage.h"

CNetworkPage::CNetworkPage(QWidget* parent)
{
    Absent(__func__);
}

void CNetworkPage::ReturnAllEdit()
{
    Absent(__func__);
}

void CNetworkPage::UninstallAllIME()
{
    Absent(__func__);
}

void CNetworkPage::hideWidget()
{
    Absent(__func__);
}

QComboBox* CNetworkPage::NewChoice()
{
    Absent(__func__);
    return {};
}

void CNetworkPage::AddChoices(QComboBox* box, const std::vector<Choice>& choices)
{
    Absent(__func__);
}

QLineEdit* CNetworkPage::NewEdit(const char* inputMethods, EDIT_TYPE longest, bool secret)
{
    Absent(__func__);
    return {};
}

QWidgetPair CNetworkPage::Row(const char* label, QWidget* widget) const
{
    Absent(__func__);
    return {};
}

int CNetworkPage::GetValue(const QComboBox* box)
{
    Absent(__func__);
    return {};
}

void CNetworkPage::SetValue(QComboBox* box, int value)
{
    Absent(__func__);
}

std::string CNetworkPage::GetText(const QLineEdit* edit)
{
    Absent(__func__);
    return {};
}

bool CNetworkPage::Check(bool valid, const char* message, QLineEdit* edit, InputDataErrorInfo& info)
{
    Absent(__func__);
    return {};
}
