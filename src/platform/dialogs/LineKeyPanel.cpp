/*
 * Draws the line keys and flashes their lamps. A face given to the panel goes to its key, which
 * stores it, tells the press guard what a press now does, and repaints. One timer in the panel
 * counts ticks for all keys, so lamps with the same flash blink in step. Left clicks leave through
 * keyButton_Connect, right clicks through the signal LongPressed.
 */
#include "LineKeyPanel.h"
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include "InputHook.h"
#include "KeyButton.h"
#include "StyleUI.h"
#include "Theme.h"

constexpr int kKeysInRow = 5, kKeyWidth = 96, kKeyHeight = 34;
constexpr int kTickMs = 100;

// In ticks of kTickMs: 10 means one second lit, then one second dark.
static const int kFlashTicks[] = {0, 10, 5, 3, 2};      // how long each flash is lit and dark; the first is steady

// Lamp 8 gives (8 - 1) / 3 = flash 2 and, in LampOf, 7 % 3 = colour 1. The cap keeps large values
// inside kFlashTicks.
static int FlashOf(int lamp) { return lamp > 0 ? std::min((lamp - 1) / 3, 4) : 0; }
// Only for a lamp that is on: 0 would give -1.
static theme::Lamp LampOf(int lamp) { return theme::Lamp((lamp - 1) % 3); }

CPressAction LineKeyFace::PressAction() const
{
    if (keyIndex < 0)
        return {"turn the page", CPressAction::HARMLESS};
    // Key 3 with lamp 2 and label "Ann" gives "3 2 Ann", so a changed lamp or label counts as
    // another action.
    return std::to_string(keyIndex) + " " + (press.empty() ? std::to_string(lamp) + " " + label.toStdString() : press);
}

CLineKey::CLineKey(int place, QWidget* parent) : QAbstractButton(parent), m_key(PHONE_KEY_LINE1 + place)
{
    setObjectName(QString("linekey%1").arg(place + 1));
    // Place 7 is the third key of the second row: x = 2 * 96, y = 34.
    setGeometry(place % kKeysInRow * kKeyWidth, place / kKeysInRow * kKeyHeight, kKeyWidth, kKeyHeight);
    // A click must not take the focus from the edit in which the user is typing.
    setFocusPolicy(Qt::NoFocus);
    setFont(MakeUIFont(13, 50));
    keyButton_Connect(this, m_key);
}

void CLineKey::SetFace(const LineKeyFace& face)
{
    m_face = face;
    inputHook_GuardOf(m_key).SetAction(face.PressAction());
    setText(face.label);
    m_lit = face.lamp > 0;
    update();
}

void CLineKey::DrawLamp(int tick)
{
    const int ticks = kFlashTicks[FlashOf(m_face.lamp)];
    // The test for 0 must come first, as a steady lamp would divide by zero. With 5 ticks, ticks 0
    // to 4 are lit and 5 to 9 dark.
    const bool lit = m_face.lamp > 0 && (ticks == 0 || tick / ticks % 2 == 0);
    if (lit != m_lit)
        update();
    m_lit = lit;
}

QColor CLineKey::FaceColour() const
{
    if (isDown())
        return palette().color(theme::kAccent);
    if (m_lit && FlashOf(m_face.lamp) > 0)
        return theme::LampTint(LampOf(m_face.lamp));
    return palette().color(text().isEmpty() ? theme::kBar : QPalette::Base);
}

void CLineKey::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const QRect key = rect().adjusted(2, 2, -2, -2);
    theme::DrawBox(painter, key, 5, FaceColour());
    if (text().isEmpty() && !m_lit)
        return;
    theme::DrawBox(painter, {key.left() + 5, key.center().y() - 8, 5, 16}, 2,
                   m_lit ? theme::LampColour(LampOf(m_face.lamp)) : palette().color(theme::kLine));
    const auto ink = isDown() ? QPalette::HighlightedText : m_face.quiet ? theme::kQuietText : QPalette::ButtonText;
    painter.setPen(palette().color(ink));
    QRect place = key.adjusted(14, 0, -3, 0);
    // A short label gets the height of one line, centred, so there is no room for a second.
    if (!m_face.isLong) {
        place.setHeight(painter.fontMetrics().height());
        place.moveCenter({place.center().x(), key.center().y()});
    }
    theme::DrawText(painter, place, Qt::AlignVCenter, text());
}

CLineKeyPanel::CLineKeyPanel(QWidget* parent) : QWidget(parent)
{
    for (int place = 0; place < kPlaces; ++place) {
        m_keys[place] = new CLineKey(place, this);
        m_keys[place]->hide();
    }
}

void CLineKeyPanel::Open()
{
    for (CLineKey* key : m_keys)
        key->show();
}

void CLineKeyPanel::SetFace(int place, const LineKeyFace& face)
{
    // at() throws for a place outside, whereas KeyIndex answers -1.
    m_keys.at(place)->SetFace(face);
    const bool flashing = std::any_of(m_keys.begin(), m_keys.end(),
                                      [](const CLineKey* key) { return FlashOf(key->Face().lamp) > 0; });
    // A running timer is left alone: starting it again with every new face would delay the next
    // tick.
    if (!flashing)
        m_flashing.stop();
    else if (!m_flashing.isActive())
        m_flashing.start(kTickMs, this);
}

int CLineKeyPanel::KeyIndex(int place) const
{
    // isHidden() asks only whether the key itself was hidden, so the answer does not depend on the
    // window being visible.
    return place >= 0 && place < kPlaces && !m_keys[place]->isHidden() ? m_keys[place]->Face().keyIndex : -1;
}

void CLineKeyPanel::timerEvent(QTimerEvent*)
{
    ++m_tick;
    for (CLineKey* key : m_keys)
        key->DrawLamp(m_tick);
}

void CLineKeyPanel::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::RightButton)
        return;
    const auto key = std::find_if(m_keys.begin(), m_keys.end(), [=](const CLineKey* candidate) {
        return !candidate->isHidden() && candidate->geometry().contains(event->pos());
    });
    if (key != m_keys.end())
        emit LongPressed(int(key - m_keys.begin()));
}

void CLineKeyPanel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Dark));
}
