#include "absent.h"

#include "XMLInputFrame.h"

CXMLInputFrame::CXMLInputFrame()
{
    Absent(__func__);
}

void CXMLInputFrame::AddItem(const std::list<InputField*>& fields)
{
    Absent(__func__);
}

int CXMLInputFrame::GetItemIndex() const
{
    Absent(__func__);
    return {};
}

XBPageData CXMLInputFrame::GetLineEditValue() const
{
    Absent(__func__);
    return {};
}

void CXMLInputFrame::keyPressEvent(QKeyEvent* event)
{
    Absent(__func__);
}

bool CXMLInputFrame::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

void CXMLInputFrame::showEvent(QShowEvent* event)
{
    Absent(__func__);
}

void CXMLInputFrame::SetLineEditByInputField(const InputField& field, QLineEdit* edit)
{
    Absent(__func__);
}

void CXMLInputFrame::MoveDown()
{
    Absent(__func__);
}

void CXMLInputFrame::MoveUp()
{
    Absent(__func__);
}

DlgInput::DlgInput(QWidget* parent)
{
    Absent(__func__);
}

bool DlgInput::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}
