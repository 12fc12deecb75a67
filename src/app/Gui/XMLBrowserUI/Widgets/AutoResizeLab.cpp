#include "absent.h"

#include "AutoResizeLab.h"

AutoResizeLab::AutoResizeLab(int width, int rowHeight, QWidget* parent)
{
    Absent(__func__);
}

void AutoResizeLab::SetLabText(const QString& text)
{
    Absent(__func__);
}

void AutoResizeLab::SetFixWidth(int width)
{
    Absent(__func__);
}

void AutoResizeLab::SetCellRowHeight(int height)
{
    Absent(__func__);
}

void AutoResizeLab::SetMinimumHeight(int height)
{
    Absent(__func__);
}

void AutoResizeLab::OpenAutoResize(bool on)
{
    Absent(__func__);
}

void AutoResizeLab::SetIconPath(const std::string& path)
{
    Absent(__func__);
}

void AutoResizeLab::SetDrawIcon(bool on)
{
    Absent(__func__);
}

void AutoResizeLab::ResetSetTextByHeight(int height)
{
    Absent(__func__);
}

int AutoResizeLab::CountTextHeight(const QString& text) const
{
    Absent(__func__);
    return {};
}

int AutoResizeLab::FontlineSpacing() const
{
    Absent(__func__);
    return {};
}

int AutoResizeLab::GetFirstRowHeight() const
{
    Absent(__func__);
    return {};
}

void AutoResizeLab::paintEvent(QPaintEvent* event)
{
    Absent(__func__);
}
