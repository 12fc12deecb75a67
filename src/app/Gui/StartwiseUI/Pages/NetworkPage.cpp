/*
 * Common base of the network pages: it creates their input widgets, keeps a list of them, and
 * offers helpers to fill, read and check them. Whatever is made by NewChoice or NewEdit is
 * registered through Own, and the functions that hide widgets or detach the input method work on
 * that list. Pages then show widgets by listing them in rows.
 */
#include "NetworkPage.h"
#include "Language.h"
#include "StyleUI.h"
#include "UIKernel.h"

CNetworkPage::CNetworkPage(QWidget* parent) : CDlgBaseSubPage(parent)
{
    SetPageMode(PAGE_MODE_EMBEDDED);
    hide();
}

// The list holds plain pointers; the page is the Qt parent and deletes the widgets. They start
// hidden until a layout shows them.
template <class Widget> Widget* CNetworkPage::Own(Widget* widget)
{
    widget->hide();
    m_widgets.push_back(widget);
    return widget;
}

void CNetworkPage::ReturnAllEdit()
{
    for (QWidget* widget : m_widgets)
        qReturnEdit(widget);
}

void CNetworkPage::UninstallAllIME()
{
    for (QWidget* widget : m_widgets)
        qUninstallIME(widget);
}

void CNetworkPage::hideWidget()
{
    for (QWidget* widget : m_widgets)
        widget->hide();
}

QComboBox* CNetworkPage::NewChoice()
{
    auto* box = Own(new QComboBox(this));
    SetComboBoxStyle(box);
    return box;
}

void CNetworkPage::AddChoices(QComboBox* box, const std::vector<Choice>& choices)
{
    for (const Choice& choice : choices)
        box->addItem(GetLanguageHelper()->TranslateText(choice.text), choice.value);
    // Adding the first item to an empty box selects it. Clearing the selection keeps that from
    // passing for a loaded value.
    box->setCurrentIndex(-1);
}

QLineEdit* CNetworkPage::NewEdit(const char* inputMethods, EDIT_TYPE longest, bool secret)
{
    auto* edit = Own(new QLineEdit(this));
    SetLineEditStyle(edit);
    qInstallIME(edit, inputMethods);
    CCheckFormat::SetMaxLength(edit, longest);
    if (secret)
        edit->setEchoMode(QLineEdit::Password);
    return edit;
}

QWidgetPair CNetworkPage::Row(const char* label, QWidget* widget) const
{
    return {GetLanguageHelper()->TranslateText(label), widget};
}

// With nothing selected the data is invalid and toInt gives 0, which the pages treat as off or
// DHCP.
int CNetworkPage::GetValue(const QComboBox* box) { return box->currentData().toInt(); }

// A value without an entry leaves the selection as it was.
void CNetworkPage::SetValue(QComboBox* box, int value)
{
    if (const int index = box->findData(value); index >= 0)
        box->setCurrentIndex(index);
}

std::string CNetworkPage::GetText(const QLineEdit* edit) { return edit->text().trimmed().toStdString(); }

// Returns its condition so that calls can be chained with &&. Since info is written on failure
// alone, it describes the first failed check.
bool CNetworkPage::Check(bool valid, const char* message, QLineEdit* edit, InputDataErrorInfo& info)
{
    if (!valid)
        info = {message, edit};
    return valid;
}
