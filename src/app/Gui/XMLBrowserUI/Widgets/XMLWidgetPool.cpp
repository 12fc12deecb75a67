/*
 * Keeps widgets for reuse, so that a new screen can take those of an earlier one. A widget enters
 * through Add already in use, becomes free through PutWidget and is handed out again by
 * TakeFreeWidget.
 */
#include "XMLWidgetPool.h"
#include "StyleUI.h"

static CXMLWidgetPool* g_pool = nullptr;

CXMLWidgetPool* CXMLWidgetPool::GetInstance()
{
    if (!g_pool)
        g_pool = new CXMLWidgetPool;
    return g_pool;
}

void CXMLWidgetPool::ReleaseInstance()
{
    delete g_pool;
    g_pool = nullptr;
}

QWidget* CXMLWidgetPool::TakeFreeWidget(const QMetaObject& type, QWidget* parent)
{
    for (WidgetInfo& info : m_widgets) {
        // The class must match exactly; a widget of a derived class is not taken.
        if (info.inUse || !info.widget || info.widget->metaObject() != &type)
            continue;
        info.inUse = true;
        info.widget->setParent(parent);
        return info.widget;
    }
    return nullptr;
}

QWidget* CXMLWidgetPool::Add(QWidget* widget)
{
    m_widgets.push_back({widget, true});
    return widget;
}

void CXMLWidgetPool::PutWidget(QWidget* widget)
{
    for (WidgetInfo& info : m_widgets)
        if (widget && info.widget == widget) {
            info.inUse = false;
            // Without a parent the widget is hidden and no longer deleted along with its former
            // parent.
            widget->setParent(nullptr);
        }
}

void CXMLWidgetPool::PutChildrenWidget(QWidget* parent)
{
    for (const WidgetInfo& info : m_widgets)
        if (parent && info.inUse && info.widget && isChildOf(info.widget, parent))
            PutWidget(info.widget);
}

void CXMLWidgetPool::ClearWidgetPool()
{
    // Widgets still in use are not deleted, only forgotten, so they stay with their parents.
    for (const WidgetInfo& info : m_widgets)
        if (!info.inUse)
            delete info.widget;
    m_widgets.clear();
}
