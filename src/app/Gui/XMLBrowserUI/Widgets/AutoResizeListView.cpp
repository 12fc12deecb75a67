#include "absent.h"

#include "AutoResizeListView.h"

AutoResizeListView::AutoResizeListView(int itemWidth, QWidget* parent)
{
    Absent(__func__);
}

void AutoResizeListView::SetViewData(const std::list<LabDisplayData>& lines, bool clear)
{
    Absent(__func__);
}

void AutoResizeListView::SetViewData(const std::list<StatusItem>& lines, bool clear)
{
    Absent(__func__);
}

void AutoResizeListView::SetViewData(const std::list<LineData*>& lines, bool clear)
{
    Absent(__func__);
}

void AutoResizeListView::ClearListData()
{
    Absent(__func__);
}

void AutoResizeListView::SetItemFixWidth(int width)
{
    Absent(__func__);
}

void AutoResizeListView::SetLabMinimumHeight(int height)
{
    Absent(__func__);
}

void AutoResizeListView::ShowThePartLabByHeight(int height)
{
    Absent(__func__);
}

void AutoResizeListView::ResetLabPosByHeight(int pageHeight)
{
    Absent(__func__);
}

void AutoResizeListView::SetLabStyle(const LabDisplayData& line, AutoResizeLab* label)
{
    Absent(__func__);
}

void AutoResizeListView::ResetItemWidth(int width)
{
    Absent(__func__);
}
