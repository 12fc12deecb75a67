#include "XMLInputFrame.h"
#include <QEvent>
#include <QLabel>
#include <QLineEdit>
#include <algorithm>
#include "InputHook.h"
#include "InputMethod.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "Widgets/TextFitting.h"

constexpr int kRowHeight = 32;
constexpr int kLongestText = 128;               // characters

CXMLInputFrame::CXMLInputFrame() = default;

void CXMLInputFrame::AddItem(const std::list<InputField*>& fields)
{
    const int full = RECT_XMLBrowser.width() - 2 * theme::kMargin;
    const bool isBeside = m_mode == INPUT_DISPLAY_CONDENSED;
    int y = 0;
    for (const InputField* field : fields) {
        auto* prompt = new QLabel(this);
        prompt->setTextFormat(Qt::PlainText);
        setFontStyle(18, 75, prompt, true);
        SetWgtFontColor(prompt, FONT_TYPE_TEXT, Qt::color0);
        prompt->setGeometry(theme::kMargin, y, isBeside ? full / 2 - 6 : full, kRowHeight);
        prompt->setText(replaceLabelText(toQString(field->prompt), prompt));

        auto* edit = new QLineEdit(this);
        SetLineEditByInputField(*field, edit);
        if (!isBeside)
            y += kRowHeight;
        edit->setGeometry(isBeside ? theme::kMargin + full / 2 : theme::kMargin, y + 2, isBeside ? full / 2 : full,
                          kRowHeight - 4);
        edit->installEventFilter(this);
        m_edits.push_back(edit);
        y += kRowHeight;
    }
    resize(RECT_XMLBrowser.width(), y);
}

void CXMLInputFrame::SetLineEditByInputField(const InputField& field, QLineEdit* edit)
{
    const bool isOpen = field.editable && field.type != INPUT_EMPTY;
    const bool isNumber = field.type == INPUT_IP || field.type == INPUT_NUMBER;
    edit->setObjectName("QLineEdit");
    SetLineEditStyle(edit);
    if (field.password)
        edit->setEchoMode(QLineEdit::Password);
    edit->setEnabled(isOpen);
    edit->setReadOnly(!isOpen);
    edit->setMaxLength(kLongestText);
    edit->setText(toQString(field.defaultText));
    qInstallIME(edit, isNumber ? "123" : "2aB,123,abc,ABC,Hebrew");
}

int CXMLInputFrame::GetItemIndex() const
{
    const auto edit = std::find(m_edits.begin(), m_edits.end(), focusWidget());
    return edit == m_edits.end() ? -1 : int(edit - m_edits.begin());
}

void CXMLInputFrame::SetItemIndex(int field)
{
    if (field >= 0 && field < int(m_edits.size()))
        m_focused = m_edits[field];
}

XBPageData CXMLInputFrame::GetLineEditValue() const
{
    XBPageData values;
    for (const QLineEdit* edit : m_edits)
        values[int(values.size())] = edit->text().toStdString();
    return values;
}

void CXMLInputFrame::SetLineEditValue(const XBPageData& values)
{
    for (const auto& [field, text] : values)
        m_edits[field]->setText(toQString(text));
}

// The focus

void CXMLInputFrame::SetFrameFocusItem(int field)
{
    std::vector<QLineEdit*> open;
    std::copy_if(m_edits.begin(), m_edits.end(), std::back_inserter(open),
                 [](auto* edit) { return !edit->isReadOnly(); });
    if (!open.empty())
        m_focused = open[field < int(open.size()) ? field : 0];
}

void CXMLInputFrame::showEvent(QShowEvent*)
{
    if (!m_focused)
        return;
    m_focused->setFocus();
    emit currentFocusWgtChange(m_focused->geometry());
}

bool CXMLInputFrame::eventFilter(QObject* object, QEvent* event)
{
    auto* edit = qobject_cast<QLineEdit*>(object);
    if (edit && event->type() == QEvent::FocusIn) {
        m_focused = edit;
        emit FocusWgtChange();
        edit->end(false);
    }
    return false;
}

bool CXMLInputFrame::ProcessKey(int key)
{
    if (key != PHONE_KEY_UP && key != PHONE_KEY_DOWN)
        return false;
    key == PHONE_KEY_UP ? MoveUp() : MoveDown();
    return true;
}

void CXMLInputFrame::MoveDown() { Move(1); }
void CXMLInputFrame::MoveUp() { Move(-1); }

void CXMLInputFrame::Move(int step)
{
    const int from = GetItemIndex(), count = int(m_edits.size());
    if (from < 0)
        return;
    int to = from;
    do {
        to = (to + step + count) % count;
    } while (to != from && m_edits[to]->isReadOnly());
    m_edits[to]->setFocus();
    m_edits[to]->selectAll();
    emit currentFocusWgtChange(m_edits[to]->geometry());
}

DlgInput::DlgInput(QWidget* parent) : QFrame(parent), m_page(new CScrollPage(this)), m_form(new CXMLInputFrame)
{
    m_page->SetChildPage(m_form, 0, false);
    connect(m_form, &CXMLInputFrame::FocusWgtChange, this, &DlgInput::FrameFocusChange);
    connect(m_form, &CXMLInputFrame::currentFocusWgtChange, m_page, &CScrollPage::OnChildPageFocusWgtChange);
}

void DlgInput::resizeEvent(QResizeEvent*) { m_page->setGeometry(rect()); }
