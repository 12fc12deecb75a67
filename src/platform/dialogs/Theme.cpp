#include "Theme.h"
#include <QPainter>
#include <QTextOption>
#include <algorithm>
#include <cmath>
#include "FindRow.h"

namespace theme {

struct Colour {
    QPalette::ColorRole role;
    QRgb        screen, browser;
};

static const Colour kColours[] = {
    {QPalette::Window,          0xff12161b, 0xfff3f5f7},
    {QPalette::WindowText,      0xfff2f5f8, 0xff000000},
    {kBar,                      0xff1d242c, 0xffe4e8ec},
    {QPalette::Base,            0xff262f39, 0xffffffff},
    {QPalette::Text,            0xfff2f5f8, 0xff000000},
    {kQuietText,                0xffa9b6c3, 0xff5c6873},
    {QPalette::Button,          0xff3d4a58, 0xffc3cdd6},
    {QPalette::ButtonText,      0xffffffff, 0xff14181d},
    {kLine,                     0xff5f6f80, 0xff7f8b96},
    {kCurrentRow,               0xff1d4d74, 0xffb5d3ea},
    {kAccent,                   0xff5aaeea, 0xff2f7fb8},
    {kGood,                     0xff1c7a4a, 0xff1c7a4a},
    {kBad,                      0xffb8372f, 0xffb8372f},
    {QPalette::HighlightedText, 0xff0d1216, 0xffffffff},
    {QPalette::Dark,            0xff0c0f12, 0xffa3adb7},
    {QPalette::Light,           0xff3a4550, 0xffffffff},
    {QPalette::Shadow,          0xff000000, 0xff8a949e},
};

static QPalette PaletteOf(QRgb Colour::*variant)
{
    QPalette palette;
    for (const Colour& colour : kColours)
        palette.setColor(colour.role, QColor(colour.*variant));
    for (const auto text : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        QColor faint = palette.color(QPalette::Active, text);
        faint.setAlphaF(0.4f);
        palette.setColor(QPalette::Disabled, text, faint);
    }
    return palette;
}

QPalette ScreenPalette() { return PaletteOf(&Colour::screen); }
QPalette BrowserPalette() { return PaletteOf(&Colour::browser); }

static constexpr struct { Lamp id; QRgb lamp, tint; } kLamps[] = {
    {kRedLamp, 0xffe2574c, 0xff5a2522}, {kGreenLamp, 0xff4cc38a, 0xff1d5238}, {kOrangeLamp, 0xfff0a840, 0xff5e431c},
};

QColor LampColour(Lamp lamp) { return FindRow(kLamps, lamp)->lamp; }
QColor LampTint(Lamp lamp) { return FindRow(kLamps, lamp)->tint; }

int DrawText(QPainter& painter, const QRect& place, int alignment, const QString& whole)
{
    const QString text = whole.left(kMaxLetters);
    const QFont usual = painter.font();
    QFont font = usual;
    while (painter.fontMetrics().horizontalAdvance(text) > place.width() &&
           font.pointSize() * 3 > usual.pointSize() * 2) {
        font.setPointSize(font.pointSize() - 1);
        painter.setFont(font);
    }
    const QFontMetrics metrics = painter.fontMetrics();
    const bool isCut = metrics.horizontalAdvance(text) > place.width();
    const bool takesTwoLines = isCut && 2 * metrics.height() <= place.height();
    const int width = takesTwoLines ? 2 * (place.width() - metrics.horizontalAdvance('W')) : place.width();
    QTextOption layout{Qt::Alignment(alignment)};
    const QSize byWords = metrics.boundingRect(place, Qt::TextWordWrap, text).size();
    const bool breaksWords = byWords.width() > place.width() || byWords.height() > place.height();
    layout.setWrapMode(!takesTwoLines ? QTextOption::NoWrap
                       : breaksWords  ? QTextOption::WrapAnywhere
                                      : QTextOption::WordWrap);
    painter.drawText(place, metrics.elidedText(text, Qt::ElideRight, width), layout);
    painter.setFont(usual);
    return std::min(metrics.horizontalAdvance(text), place.width());
}

constexpr double kContrast = 4.5;               // ratio of text that is easy to read

static double Luminance(const QColor& colour)
{
    const auto light = [](double part) { return std::pow(part, 2.2); };
    return 0.2126 * light(colour.redF()) + 0.7152 * light(colour.greenF()) + 0.0722 * light(colour.blueF());
}

static double Contrast(const QColor& a, const QColor& b)
{
    const auto [dark, light] = std::minmax({Luminance(a), Luminance(b)});
    return (light + 0.05) / (dark + 0.05);
}

QColor Readable(const QColor& text, const QColor& page)
{
    const int end = Luminance(page) > 0.5 ? 0 : 255;        // darker on a light page, lighter on a dark one
    const auto step = [=](int part) { return part + (end - part) / 8; };
    if (text.saturation() == 0 && Contrast(text, page) < 1.2)      // white on a white page means plain text
        return QColor(end, end, end);
    QColor colour = text;
    for (int steps = 0; steps < 16 && Contrast(colour, page) < kContrast; ++steps)
        colour.setRgb(step(colour.red()), step(colour.green()), step(colour.blue()), text.alpha());
    return colour;
}

void DrawBox(QPainter& painter, const QRect& rect, int radius, const QColor& fill, const QColor& outline)
{
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(fill);
    painter.setPen(outline.isValid() ? QPen(outline, 1) : QPen(Qt::NoPen));
    const qreal inset = outline.isValid() ? 0.5 : 0;
    painter.drawRoundedRect(QRectF(rect).adjusted(inset, inset, -inset, -inset), radius, radius);
    painter.restore();
}

}
