#include "absent.h"

#include "BaseLabel.h"

CBaseLabel::CBaseLabel(QWidget* parent)
{
    Absent(__func__);
}

void CBaseLabel::UpdateDiaplay()
{
    Absent(__func__);
}

void CBaseLabel::ClearDisplay()
{
    Absent(__func__);
}

int CBaseLabel::GetTextHeight(const QString& text) const
{
    Absent(__func__);
    return {};
}

int CBaseLabel::GetAutoResizeHeight()
{
    Absent(__func__);
    return {};
}

void CBaseLabel::mousePressEvent(QMouseEvent* event)
{
    Absent(__func__);
}

void CBaseLabel::mouseReleaseEvent(QMouseEvent* event)
{
    Absent(__func__);
}

void CBaseLabel::Init()
{
    Absent(__func__);
}
