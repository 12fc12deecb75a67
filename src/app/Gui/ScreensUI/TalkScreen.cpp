/*
 * Shows one call session and turns key presses and taps into actions for call control. Show()
 * keeps each snapshot in m_picture for comparison with the next and copies it into m_face and
 * m_keys, from which labels, soft keys and rows are drawn; a timer counts on in m_face between
 * snapshots. Keys enter through eventFilter(), which asks the dial hits and call control before
 * the screen acts itself. OK and cancel look up a soft key's action and run it through OnAction().
 * m_softkeys must stay parallel to m_keys, since both are read with the same index.
 */
#include "TalkScreen.h"
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <algorithm>
#include <tuple>
#include <utility>
#include "CallKeyActions.h"
#include "DialHits.h"
#include "FittedLabel.h"
#include "InputHook.h"
#include "MainWnd.h"
#include "Pages/Icons.h"
#include "Pages/ListPage.h"
#include "SoftKeyBar.h"
#include "StyleUI.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "Theme.h"
#include "UIKernel.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "contacts.h"
#include "standin.h"

constexpr int kPictureSize = 84, kTextLeft = 116, kRowHeight = 39;
// The name label is 28 * 9 / 5 = 50 high, so it ends at 8 + 50 = 58, where the number begins. A
// new font size in the constructor moves that edge.
constexpr int kNameTop = 8, kNumberTop = 58, kInfoTop = 88, kHitsTop = 93;
constexpr int kInfoHeight = 32;                 // ends above the other calls

CTalkScreen::CTalkScreen()
    : m_state(AddLabel(new QLabel(this), "labState", 0, 16, 50)),
      m_name(AddLabel(new CFittedLabel(this), "labName", kNameTop, 28, 75)),
      m_number(AddLabel(new CFittedLabel(this), "labNumber", kNumberTop, 20, 50)),
      m_info(AddLabel(new QLabel(this), "labInfo", kInfoTop, 18, 50)),
      m_input(new QLineEdit(this)), m_hits(new CDialHits(m_input, [this](const DialTarget& target) {
          Send(TALK_ACTION_SEND, 0, 0, &target);
      }))
{
    m_windowType = WINDOW_TALK;
    resize(RECT_ZERO.size());
    m_state->hide();                            // already shown in the title row
    m_name->setAlignment(Qt::AlignAbsolute | Qt::AlignLeft | Qt::AlignBottom);     // the name may have two lines
    m_info->setWordWrap(true);
    m_info->setAlignment(Qt::AlignLeft | Qt::AlignTop | Qt::AlignAbsolute);
    m_input->setObjectName("editInput");
    m_input->setFont(MakeUIFont(24, 50));
    m_input->setGeometry(theme::kMargin, 13, width() - 2 * theme::kMargin, 46);
    // Qt emits textEdited for the user's changes, backspace() included, but not for setText(). A
    // number that ShowInput() fills in is thus not sent back to call control, while textChanged
    // below still refreshes the key actions.
    connect(m_input, &QLineEdit::textEdited, this, [this](const QString& text) {
        const std::string input = text.toStdString();
        Send(TALK_ACTION_TEXT_CHANGE, 0, 0, &input);
    });
    connect(m_input, &QLineEdit::textChanged, this, callKeyActions_Refresh);
}

QLabel* CTalkScreen::AddLabel(QLabel* label, const char* name, int y, int size, int weight)
{
    label->setObjectName(name);
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(Qt::AlignLeft | Qt::AlignVCenter | Qt::AlignAbsolute);     // left also in right-to-left text
    label->setFont(MakeUIFont(size, weight));
    label->setGeometry(kTextLeft, y, RECT_ZERO.width() - kTextLeft - theme::kMargin,
                       size * 9 / 5);           // two lines of the smallest size
    return label;
}

// Without a session, as before the first Show() or after Detach(), nothing is sent and the result
// is false, the same as for an action that call control did not use.
bool CTalkScreen::Send(TALK_ACTION_TYPE action, unsigned wParam, int lParam, TalkActionData data) const
{
    return m_session >= 0 && talkLogic_UIEvent(m_session, action, wParam, lParam, data);
}

std::string CTalkScreen::Input() const { return m_input->isHidden() ? "" : m_input->text().toStdString(); }
bool CTalkScreen::GetMarked(DialTarget& party) const { return m_hits->GetMarked(party); }

// ---- Updates from call control

bool CTalkScreen::Show(const DataLogic2UI& data)
{
    const bool isNew = data.iSessionID != m_session || objectName().toStdString() != data.strDlgName;
    Picture picture{TalkFaceOf(data), TalkKeysOf(data), {}, data.caller};
    picture.others = ListOtherCalls(data.iSessionID, picture.face.callId);
    // At a height of 200, for example, 200 / 39 = 5 rows fit, and two other calls leave 3. The
    // subtraction is unsigned, so the height must hold at least the rows of the other calls. The
    // rows are cut before the comparison because m_picture holds them cut as well.
    const size_t place = height() / kRowHeight - picture.others.size();
    picture.face.rows.resize(std::min(picture.face.rows.size(), place));        // the last ones matter least
    // An unchanged snapshot ends here and leaves the cursor and the running countdown alone. isNew
    // is tested too, since two sessions can look the same.
    if (!isNew && picture == m_picture)
        return false;
    m_picture = std::move(picture);
    m_session = data.iSessionID;
    setObjectName(toQString(data.strDlgName));
    m_subject = "call " + std::to_string(m_session);
    m_party = isNew ? 0 : m_party;
    if (isNew)
        m_digits.clear();
    // Must come before m_face is replaced, whose number tells ShowInput() what the previous
    // snapshot said, and before ShowFarEnd() and ShowInfo(), which depend on whether the input is
    // hidden.
    ShowInput(data, isNew);
    // Saved before m_face is replaced. If the snapshot says 10 s but the screen has counted down
    // to 7, min(10, 7) keeps 7; a snapshot with 0 ends the countdown.
    const int secondsLeft = isNew ? 0 : m_face.secondsLeft;
    m_face = m_picture.face;
    if (secondsLeft > 0)                        // continues the countdown
        m_face.secondsLeft = std::min(m_face.secondsLeft, secondsLeft);
    m_keys = m_picture.keys;
    // ShowInfo() places its line by whether ShowFarEnd() has hidden the name. ShowKeys() may
    // replace m_keys by the keys of the selected party, so it must follow their assignment above.
    ShowFarEnd();
    ShowInfo();
    ShowKeys();
    m_hits->Place(kHitsTop, height() - int(m_picture.others.size()) * kRowHeight);
    m_state->setText(toQString(m_face.state));
    SetTitle(m_state->text());
    ShowOthers();
    CountSeconds();
    update();
    Record();
    return isNew;
}

void CTalkScreen::CountSeconds()
{
    // The rows of other calls are built afresh with each tick, so they need the timer too. A
    // running timer is not started again: that would begin a new interval, and frequent snapshots
    // could hold back the tick.
    const bool counts = m_face.showsTime || m_face.secondsLeft > 0 || !m_picture.others.empty();
    if (!counts)
        m_second.stop();
    else if (!m_second.isActive())
        m_second.start(1000, this);
}

void CTalkScreen::Record()
{
    const std::string shown = objectName().toStdString() + " " + std::to_string(m_session) + " " + m_face.number + " " +
                              m_face.name;
    if (std::exchange(m_recorded, shown) != shown)
        standin_record("talk %s", shown.c_str());
    const std::string state = m_face.state + "|" + m_face.info;
    if (std::exchange(m_recordedState, state) != state)
        standin_record("state %s", state.c_str());
}

// Typed text takes precedence over the number in a late update.
void CTalkScreen::ShowInput(const DataLogic2UI& data, bool isNew)
{
    const auto* dial = data.pData.As<DataDial>();
    m_input->setVisible(dial);
    if (!dial)
        return;
    const QString number = toQString(dial->strNumber);
    // A number is taken over if it differs from that of the previous snapshot. If the user has
    // typed 1234 while two snapshots in a row say 123, the input keeps 1234. Once a snapshot says
    // 1234 too, the text is already equal and stays untouched.
    if ((isNew || dial->strNumber != m_face.number) && number != m_input->text())      // otherwise the cursor moves
        m_input->setText(number);
    m_input->setFocus();
}

// Without a name the number takes its place.
void CTalkScreen::ShowFarEnd()
{
    const bool visible = m_input->isHidden() && m_face.rows.empty();
    const bool named = !m_face.name.empty();
    m_name->setText(toQString(m_face.name));
    m_name->setVisible(visible && named);
    m_number->setText(toQString(m_face.number));
    m_number->setVisible(visible);
    m_number->setFont(named ? MakeUIFont(20, 50) : m_name->font());
    m_number->setAlignment(Qt::AlignAbsolute | Qt::AlignLeft | (named ? Qt::AlignTop : Qt::AlignBottom));
    // The label serves in both roles, so font, alignment and geometry are set each time; otherwise
    // the look of the previous call would remain. 36 is the height that AddLabel() gives to size
    // 20.
    m_number->setGeometry(named ? QRect(kTextLeft, kNumberTop, m_name->width(), 36) : m_name->geometry());
}

// Needs no snapshot, so timerEvent() and ShowDigit() can call it in between. Digits 12 and the
// info Busy with 5 s left give "12  Busy. Redialling in 5 s".
void CTalkScreen::ShowInfo()
{
    const bool dials = !m_input->isHidden();
    const int top = m_name->isHidden() ? kNumberTop + 4 : kInfoTop;
    std::string text = m_face.showsTime ? talkUI_GetTalkTimeBySessionId(m_session) : "";
    for (const std::string& part : {m_digits, m_face.info})
        if (!part.empty())
            text += (text.empty() ? "" : "  ") + part;
    if (m_face.secondsLeft > 0)
        text += (text.empty() ? "Redialling in " : ". Redialling in ") + std::to_string(m_face.secondsLeft) + " s";
    const int rows = int(m_face.rows.size()) * kRowHeight;
    // rows is a height in pixels: two rows give 78, and the line starts at 82. On a dial screen it
    // starts at 66, below the input, which ends at 13 + 46 = 59. The geometry comes first because
    // FittingFont() is given the label's size.
    m_info->setGeometry(dials || rows ? theme::kMargin + 4 : kTextLeft, dials ? 66 : rows ? rows + 4 : top,
                        m_info->width(), kInfoHeight);
    const QString shown = toQString(text).left(theme::kMaxLetters);
    m_info->setFont(FittingFont(shown, m_info->size(), 18));
    m_info->setText(shown);

    QPalette look = palette();
    look.setColor(QPalette::WindowText, m_face.tone == TalkFace::QUIET  ? look.color(theme::kQuietText)
                                        : m_face.tone == TalkFace::GOOD ? theme::LampColour(theme::kGreenLamp)
                                                                        : theme::LampColour(theme::kRedLamp));
    m_info->setPalette(look);
}

// Returns up to two rows for the other calls. The active call comes first, then ringing ones, then held ones, the
// latest first. The second row begins with the first call of another kind; each row also tells how many more it stands
// for.
ListRows CTalkScreen::ListOtherCalls(int shown, int callId)
{
    std::vector<std::pair<TalkFace, int>> calls;
    // With a callId of -1 only the session itself is left out. Otherwise sessions that carry the
    // same call under another number are dropped too, or the call would be listed below itself.
    for (const DataLogic2UI& session : CTalklogicManager::GetInstance()->GetSessionData(0, -1))
        if (const TalkFace face = TalkFaceOf(session);
            session.iSessionID != shown && (callId == -1 || face.callId != callId))
            calls.emplace_back(face, session.iSessionID);
    if (calls.empty())
        return {};
    std::stable_sort(calls.begin(), calls.end(), [](const auto& a, const auto& b) {
        return std::tie(a.first.rank, a.first.secondsOnHold) < std::tie(b.first.rank, b.first.secondsOnHold);
    });
    // Splits the sorted calls into two groups with a row each. Ranks 1, 1, 2 give "A and 1 more"
    // and "C". Equal ranks are split after the first call, so three give "A" and "B and 1 more". A
    // single call leaves the second group empty, and the loop skips it.
    auto second = std::find_if(calls.begin(), calls.end(),
                               [&](const auto& call) { return call.first.rank != calls.front().first.rank; });
    if (second == calls.end())
        second = calls.begin() + 1;

    ListRows others;
    for (const auto& [first, end] : {std::pair(calls.begin(), second), std::pair(second, calls.end())}) {
        if (first == end)
            continue;
        others.push_back(ShortForm(first->first));
        others.back().record = OtherCall{first->second, first->first.callId};
        if (end - first > 1)
            others.back().text += " and " + std::to_string(end - first - 1) + " more";
    }
    return others;
}

void CTalkScreen::ShowOthers()
{
    const int count = int(m_picture.others.size());
    // Guards count from the bottom, rows from the top: with two rows, place 0 guards others[1] and
    // place 1 guards others[0]. The action is the session number, so it changes when another call
    // moves into the place.
    for (int place = 0; place < kMaxOthers; ++place)
        m_rowGuards[place].SetAction(
            place < count ? std::to_string(m_picture.others[count - 1 - place].As<OtherCall>().session) : "");
    update();
}

// Requires at least one row, so code that has tested this may index m_face.rows and divide by
// their number.
bool CTalkScreen::IsPartyListShown() const { return objectName() == "CDlgConfManagerUI" && !m_face.rows.empty(); }

void CTalkScreen::SelectParty(int party)
{
    m_party = party;
    ShowKeys();
    update();
}

void CTalkScreen::ShowKeys()
{
    if (IsPartyListShown()) {
        // Parties may have left since the last selection: index 2 with two rows left becomes 1,
        // the last row.
        m_party = std::min(m_party, int(m_face.rows.size()) - 1);
        m_keys = TalkKeysOf(m_face.rows[m_party].As<TalkParty>(), m_picture.caller);
    }
    m_softkeys.clear();
    // The session is part of each action: for another call, the soft keys begin with their first page again.
    const std::string session = std::to_string(m_session) + " ";
    // Keys without a label are blanks that hold a place. They are added as well, to keep the
    // indexes of both lists equal, but get no action. The wParam is included because transfer
    // targets share one action type: session 3, action 12 and wParam 7 give "3 12 7".
    for (const TalkKey& key : m_keys) {
        CSoftKeyBarData shown;
        shown.type = key.tone;
        if (!key.label.empty())
            shown.action = session + std::to_string(key.action) + " " + std::to_string(key.wParam);
        shown.label = toQString(key.label);
        shown.pressAction = key.pressAction;
        m_softkeys.push_back(shown);
    }
    m_okAction = ActionOfOK();
    m_cancelAction = CancelKeyAction();
    GetMainWndInstance()->DrawSoftkey(this);
}

void CTalkScreen::timerEvent(QTimerEvent* event)
{
    if (event->timerId() == m_digitVisible.timerId()) {
        HideLastDigit();
        return ShowInfo();
    }
    // Taken before the count goes down, so redialling is requested once, on the step from 1 to 0.
    // The request is sent last, because it may change the screen.
    const bool calls = m_face.secondsLeft == 1;
    m_face.secondsLeft = std::max(0, m_face.secondsLeft - 1);
    m_picture.others = ListOtherCalls(m_session, m_face.callId);
    ShowOthers();
    ShowInfo();
    if (calls)
        Send(TALK_ACTION_AUTO_REDIAL);
}

// ---- What the user does

void CTalkScreen::OnFocusChanged(bool onTop) { Send(TALK_ACTION_UI_FOCUS, onTop); }

const TalkKey* CTalkScreen::KeyFor(const QString& action) const
{
    // Blanks are ruled out first, or an empty action would find one of them. The pointer holds
    // only until m_keys changes, which is why OnAction() copies the key.
    const auto shown = std::find_if(m_softkeys.begin(), m_softkeys.end(), [&](const CSoftKeyBarData& key) {
        return !key.action.empty() && key.action == action.toStdString();
    });
    return shown == m_softkeys.end() ? nullptr : &m_keys[shown - m_softkeys.begin()];
}

void CTalkScreen::RunLocalAction()
{
    // Delete and Save Contact both come here with TALK_ACTION_NONE; a visible input means a dial
    // screen and thus Delete.
    if (!m_input->isHidden())
        return m_input->backspace();
    OpenPage("contact_edit", 0, PartyOfCall(m_face.number, m_face.name, m_face.account));
}

bool CTalkScreen::OnAction(const QString& action)
{
    const TalkKey* pressed = KeyFor(action);
    if (!pressed)
        return false;
    const TalkKey key = *pressed;               // the screen may change meanwhile
    static const DialTarget kNumberNotEntered;
    if (key.action == TALK_ACTION_NONE)
        RunLocalAction();
    else if (key.action == TALK_ACTION_DPICKUP)
        Send(key.action, key.wParam, key.lParam, &kNumberNotEntered);
    else
        Send(key.action, key.wParam, key.lParam);
    return true;
}

bool CTalkScreen::PressKeyWithAction(TALK_ACTION_TYPE action)
{
    for (size_t i = 0; i < m_keys.size(); ++i)
        if (m_keys[i].action == action)
            return OnAction(toQString(m_softkeys[i].action));
    return false;
}

// OK presses the first green key, else the first key. During a call it only answers: nobody must hold or end a call by
// mistake.
std::string CTalkScreen::ActionOfOK() const
{
    const bool talks = objectName() == "CDlgTalkingUI" || objectName() == "CDlgConferenceUI";
    // The party list skips this search, as its green key answers another call. OK then presses the
    // first key, which mutes or unmutes the selected party.
    for (size_t i = 0; i < m_keys.size() && !IsPartyListShown(); ++i)
        if (talks ? m_keys[i].action == TALK_ACTION_ANSWER : m_keys[i].tone == SOFTKEY_GOOD)
            return m_softkeys[i].action;
    return talks || m_keys.empty() || m_keys[0].tone == SOFTKEY_BAD ? "" : m_softkeys[0].action;
}

// What the cancel key does, for the press guard: see GoBack. If the call rings, call control uses the key to reject it.
CPressAction CTalkScreen::CancelKeyAction() const
{
    // In these two cases GoBack() ends no call. The ringing screen has no key with
    // TALK_ACTION_CANCEL, so there the press counts as a rejection.
    if (IsPartyListShown() || m_face.rank == TalkFace::ON_HOLD)
        return {};
    const auto cancel = std::find_if(m_keys.begin(), m_keys.end(),
                                     [](const TalkKey& key) { return key.action == TALK_ACTION_CANCEL; });
    return cancel == m_keys.end() ? RejectAction(m_session) : cancel->pressAction;
}

bool CTalkScreen::HandleKey(int key)
{
    switch (key) {
        case PHONE_KEY_OK: OnAction(toQString(m_okAction)); return true;
        case PHONE_KEY_CANCEL: return GoBack();
        case PHONE_KEY_UP: Step(-1); return true;
        case PHONE_KEY_DOWN: Step(1); return true;
        default: return false;
    }
}

// The cancel key ends the call in front, unless it is on hold.
bool CTalkScreen::GoBack()
{
    if (GetMainWndInstance()->SoftKeys()->ReturnToFirstPage())
        return true;
    if (IsPartyListShown())
        return PressKeyWithAction(TALK_ACTION_CONF_VIEW);
    // On hold the result is true although nothing is pressed, so the key counts as used and goes
    // no further.
    return m_face.rank == TalkFace::ON_HOLD || PressKeyWithAction(TALK_ACTION_CANCEL);
}

void CTalkScreen::Step(int step)
{
    const int count = int(m_face.rows.size());
    // Adding count makes the step wrap upwards: from party 0 of 3, step -1 gives (0 - 1 + 3) % 3 =
    // 2, whereas -1 % 3 is -1 in C++.
    if (IsPartyListShown())
        SelectParty((m_party + step + count) % count);
    else if (Input().empty())                   // switching would discard the typed number
        talkLogic_SwitchFocusSession(step > 0);
}

// Shows digits that are sent during a call, for example to a voice menu.
void CTalkScreen::ShowDigit(int key)
{
    constexpr size_t kMaxDigitsShown = 12;
    if (!talkLogic_TakesDigits() || !((key >= '0' && key <= '9') || key == '*' || key == '#'))
        return;
    // Stars out the previous digit before the next is added, so no more than one hidden digit is
    // readable. With the delay it stays readable for up to 1 s; without it a star is added at
    // once.
    HideLastDigit();
    const bool hides = configParser_GetConfigInt("EnableHideDTMF") == 1;
    const bool later = configParser_GetConfigInt("EnableDTMFDelay") == 1;
    m_digits += hides && !later ? '*' : static_cast<char>(key);
    // Keeps the last 12: of 13 digits, 13 - min(13, 12) = 1 is erased at the front, of 5 none.
    m_digits.erase(0, m_digits.size() - std::min(m_digits.size(), kMaxDigitsShown));
    if (hides && later)
        m_digitVisible.start(1000, this);
    ShowInfo();
}

void CTalkScreen::HideLastDigit()
{
    // The running timer marks a digit that is still readable. Show() may have cleared m_digits
    // meanwhile, and back() needs a non-empty string.
    if (m_digitVisible.isActive() && !m_digits.empty())
        m_digits.back() = '*';
    m_digitVisible.stop();
}

bool CTalkScreen::eventFilter(QObject*, QEvent* event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key < PHONE_KEY_HOTKEY1 || key > PHONE_KEY_HOTKEY4)     // not for soft keys, whose function it could change
        Send(TALK_ACTION_PRE_KEYPRESS, key);
    if (m_hits->HandleKey(key))
        return true;
    const TalkKey* softkey = KeyFor(GetMainWndInstance()->SoftKeys()->Action(key - PHONE_KEY_HOTKEY1));
    // Copied before the next Send(), which may replace m_keys and leave softkey dangling.
    const std::string type = softkey ? softkey->type : "";
    const bool used = Send(TALK_ACTION_KEYPRESS, key, 0, type.empty() ? TalkActionData() : &type);
    // Digits are shown whether or not call control used the key. The tests below stop at the first
    // that is true, so HandleKey() gets what the others left. A false result lets Qt deliver the
    // key to the watched widget.
    ShowDigit(key);
    return used || voice_IsChannelKey(key) || HandleKey(key);
}

void CTalkScreen::mouseReleaseEvent(QMouseEvent* event)
{
    const int row = int(event->position().y()) / kRowHeight;
    if (IsPartyListShown() && row < int(m_face.rows.size()))
        return SelectParty(row);
    // At a height of 240 with two other calls, y = 200 gives 39 / 39 = 1 and other = 2 - 1 - 1 =
    // 0, the upper row. other >= 0 also keeps fromBelow within m_rowGuards. The guard is asked
    // last, once a tap has hit a row.
    const int fromBelow = (height() - 1 - int(event->position().y())) / kRowHeight;
    const int other = int(m_picture.others.size()) - 1 - fromBelow;
    if (other >= 0 && fromBelow >= 0 && m_rowGuards[fromBelow].AcceptPress())
        OnOtherCallTapped(m_picture.others[other].As<OtherCall>());
}

// On the transfer screen the other calls are targets: a tap transfers there.
void CTalkScreen::OnOtherCallTapped(const OtherCall& other)
{
    // AddTransferTargets() puts the call ID into wParam. The plain transfer key has 0 there and
    // must not match.
    const bool isTarget = std::any_of(m_keys.begin(), m_keys.end(), [&](const TalkKey& key) {
        return key.action == TALK_ACTION_TRAN && key.wParam != 0 && key.wParam == unsigned(other.callId);
    });
    if (isTarget)
        Send(TALK_ACTION_TRAN, other.callId);
    else
        talkLogic_SetFocusSessionByID(other.session);
}

void CTalkScreen::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    for (int row = 0; row < int(m_face.rows.size()); ++row)
        DrawRow(painter, {0, 1 + row * kRowHeight, width(), kRowHeight}, palette(), m_face.rows[row],
                IsPartyListShown() && row == m_party);
    if (!m_number->isHidden())
        DrawPicture(painter, {theme::kMargin, 20, kPictureSize, kPictureSize},
                    m_face.picture.empty() ? DIRECTORY_ICON_PHOTO : Icon(m_face.picture));
    // The last row ends at the lower edge, as mouseReleaseEvent() assumes; both must change
    // together.
    int y = height() - int(m_picture.others.size()) * kRowHeight;
    for (const ListRow& other : m_picture.others) {
        DrawRow(painter, {0, y, width(), kRowHeight}, palette(), other, false);
        y += kRowHeight;
    }
}
