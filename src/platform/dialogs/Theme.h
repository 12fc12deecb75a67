// The look of all screens in one place. Widgets draw with the roles of their palette, so a widget on the light page of
// the XML browser needs no other code than one on the dark screens.
#pragma once
#include <QPalette>

class QPainter;

namespace theme {

QPalette ScreenPalette();                       // dark; roles as named below
QPalette BrowserPalette();                      // light page of the XML browser

constexpr auto kBar = QPalette::AlternateBase;          // title row, soft key row
constexpr auto kLine = QPalette::Mid;                   // thin lines between parts
constexpr auto kQuietText = QPalette::PlaceholderText;
constexpr auto kCurrentRow = QPalette::Midlight;        // background of the row with the focus
constexpr auto kAccent = QPalette::Highlight;
constexpr auto kGood = QPalette::Link;                  // keys that answer and call
constexpr auto kBad = QPalette::LinkVisited;            // keys that reject and end

constexpr int kMargin = 14;                     // from the edge of the screen to any text
constexpr int kRowHeight = 33;
constexpr int kMaxLetters = 600;                // drawn in a line or box: more than fit; measuring 1 MB takes a second

enum Lamp { kRedLamp, kGreenLamp, kOrangeLamp };
QColor LampColour(Lamp lamp);
QColor LampTint(Lamp lamp);                     // face of a key whose lamp flashes

// Draws a long text smaller, then in two lines if the place is high enough, and truncates it ("…") if it still does not
// fit. Returns its width.
int DrawText(QPainter& painter, const QRect& place, int alignment, const QString& text);

// Returns the colour, or a similar one that is readable on this background, which the XML browser's servers do not
// know.
QColor Readable(const QColor& text, const QColor& page);

// A rounded box with a sharp outline of one pixel; the outline is left out for an invalid colour.
void DrawBox(QPainter& painter, const QRect& rect, int radius, const QColor& fill, const QColor& outline = QColor());

}
