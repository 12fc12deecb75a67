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
constexpr auto kBad = QPalette::LinkVisited;            // keys that refuse and end

constexpr int kMargin = 14;                     // from the edge of the screen to any text
constexpr int kRowHeight = 33;
constexpr int kMaxLetters = 600;                // of a line or box: more than fit; measuring a megabyte takes a second

enum Lamp { kRedLamp, kGreenLamp, kOrangeLamp };
QColor LampColour(Lamp lamp);
QColor LampTint(Lamp lamp);                     // face of a key whose lamp flashes

// What does not fit is drawn smaller, then in two lines where the place is high enough, and ends in dots at last. The
// width that it takes.
int DrawText(QPainter& painter, const QRect& place, int alignment, const QString& text);

// The colour, or one like it that can be read on the page: the XML browser's servers choose colours without knowing it.
QColor Readable(const QColor& text, const QColor& page);

// A rounded box with a sharp outline of one pixel; the outline is left out for an invalid colour.
void DrawBox(QPainter& painter, const QRect& rect, int radius, const QColor& fill, const QColor& outline = QColor());

}
