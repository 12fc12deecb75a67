// Style, fonts and the plain widgets that pages share.
#pragma once
#include <QBasicTimer>
#include <QComboBox>
#include <QFont>
#include <QFrame>
#include <QLabel>
#include <QLineEdit>
#include <QPointer>
#include <QProxyStyle>
#include <string>
#include "FingerScroll.h"

class CScrollMark;

// Draws edits, choices and buttons in the colours of Theme.h. May be built before the application object.
class qM5XStyle : public QProxyStyle
{
    Q_OBJECT
public:
    qM5XStyle() : QProxyStyle("Fusion") {}

    using QProxyStyle::polish;
    void polish(QPalette& palette) override;
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* data) const override;
    QRect subElementRect(SubElement element, const QStyleOption* option, const QWidget* widget) const override;
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override;
    void drawItemText(QPainter* painter, const QRect& rect, int flags, const QPalette& palette, bool enabled,
                      const QString& text, QPalette::ColorRole role) const override;
    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override;
};

class CUITheme
{
public:
    void LoadTheme(const std::string& folder);  // no effect
};
CUITheme* GetThemeManager();

enum STYLE_IMAGE : int { STYLE_RADIO_ON = 2, STYLE_RADIO_OFF = 3 };     // pictures loaded from files

class myPxCache
{
public:
    static void RegisterImage(int id, QString path);
    static std::string Image(int id);                   // its path, "" when none was registered
};

QFont MakeUIFont(int pointSize, int weight);    // weight 75 and above is bold
QFont FittingFont(const QString& text, QSize place, int largest);       // the largest one in which the text fits

enum FONT_TYPE { FONT_TYPE_TEXT = 1 };

void SetComboBoxStyle(QComboBox* box);
void SetLineEditStyle(QLineEdit* edit);
void setFontStyle(int pointSize, int weight, QWidget* widget, bool);
void SetWgtFontColor(QWidget* widget, FONT_TYPE type, Qt::GlobalColor color);      // Qt::color0 means THEME_COLOR
bool isChildOf(QObject* object, QObject* parent);       // also when both are the same; false for null

class qScrollTextLabel : public QLabel          // scrolls a text that is wider than the label
{
    Q_OBJECT
public:
    explicit qScrollTextLabel(QWidget* parent = nullptr);
protected:
    void paintEvent(QPaintEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void hideEvent(QHideEvent* event) override;
private:
    QBasicTimer m_timer;
    QString m_movingText;
    int m_offset = 0;
};

class CScrollPage : public QFrame, public CScrollable
{
    Q_OBJECT
public:
    explicit CScrollPage(QWidget* parent);
    void SetChildPage(QWidget* child, int height, bool);    // the child keeps its own size
    void ScrollBy(int pixels) override;
    bool eventFilter(QObject* object, QEvent* event) override;
public slots:
    void OnChildPageFocusWgtChange(QRect rect);             // scrolls until this part of the child is visible
protected:
    void ScrollTo(int y);
    void resizeEvent(QResizeEvent* event) override;
    QWidget* ChildPage() const;                             // null once it was given to another parent
private:
    QPointer<QWidget> m_child;
    CScrollMark* m_mark;
};

class CR7XScrollPage : public CScrollPage
{
    Q_OBJECT
public:
    explicit CR7XScrollPage(QWidget* parent);
    void SetSingleStep(int pixels);
    void SetPageStep(int pixels);
    bool ProcessPhonekey(int key);                          // true for the four arrow keys

    // ---- Not called in this phone

    void AutoResizeByHeight(int height, int lineSpacing);   // the lower edge stays where it is

private:
    int m_singleStep = 30;
    int m_pageStep = 198;
};

// ---- Not called in this phone

inline void SetLineEditStype(QLineEdit* edit) { SetLineEditStyle(edit); }
