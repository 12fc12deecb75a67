#include "SoftKeyBar.h"
#include <QPainter>
#include <utility>
#include "InputHook.h"
#include "KeyButton.h"
#include "MainWnd.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIManager.h"
#include "standin.h"

constexpr int kKeyWidth = 120, kKeyHeight = 40;
constexpr int kSmallestLetters = 12;

qSoftButton::qSoftButton(QWidget* parent) : QPushButton(parent)
{
    setFocusPolicy(Qt::NoFocus);                // a click leaves the cursor where it is
    setFont(MakeUIFont(16, 75));
}

QString qSoftButton::GetActionText() const { return m_action; }
void qSoftButton::SetActionText(const QString& action) { m_action = action; }

void qSoftButton::SetTone(int tone)
{
    m_tone = tone;
    update();
}

// Smaller letters for a long label, so that it is not cut.
static QFont FontFor(QFont font, const QString& label, int width)
{
    while (font.pointSize() > kSmallestLetters && QFontMetrics(font).horizontalAdvance(label) > width)
        font.setPointSize(font.pointSize() - 1);
    return font;
}

void qSoftButton::paintEvent(QPaintEvent*)
{
    if (text().isEmpty())
        return;
    QPainter painter(this);
    const QRect key = rect().adjusted(3, 3, -3, -3);
    const auto face = m_tone == SOFTKEY_GOOD ? theme::kGood : m_tone == SOFTKEY_BAD ? theme::kBad : QPalette::Button;
    theme::DrawBox(painter, key, 6, palette().color(isDown() ? theme::kAccent : face));
    painter.setPen(palette().color(isDown() ? QPalette::HighlightedText : QPalette::ButtonText));
    const QRect place = key.adjusted(5, 0, -5, 0);
    painter.setFont(FontFor(font(), text(), place.width()));
    theme::DrawText(painter, place, Qt::AlignCenter, text());
}

CSoftKeyBar::CSoftKeyBar(QWidget* parent) : QWidget(parent)
{
    for (int place = 0; place < int(m_buttons.size()); ++place) {
        auto* button = m_buttons[place] = new qSoftButton(this);
        button->setObjectName(QString("softkey%1").arg(place + 1));
        button->setGeometry(place * kKeyWidth, 0, kKeyWidth, kKeyHeight);
        keyButton_Connect(button, PHONE_KEY_HOTKEY1 + place);
    }
}

static std::string FirstWord(const std::string& text) { return text.substr(0, text.find(' ')); }

// True if only the label differs, or the row at the end of the action ("call Bob"). On the talk screen actions begin
// with the call, so the keys of another call are not the same.
static bool IsSameKey(const CSoftKeyBarData& a, const CSoftKeyBarData& b)
{
    return a.receiver == b.receiver &&
           (a.action == b.action || (a.label == b.label && FirstWord(a.action) == FirstWord(b.action)));
}

bool CSoftKeyBar::HasSameKeys(const std::vector<CSoftKeyBarData>& keys) const
{
    const auto shown = [](const std::vector<CSoftKeyBarData>& from, size_t place) {
        return place < from.size() ? from[place] : CSoftKeyBarData();
    };
    bool same = keys.size() > m_buttons.size();
    for (size_t place = m_current.first; place < m_current.first + m_buttons.size() - 1; ++place)
        same = same && IsSameKey(shown(m_current.keys, place), shown(keys, place));
    return same;
}

void CSoftKeyBar::ShowKeys(const std::vector<CSoftKeyBarData>& keys, const CBaseDialog* screen, bool isForBox)
{
    if (std::exchange(m_isForBox, isForBox) != isForBox)
        std::swap(m_current, m_covered);
    const bool stays = m_current.screen == screen && HasSameKeys(keys);
    m_current = {keys, stays ? m_current.first : 0, screen};
    std::string labels;
    for (int place = 0; place < int(m_buttons.size()); ++place) {
        DrawKey(place);
        labels += (place ? "|" : "") + m_buttons[place]->text().toStdString();
    }
    if (labels != m_recorded)
        standin_record("softkeys %s", labels.c_str());
    m_recorded = labels;
}

// Connects the slot anew each time, so that a deleted receiver is never called.
void CSoftKeyBar::DrawKey(int place)
{
    qSoftButton* button = m_buttons[place];
    disconnect(button, &qSoftButton::SoftKeyClicked, nullptr, nullptr);
    const size_t index = m_current.first + place;
    const bool turnsPage = HasPages() && place == 3;
    const CSoftKeyBarData key = turnsPage || index >= m_current.keys.size() ? CSoftKeyBarData() : m_current.keys[index];
    const std::string action = turnsPage ? "More" : key.action.empty() ? key.label.toStdString() : key.action;
    inputHook_GuardOf(PHONE_KEY_HOTKEY1 + place).SetAction(key.pressAction.what.empty() ? action : key.pressAction);
    button->setText(turnsPage ? "More" : key.label);
    button->SetActionText(QString::fromStdString(key.action));
    button->SetTone(key.type);
    if (key.receiver)
        connect(button, SIGNAL(SoftKeyClicked(qSoftButton*)), key.receiver, key.slot.c_str());
}

bool CSoftKeyBar::ReturnToFirstPage()
{
    if (m_current.first == 0)
        return false;
    m_current.first = 0;
    GetMainWndInstance()->DrawSoftkey();        // updates the cancel key's guard, since it may end a call now
    return true;
}

QString CSoftKeyBar::Action(int place) const
{
    return place >= 0 && place < int(m_buttons.size()) ? m_buttons[place]->GetActionText() : QString();
}

bool CSoftKeyBar::Press(int place)
{
    if (HasPages() && place == 3) {
        m_current.first = m_current.first + 3 < m_current.keys.size() ? m_current.first + 3 : 0;
        GetMainWndInstance()->DrawSoftkey();
        return true;
    }
    const size_t index = m_current.first + place;
    if (index >= m_current.keys.size())
        return false;
    qSoftButton* button = m_buttons[place];
    if (m_current.keys[index].receiver)
        emit button->SoftKeyClicked(button);
    else
        UIManager_GetTopWindow()->OnAction(button->GetActionText());
    return true;
}

void CSoftKeyBar::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(theme::kBar));
}
