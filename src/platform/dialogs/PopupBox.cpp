/*
 * Shows message boxes over the main window and lets the newest one take the keys. Open appends a
 * box to g_open; Close removes it, hides it and passes the result to the callback. Run does the
 * same for callers that need the answer at once, by waiting in an event loop of its own.
 * TopHandlesKey turns phone keys into Close calls, and Keys describes the matching soft keys.
 * Membership in g_open is what makes a box open, so a second Close does nothing.
 */
#include "PopupBox.h"
#include <QEventLoop>
#include <QLabel>
#include <QPainter>
#include <QTimer>
#include <algorithm>
#include <utility>
#include "InputHook.h"
#include "MainWnd.h"
#include "MsgBox.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIManager.h"
#include "standin.h"

constexpr QRect kArea(0, 0, 480, 232);          // the screen above the soft keys
constexpr int kTextWidth = 340, kTextHeight = 150, kPadding = 20, kSpacing = 8;

// Oldest first, so the last one is on top. The list does not own the boxes.
static std::vector<CPopupBox*> g_open;
static int g_running = 0;

static QLabel* AddText(QWidget* box, const char* name, const QString& text, const QFont& font)
{
    auto* label = new QLabel(text, box);
    label->setObjectName(name);
    // Markup characters in a caller's text appear as they are, instead of being interpreted.
    label->setTextFormat(Qt::PlainText);
    label->setFont(font);
    label->setWordWrap(true);
    label->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    label->setVisible(!text.isEmpty());
    return label;
}

// Title and text are cut to theme::kMaxLetters before they are measured. An empty button2 becomes
// "Cancel", but m_closesByOk looks at the parameter, so this default does not let OK close the
// box.
CPopupBox::CPopupBox(const QString& title, const QString& text, const QString& button1, const QString& button2)
    : QWidget(GetMainWndInstance()), m_title(title.left(theme::kMaxLetters)),
      m_text(text.left(theme::kMaxLetters)), m_button1(button1), m_button2(button2.isEmpty() ? "Cancel" : button2),
      m_closesByOk(button1.isEmpty() && !button2.isEmpty())
{
    setGeometry(kArea);
    QLabel* const labels[] = {AddText(this, "popupTitle", m_title, MakeUIFont(17, 75)),
                              AddText(this, "popupText", m_text,
                                      FittingFont(m_text, {kTextWidth, kTextHeight}, 16))};
    // Starts below zero because each visible label adds a gap, also the last one. Labels 24 and 60
    // high give -8 + 32 + 68 = 92, which is 24 + 8 + 60.
    int height = -kSpacing;
    for (QLabel* label : labels) {
        label->resize(kTextWidth, std::min(label->heightForWidth(kTextWidth), kTextHeight));
        // Asks isHidden rather than isVisible: the box is not shown yet, so no label counts as
        // visible.
        height += label->isHidden() ? 0 : label->height() + kSpacing;
    }
    m_panel = QRect(0, 0, kTextWidth + 2 * kPadding, height + 2 * kPadding);
    m_panel.moveCenter(kArea.center());
    int y = m_panel.top() + kPadding;
    for (QLabel* label : labels) {
        label->move(m_panel.left() + kPadding, y);
        y += label->isHidden() ? 0 : label->height() + kSpacing;
    }
}

CPopupBox* CPopupBox::Top() { return g_open.empty() ? nullptr : g_open.back(); }
int CPopupBox::CountRunning() { return g_running; }

CPopupBox* CPopupBox::Find(const QString& title)
{
    // m_title has been cut to theme::kMaxLetters, so a longer title finds nothing.
    const auto has = [&](const CPopupBox* box) { return box->m_title == title; };
    const auto box = std::find_if(g_open.rbegin(), g_open.rend(), has);
    return box == g_open.rend() ? nullptr : *box;
}

std::vector<CSoftKeyBarData> CPopupBox::Keys() const
{
    // One entry for each soft key. The middle two stay empty; the first and last match HOTKEY1 and
    // HOTKEY4 in TopHandlesKey.
    std::vector<CSoftKeyBarData> keys(4);
    keys.front().label = m_button1;
    keys.back().label = m_button2;
    for (CSoftKeyBarData* key : {&keys.front(), &keys.back()})
        key->action = (m_title + m_text + key->label).toStdString();        // tells the press guard which box it is
    if (!m_button1.isEmpty())                   // a single "OK" is guarded: the user may not have read the text
        keys.back().pressAction = {keys.back().action, CPressAction::HARMLESS};
    return keys;
}

void CPopupBox::CloseBoxesOf(const CBaseDialog* screen)
{
    // Loops over a copy, since Close erases from g_open.
    for (CPopupBox* box : std::vector(g_open))
        if (box->m_screen == screen)
            box->Close(POPUPBOX_REMOVED);
}

void CPopupBox::Open(int timeMs, std::function<void(int result)> answered)
{
    standin_record("box %s|%s", m_title.toUtf8().constData(), m_text.toUtf8().constData());
    m_answered = std::move(answered);
    // A box with a time limit belongs to no screen, so it outlasts a change of screens.
    m_screen = timeMs > 0 ? nullptr : UIManager_GetTopWindow();
    g_open.push_back(this);
    GetMainWndInstance()->show();
    // Must follow push_back, so that Top() already returns this box when the soft keys are
    // redrawn.
    GetMainWndInstance()->DrawSoftkey();
    show();
    raise();
    // With the box as context, Qt drops the timer if the box is deleted. If it was closed earlier,
    // Close finds it gone and returns.
    if (timeMs > 0)
        QTimer::singleShot(timeMs, this, [this] { Close(POPUPBOX_TIMEOUT); });
}

int CPopupBox::Run(int timeMs)
{
    QEventLoop loop;
    int answer = POPUPBOX_REMOVED;
    // The callback refers to local variables, so it must be used up before Run returns. The Close
    // after the loop ensures this.
    Open(timeMs, [&](int result) {
        answer = result;
        loop.quit();
    });
    ++g_running;
    loop.exec();
    Close(POPUPBOX_REMOVED);                    // still open only when the program ends
    --g_running;
    return answer;
}

void CPopupBox::Close(int result)
{
    const auto place = std::find(g_open.begin(), g_open.end(), this);
    if (place == g_open.end())
        return;
    // Removed before anything else happens, so that the soft keys and the callback already see the
    // box below as the top one.
    g_open.erase(place);
    hide();
    GetMainWndInstance()->DrawSoftkey();
    // Emptied before the call, so the callback may open this box again with a new one. It comes
    // last, and no member is touched after it. Open must have received a callable function, since
    // calling an empty one throws.
    std::exchange(m_answered, nullptr)(result);
}

bool CPopupBox::TopHandlesKey(int key)
{
    CPopupBox* box = Top();
    if (!box)
        return false;
    if ((key == PHONE_KEY_OK || key == PHONE_KEY_HOTKEY1) && !box->m_button1.isEmpty())
        box->Close(POPUPBOX_OK);
    else if (key == PHONE_KEY_CANCEL || key == PHONE_KEY_HOTKEY4 || (key == PHONE_KEY_OK && box->m_closesByOk))
        box->Close(POPUPBOX_CANCEL);
    // These keys count as handled even if they closed nothing, so that they do not reach the
    // screen below. Other keys are left to the caller.
    return key == PHONE_KEY_OK || key == PHONE_KEY_CANCEL || (key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4);
}

void CPopupBox::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    if (this == Top()) {                        // otherwise each box would darken the screen further
        QColor shade = palette().color(QPalette::Shadow);
        shade.setAlphaF(0.6f);
        painter.fillRect(rect(), shade);
    }
    theme::DrawBox(painter, m_panel, 10, palette().color(QPalette::Base), palette().color(theme::kLine));
}
