/*
 * Gives Qt's standard widgets the look of the phone by overriding colours, sizes, geometry and
 * painting. Qt calls these methods while it lays out and draws widgets, and cases not handled here
 * go on to QProxyStyle. Geometry and painting must agree: subControlRect keeps the sides of a
 * choice free of text, and DrawChoice paints its arrows there. Colours come from the palette in
 * the style option, which polish has filled from the theme, and nothing is remembered between
 * calls.
 */
#include <QPainter>
#include <QStyleOption>
#include "StyleUI.h"
#include "Theme.h"

constexpr int kTextInset = 9;                   // from the frame of an edit to its text
constexpr int kArrowWidth = 28;                 // touch area at each side of a choice

void qM5XStyle::polish(QPalette& palette) { palette = theme::ScreenPalette(); }

int qM5XStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const
{
    switch (metric) {
        case PM_ScrollBarExtent: return 14;
        // drawComplexControl trims 2 pixels at each end, so the visible slider is at least 20
        // long.
        case PM_ScrollBarSliderMin: return 24;
        case PM_TextCursorWidth: return 2;
        default: return QProxyStyle::pixelMetric(metric, option, widget);
    }
}

int qM5XStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                         QStyleHintReturn* data) const
{
    switch (hint) {
        // Zero turns off the animations of widgets.
        case SH_Widget_Animation_Duration: return 0;
        case SH_LineEdit_PasswordCharacter: return 0x2022;
        default: return QProxyStyle::styleHint(hint, option, widget, data);
    }
}

QRect qM5XStyle::subElementRect(SubElement element, const QStyleOption* option, const QWidget* widget) const
{
    // Only the sides are inset: an edit 200 pixels wide leaves 182 for its text.
    if (element == SE_LineEditContents)
        return option->rect.adjusted(kTextInset, 0, -kTextInset, 0);
    return QProxyStyle::subElementRect(element, option, widget);
}

QRect qM5XStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                                const QWidget* widget) const
{
    const QRect rect = option->rect;
    // The text lies between the two arrows: a box 200 pixels wide leaves 144, starting at 28.
    if (control == CC_ComboBox && part == SC_ComboBoxEditField)
        return rect.adjusted(kArrowWidth, 0, -kArrowWidth, 0);
    // The groove takes the whole bar. The slider's rectangle still comes from the base class.
    if (control == CC_ScrollBar && part == SC_ScrollBarGroove)
        return rect;
    return QProxyStyle::subControlRect(control, option, part, widget);
}

void qM5XStyle::drawItemText(QPainter* painter, const QRect& rect, int flags, const QPalette& palette, bool enabled,
                             const QString& text, QPalette::ColorRole role) const
{
    // The palette passed in is const, so the colour is replaced in a copy that serves this one
    // call.
    QPalette readable = palette;
    // Only text in the WindowText role is adjusted against the Base colour. Other roles, such as
    // the text on buttons, keep theirs.
    if (role == QPalette::WindowText)
        readable.setColor(role, theme::Readable(palette.color(role), palette.color(QPalette::Base)));
    // Shortening works on a single line. Text that may wrap or has line breaks is passed on whole.
    const bool oneLine = !(flags & Qt::TextWordWrap) && !text.contains('\n');
    const QString shown = oneLine ? painter->fontMetrics().elidedText(text, Qt::ElideRight, rect.width()) : text;
    QProxyStyle::drawItemText(painter, rect, flags, readable, enabled, shown, role);
}

// Frame and background shared by line edits and choices. Focus decides the border first, then the
// enabled state; the fill depends on the enabled state alone.
static void DrawField(QPainter* painter, const QStyleOption& option)
{
    const bool focused = option.state & QStyle::State_HasFocus;
    const bool enabled = option.state & QStyle::State_Enabled;
    theme::DrawBox(*painter, option.rect, 5, option.palette.color(enabled ? QPalette::Base : QPalette::Window),
                   option.palette.color(focused ? theme::kAccent : enabled ? theme::kLine : QPalette::Button));
}

// An arrow head that points to the left or, with direction 1, to the right.
static void DrawArrow(QPainter* painter, QPointF tip, int direction, const QColor& colour)
{
    // Saved and restored so that the pen and the smoothing do not affect what is painted
    // afterwards.
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(QPen(colour, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    // With direction 1 the arm is (-4.5, 4.5): the line runs from below left to the tip and back
    // to above left, so the head points right. Direction -1 mirrors it.
    const QPointF arm(-4.5 * direction, 4.5);
    painter->drawPolyline(QPolygonF({tip + arm, tip, tip + QPointF(arm.x(), -arm.y())}));
    painter->restore();
}

static void DrawChoice(QPainter* painter, const QStyleOptionComplex& option)
{
    // The field comes first, since its fill would cover the arrows.
    DrawField(painter, option);
    const bool focused = option.state & QStyle::State_HasFocus;
    const bool enabled = option.state & QStyle::State_Enabled;
    const auto role = focused ? theme::kAccent : enabled ? theme::kQuietText : QPalette::Button;
    const QColor colour = option.palette.color(role);
    // QRectF gives the true middle: 20 for a box 40 high at y 0, where QRect::center() would round
    // to 19.
    const qreal middle = QRectF(option.rect).center().y();
    // QRect::right() is one less than left plus width, hence 11 here and 10 below. In a box 200
    // wide the tips are at 11 and 189, equally far from the edges.
    DrawArrow(painter, {option.rect.left() + 11.0, middle}, -1, colour);
    DrawArrow(painter, {option.rect.right() - 10.0, middle}, 1, colour);
}

void qM5XStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                              const QWidget* widget) const
{
    switch (element) {
        case PE_PanelLineEdit: return DrawField(painter, *option);
        case PE_FrameLineEdit:                  // part of the panel
        // No separate focus frame, since DrawField shows focus by the colour of the border.
        case PE_FrameFocusRect: return;
        case PE_PanelButtonCommand:
            return theme::DrawBox(*painter, option->rect, 5, option->palette.color(
                                  option->state & State_Sunken ? theme::kAccent : QPalette::Button));
        default: QProxyStyle::drawPrimitive(element, option, painter, widget);
    }
}

void qM5XStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                                   const QWidget* widget) const
{
    if (control == CC_ComboBox)
        return DrawChoice(painter, *option);
    if (control != CC_ScrollBar)
        return QProxyStyle::drawComplexControl(control, option, painter, widget);
    // Only the slider is painted, without groove or end buttons. Of a vertical bar's 14 pixels, 4
    // stay free at each side, which leaves a mark 6 wide.
    const QRect slider = subControlRect(CC_ScrollBar, option, SC_ScrollBarSlider, widget);
    theme::DrawBox(*painter, slider.adjusted(4, 2, -4, -2), 3, option->palette.color(theme::kLine));
}
