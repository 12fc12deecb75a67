#include "absent.h"

#include "XMLWidgetPool.h"

CXMLWidgetPool* CXMLWidgetPool::GetInstance()
{
    static auto* const instance = new CXMLWidgetPool;
    return instance;
}

void CXMLWidgetPool::ReleaseInstance()
{
    Absent(__func__);
}

void CXMLWidgetPool::PutWidget(QWidget* widget)
{
    Absent(__func__);
}

void CXMLWidgetPool::PutChildrenWidget(QWidget* parent)
{
    Absent(__func__);
}

void CXMLWidgetPool::ClearWidgetPool()
{
    Absent(__func__);
}

QWidget* CXMLWidgetPool::Lend(const QMetaObject& type, QWidget* parent)
{
    Absent(__func__);
    return {};
}

QWidget* CXMLWidgetPool::Add(QWidget* widget)
{
    Absent(__func__);
    return {};
}
