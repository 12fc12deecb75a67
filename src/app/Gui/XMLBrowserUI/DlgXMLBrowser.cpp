#include "absent.h"

#include "DlgXMLBrowser.h"
#include "XMLObjects.h"

CDlgXMLBrowser::CDlgXMLBrowser()
{
    Absent(__func__);
}

CBaseDialog* CDlgXMLBrowser::CreateInstance()
{
    Absent(__func__);
    return {};
}

void CDlgXMLBrowser::SetData(void* data)
{
    Absent(__func__);
}

void CDlgXMLBrowser::UpdateUI(const XMLLogicToUIData& data)
{
    Absent(__func__);
}

void CDlgXMLBrowser::Init()
{
    Absent(__func__);
}

void CDlgXMLBrowser::Uninit()
{
    Absent(__func__);
}

bool CDlgXMLBrowser::IsShowSoftkey()
{
    Absent(__func__);
    return {};
}

bool CDlgXMLBrowser::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

bool CDlgXMLBrowser::MyKeypadHook(int key, bool pressed)
{
    Absent(__func__);
    return {};
}

std::string CDlgXMLBrowser::ToUISoftkeyAction(const SoftkeyParam& key)
{
    Absent(__func__);
    return {};
}

SoftkeyParam CDlgXMLBrowser::ToLogicSoftkeyAction(const std::string& action)
{
    Absent(__func__);
    return {};
}

void CDlgXMLBrowser::UpdateSoftkey()
{
    Absent(__func__);
}

void CDlgXMLBrowser::OnSoftKeyAction(qSoftButton* button)
{
    Absent(__func__);
}

void CDlgXMLBrowser::OnXBFrameQuit()
{
    Absent(__func__);
}

void CDlgXMLBrowser::resizeEvent(QResizeEvent* event)
{
    Absent(__func__);
}

void CDlgXMLBrowser::InitData()
{
    Absent(__func__);
}

void CDlgXMLBrowser::UpdateSoftkey(const VNVector<SoftkeyParam>& keys)
{
    Absent(__func__);
}

bool XMLKeypadHookCallbackFun(int key, bool pressed)
{
    Absent(__func__);
    return {};
}
