#include "AutoResizeListView.h"
#include "AutoResizeLab.h"
#include "StyleUI.h"
#include "Theme.h"
#include "TypeTables.h"
#include "UIKernel.h"

AutoResizeListView::AutoResizeListView(int itemWidth, QWidget* parent) : QFrame(parent), m_itemWidth(itemWidth) {}

static LabDisplayData LineOf(const LineStyle& style, const std::string& text, const std::string& icon)
{
    return {TypeToFontPointSize(style.size), TypeToColor(style.color), TypeToAlignmentFlag(style.align), text, icon};
}

void AutoResizeListView::SetViewData(const std::list<StatusItem>& items, bool clear)
{
    std::list<LabDisplayData> lines;
    for (const StatusItem& item : items)
        lines.push_back(LineOf(item, item.text, item.iconPath));
    SetViewData(lines, clear);
}

void AutoResizeListView::SetViewData(const std::list<LineData*>& items, bool clear)
{
    std::list<LabDisplayData> lines;
    for (const LineData* item : items)
        if (item)
            lines.push_back(LineOf(*item, item->text, ""));
    SetViewData(lines, clear);
}

void AutoResizeListView::SetViewData(const std::list<LabDisplayData>& lines, bool clear)
{
    if (clear)
        ClearListData();
    while (m_labels.size() > lines.size()) {
        delete m_labels.back();
        m_labels.pop_back();
    }
    while (m_labels.size() < lines.size())
        m_labels.push_back(new AutoResizeLab(m_itemWidth, m_rowHeight, this));
    int y = 0;
    auto label = m_labels.begin();
    for (const LabDisplayData& line : lines) {
        SetLabStyle(line, *label);
        (*label)->move(0, y);
        (*label)->show();
        y += (*label++)->height();
    }
    resize(width(), y);
}

void AutoResizeListView::ClearListData()
{
    for (AutoResizeLab* label : m_labels)
        delete label;
    m_labels.clear();
}

void AutoResizeListView::SetLabStyle(const LabDisplayData& line, AutoResizeLab* label)
{
    if (!label)
        return;
    QPalette colors = palette();
    colors.setColor(QPalette::WindowText, theme::Readable(line.color, colors.color(QPalette::Window)));
    label->setPalette(colors);
    label->setAlignment(Qt::Alignment(line.alignment) | Qt::AlignVCenter);
    label->setFont(MakeUIFont(line.pointSize, 50));
    label->setContentsMargins(theme::kMargin, 0, theme::kMargin, 0);
    label->setWordWrap(m_wrapWord);
    label->SetMinimumHeight(m_minimumHeight);
    label->SetIconPath(line.iconPath);
    label->SetDrawIcon(!line.iconPath.empty());
    label->SetLabText(toQString(line.text));
}

void AutoResizeListView::SetItemFixWidth(int width)
{
    if (width <= 0 || width == m_itemWidth)
        return;
    m_itemWidth = width;
    ResetItemWidth(width);
}

void AutoResizeListView::ResetItemWidth(int width)
{
    for (AutoResizeLab* label : m_labels)
        label->resize(width, label->height());
}

void AutoResizeListView::SetLabMinimumHeight(int height)
{
    if (height > 1)
        m_minimumHeight = height;
}

void AutoResizeListView::ShowThePartLabByHeight(int height)
{
    int used = 0;
    for (AutoResizeLab* label : m_labels) {
        if (used >= height)
            label->hide();
        else if (used + label->height() > height)
            label->ResetSetTextByHeight(height - used);
        used += label->height();
    }
}

void AutoResizeListView::ResetLabPosByHeight(int pageHeight)
{
    int used = 0, shift = 0;
    for (AutoResizeLab* label : m_labels) {
        if (used > 0 && used + label->height() > pageHeight) {
            shift += pageHeight - used;
            used = 0;
        }
        used += label->height();
        label->move(label->x(), label->y() + shift);
    }
    resize(width(), height() + shift);
}
