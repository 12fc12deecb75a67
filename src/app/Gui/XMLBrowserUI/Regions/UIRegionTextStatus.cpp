#include "UIRegionTextStatus.h"
#include "Widgets/AutoResizeListView.h"

constexpr int kIconSize = 28;

CUIRegionTextStatus::CUIRegionTextStatus() : m_list(new AutoResizeListView(this))
{
    m_list->SetRowHeight(0);
    m_list->SetLabMinimumHeight(kIconSize);
    SetWrapText(true);
}

void CUIRegionTextStatus::Update(const XBData* data)
{
    const auto* status = dynamic_cast<const XBStatusData*>(data);
    if (!status)
        return;
    SetWrapText(false);
    SetStatusFrameGeometry(geometry());
    std::list<StatusItem> lines;
    for (const StatusItem& item : status->items)
        lines.push_back(item);
    m_list->SetViewData(lines, true);
    m_list->ShowThePartLabByHeight(height());
}

void CUIRegionTextStatus::SetWrapText(bool wrap) { m_list->SetWrapWord(wrap); }

void CUIRegionTextStatus::SetStatusFrameGeometry(const QRect& rect)
{
    if (!rect.isValid())
        return;
    setGeometry(rect);
    m_list->setGeometry(0, 0, rect.width(), rect.height());
    m_list->SetItemFixWidth(rect.width());
}

void CUIRegionTextStatus::showEvent(QShowEvent*) { m_list->ShowThePartLabByHeight(height()); }
