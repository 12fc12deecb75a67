#include "absent.h"

#include "XMLBrowserUIFrame.h"

CXMLBrowserUIFrame::CXMLBrowserUIFrame(QWidget* parent)
{
    Absent(__func__);
}

CXMLBrowserUIFrame::~CXMLBrowserUIFrame()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::UpdateUI(const XMLLogicToUIData& data)
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::ClearData()
{
    Absent(__func__);
}

CUIRegionBase* CXMLBrowserUIFrame::CreateUIByType(XML_ELEMENT_TYPE kind)
{
    Absent(__func__);
    return {};
}

const VNVector<SoftkeyParam>* CXMLBrowserUIFrame::GetCurrentUISoftkey() const
{
    Absent(__func__);
    return {};
}

void CXMLBrowserUIFrame::OnSoftkeyBtnClick(const SoftkeyParam& key)
{
    Absent(__func__);
}

bool CXMLBrowserUIFrame::MyKeypadHook(int key, bool pressed)
{
    Absent(__func__);
    return {};
}

bool CXMLBrowserUIFrame::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

void CXMLBrowserUIFrame::OnRegionAction(REGION_ACTION_TYPE action)
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::OnQuitTimerTimeOut()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::ReSetTimer(int seconds)
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::RestartTimer(int seconds)
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::StopTimer()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::OnClickSoftKeySubmit()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::OnClickSoftKeyDot()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::OnClickSoftKeyBackSpace()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::OnClickSoftKeyNextSpace()
{
    Absent(__func__);
}

void CXMLBrowserUIFrame::OnClickSoftKeyChangeIME()
{
    Absent(__func__);
}
