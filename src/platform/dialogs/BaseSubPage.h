// Pages that are lists of settings: a label and a widget in each row.
#pragma once
#include "BaseDialog.h"
#include "FingerScroll.h"
#include <QFrame>
#include <QLineEdit>
#include <QVector>

class CScrollMark;
class CSettingRow;

struct QWidgetPair
{
    QString  label;
    QWidget* widget = nullptr;
    QString  text2;                                  // stays empty
    QWidgetPair() {}
    QWidgetPair(const QString& l, QWidget* w, const QString& t = QString()) : label(l), widget(w), text2(t) {}
};

class CFrameBase : public QFrame
{
    Q_OBJECT
public:
    explicit CFrameBase(QWidget* parent);
    void SetRect(int x, int y, int width, int height);
};

// The list borrows the widgets of its rows from their pages. The current row's widget has the focus.
class CFrameSetting : public CFrameBase, public CScrollable     // bool arguments have no effect
{
    Q_OBJECT
public:
    CFrameSetting(QWidget* parent, bool, bool);
    ~CFrameSetting() override;
    void SetContent(const QVector<QWidgetPair>& rows, bool, bool);
    void ClearContent(bool);                         // the widgets go back to their pages, hidden
    void SetCurrentIndex(int row, bool);
    int  GetCurrentIndex() const;                    // -1 without rows
    void ScrollBy(int pixels) override;              // does not change the current row
    void EndScroll() override;
    bool HandleKey(int key);                         // arrow keys change the row, or the entry of a combo box
    bool eventFilter(QObject* object, QEvent* event) override;  // passes keys to HandleKey
signals:
    void CurrentIndexChanged(int row);
protected:
    void resizeEvent(QResizeEvent* event) override;
private:
    void ArrangeRows();

    std::vector<CSettingRow*> m_rows;
    int m_current = -1;
    int m_offset = 0;                                // pixels above the visible part
    CScrollMark* m_mark;
};

enum PAGE_MODE { PAGE_MODE_OWN = 0, PAGE_MODE_EMBEDDED = 1 };

struct InputDataErrorInfo
{
    QString    message;                              // not translated
    QLineEdit* widget = nullptr;                     // edit that gets the focus, or null
};

class CDlgBaseSubPage : public CBaseDialog
{
    Q_OBJECT
public:
    explicit CDlgBaseSubPage(QWidget* parent = nullptr);
    void SetPageMode(PAGE_MODE mode) { m_pageMode = mode; }

    virtual bool LoadPageData();                               // default: true
    virtual bool IsStatusChanged();                            // default: false
    virtual bool SavePageData();                               // default: true
    virtual void ReturnAllEdit();
    virtual void UninstallAllIME();
    virtual bool IsInputDataValid(InputDataErrorInfo& info);   // default: true
    bool eventFilter(QObject* object, QEvent* event) override; // calls that of m_pFrame

    void AddWidget(const QVector<QWidgetPair>& rows, bool, bool);

    QVector<QWidgetPair> m_vecWidgetPair;            // the page's rows; with PAGE_MODE_EMBEDDED its owner shows them
    CFrameSetting*       m_pFrame;                   // the page's own list, 480 by 198
    PAGE_MODE            m_pageMode = PAGE_MODE_OWN;
};
