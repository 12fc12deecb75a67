#include "DlgStartwise.h"
#include <QComboBox>
#include <QKeyEvent>
#include <QLabel>
#include <algorithm>
#include "FindRow.h"
#include "InputHook.h"
#include "InputMethod.h"
#include "Language.h"
#include "MainWnd.h"
#include "Pages/DlgZeroNetwork.h"
#include "Pages/DlgZeroStatus.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "configParser.h"
#include "screenglow.h"
#include "startwise.h"
#include "startwiseui.h"
#include "trace.h"

struct WizardKey {
    const char *label = "", *action = "";
};

// An empty action: the key does nothing on this page.
static const struct ZeroPage {
    ZeroPageType id;
    const char *name, *title, *text;
    WizardKey keys[4];
    const char *okAction, *cancelAction;
    DELAY_OPERATOR_TYPE delay;
} kPages[] = {
    {ZERO_PAGE_MAIN, ZERO_MAIN, "Startwise", "Update, ok or cancel?",
     {{"Cancel", "Quit"}, {"Status", "status"}, {}, {"OK", "next"}}, "next", "Quit", DELAY_NONE},
    {ZERO_PAGE_NETWORK, ZERO_NETWORK, "Network", "",
     {{"Back", "back"}, {"", "IME"}, {"Switch", "IMEDELETE"}, {"Next", "next"}}, "next", "back", DELAY_NONE},
    {ZERO_PAGE_UPDATING, ZERO_UPDATING, "Startwise", "Config Updating",
     {{}, {}, {}, {"Cancel", "Cancel"}}, "", "Cancel", DELAY_NONE},
    {ZERO_PAGE_UPDATE_FAIL, ZERO_UPDATE_FAIL, "Startwise", "Update Skipped",
     {{}, {}, {}, {"OK", "Quit"}}, "Quit", "Quit", DELAY_UPDATE_FAIL},
    {ZERO_PAGE_UPDATE_FINISH, ZERO_UPDATE_FINISH, "Startwise", "Update finish",
     {{}, {}, {}, {"OK", "Quit"}}, "Quit", "Quit", DELAY_UPDATE_FINISH},
    {ZERO_PAGE_NETWORK_CHECK, ZERO_NETWORK_CHECK, "Startwise", "Network Checking...",
     {{}, {}, {}, {"Cancel", "Cancel"}}, "", "Cancel", DELAY_NONE},
    {ZERO_PAGE_NETWORK_FAIL, ZERO_NETWORK_FAIL, "Startwise", "Network Unavailable",
     {}, "", "", DELAY_NETWORK_FAIL},
    {ZERO_PAGE_REBOOTING, ZERO_REBOOTING, "Startwise", "Network changed. Rebooting", {}, "", "", DELAY_NONE},
    {ZERO_PAGE_REDIRECTOR_NOTE, ZERO_REDIRECTOR_NOTE, "", "Sending Provision Requests...",
     {{}, {}, {}, {"Cancel", "Cancel"}}, "", "Cancel", DELAY_NONE},
    {ZERO_PAGE_REDIRECTOR_CONFIG, ZERO_REDIRECTOR_CONFIG, "Redirector", "",
     {{"Submit", "submit"}, {"", "IME"}, {"Delete", "IMEDELETE"}, {"Exit", "exit"}}, "submit", "exit", DELAY_NONE},
    {ZERO_PAGE_REDIRECTOR_FAILED, "zero_redirector_failed", "Redirector", "Redirct Updating Failed",
     {{}, {}, {}, {"Exit", "exit"}}, "", "exit", DELAY_UPDATE_FAIL},
    {ZERO_PAGE_REDIRECTOR_FINISH, "zero_redirector_finish", "Redirector", "Update finish",
     {{}, {}, {}, {"OK", "Quit"}}, "Quit", "Quit", DELAY_UPDATE_FINISH},
    {ZERO_PAGE_STATUS, ZERO_STATUS, "Status", "", {{}, {}, {}, {"OK", "back"}}, "back", "back", DELAY_NONE},
};

static const ZeroPage& PageOf(ZeroPageType type)
{
    static const ZeroPage kUnknown = {ZERO_PAGE_UNKNOWN, "", "Startwise", "", {}, "", "", DELAY_NONE};
    const ZeroPage* page = FindRow(kPages, type);
    return page ? *page : kUnknown;
}

static QString Translated(const char* text) { return GetLanguageHelper()->TranslateText(text); }

// Keeps the screen bright and the wizard open while it waits for the user.
static void KeepScreenOn(bool keep)
{
    backlight_OpenBacklightEvent(!keep);
    GetMainWndInstance()->SetTimerLock(keep);
    GetMainWndInstance()->SetCheckTimerActive(!keep);
}

static QLineEdit* AddFormRow(QFrame* form, int y, const char* label, const char* inputMethods, EDIT_TYPE type)
{
    auto* text = new QLabel(Translated(label), form);
    text->setFont(MakeUIFont(16, 50));
    text->setGeometry(theme::kMargin, y, 130, 34);
    auto* edit = new QLineEdit(form);
    edit->setGeometry(150, y, 480 - 150 - theme::kMargin, 34);
    SetLineEditStyle(edit);
    qInstallIME(edit, inputMethods);
    SetCurrentInputMethod(edit, type);
    CCheckFormat::SetMaxLength(edit, type);
    return edit;
}

CDlgStartwise::CDlgStartwise()
    : m_labText(new QLabel(this)), m_frmRedirector(new QFrame(this)),
      m_pNetworkPage(new CDlgZeroNetwork(this, [this] { DoFocusChanged(); })), m_pStatusPage(new CDlgZeroStatus(this))
{
    m_windowType = WINDOW_WIZARD;
    resize(RECT_ZERO.size());
    m_labText->setGeometry(0, 0, RECT_ZERO.width(), 180);
    m_labText->setFont(MakeUIFont(24, 75));
    m_labText->setAlignment(Qt::AlignCenter);

    m_frmRedirector->setGeometry(0, 50, RECT_ZERO.width(), 100);
    m_editUserName = AddFormRow(m_frmRedirector, 0, "User Name", "123_Dial,abc,ABC,2aB", EDIT_TYPE_NAME);
    m_editPassword = AddFormRow(m_frmRedirector, 45, "Password", "abc,ABC,Hebrew,2aB,123", EDIT_TYPE_PASSWORD);
    m_editPassword->setEchoMode(QLineEdit::Password);
    for (QLineEdit* edit : {m_editUserName, m_editPassword})
        edit->installEventFilter(this);

    connect(&m_remainTimer, &QTimer::timeout, this, [this] { OnRemainTimeOut(); });
    connect(&m_delayTimer, &QTimer::timeout, this, [this] { OnDelayOperator(); });
}

void CDlgStartwise::Init()
{
    m_bStartRemain = true;
    KeepScreenOn(true);
}

void CDlgStartwise::Uninit()
{
    m_remainTimer.stop();
    m_delayTimer.stop();
    KeepScreenOn(false);
    zero_Exit();
}

void CDlgStartwise::SetData(void*)
{
    UpdateTitle();
    SetSoftkeyData();
}

// The page

ZeroPageType CDlgStartwise::ActionToType(const std::string& page)
{
    app_log(MODULE_WIZARD_SCREENS, 6, "CDlgStartwise::ActionToType Action(%s)\n", page.c_str());
    const auto row =
        std::find_if(std::begin(kPages), std::end(kPages), [&](const auto& row) { return page == row.name; });
    const auto type = row == std::end(kPages) ? ZERO_PAGE_UNKNOWN : row->id;
    app_log(MODULE_WIZARD_SCREENS, 6, "CDlgStartwise::ActionToType eType(%d)\n", type);
    return type;
}

void CDlgStartwise::SetPageType(const std::string& page)
{
    m_strPageAction = page;
    m_ePageType = ActionToType(page);
    m_remainTimer.stop();
    m_delayTimer.stop();
    RefreshPage();
}

bool CDlgStartwise::HasChanges() const
{
    return m_ePageType == ZERO_PAGE_NETWORK && m_pNetworkPage->IsStatusChanged();
}

void CDlgStartwise::RefreshPage()
{
    const ZeroPage& page = PageOf(m_ePageType);
    m_labText->setText(Translated(page.text));
    if (m_ePageType == ZERO_PAGE_MAIN && m_bStartRemain)
        StartRemain();
    else if (m_ePageType == ZERO_PAGE_NETWORK)
        m_pNetworkPage->Init();
    else if (m_ePageType == ZERO_PAGE_STATUS)
        m_pStatusPage->LoadPageData();

    m_labText->setVisible(*page.text);
    m_pNetworkPage->setVisible(m_ePageType == ZERO_PAGE_NETWORK);
    m_pStatusPage->setVisible(m_ePageType == ZERO_PAGE_STATUS);
    m_frmRedirector->setVisible(m_ePageType == ZERO_PAGE_REDIRECTOR_CONFIG);
    if (m_ePageType == ZERO_PAGE_REDIRECTOR_CONFIG) {
        m_editUserName->clear();
        m_editPassword->clear();
        m_editUserName->setFocus();
    }
    UpdateTitle();
    DoFocusChanged();
    if (page.delay)
        DelayOperator(page.delay);
}

void CDlgStartwise::UpdateTitle() { SetTitle(Translated(PageOf(m_ePageType).title)); }

void CDlgStartwise::SetSoftkeyData()
{
    InitSoftKeyData();
    auto* edit = qobject_cast<QLineEdit*>(focusWidget());
    for (size_t i = 0; i < m_softkeys.size(); ++i) {
        const WizardKey& key = PageOf(m_ePageType).keys[i];
        m_softkeys[i].action = key.action;
        m_softkeys[i].label = Translated(key.label);
        if (m_softkeys[i].action == "IME")
            m_softkeys[i].label = qGetIMETitle(edit);
        else if (m_softkeys[i].action == "IMEDELETE" && edit)
            m_softkeys[i].label = Translated("Delete");
    }
}

void CDlgStartwise::DoFocusChanged()
{
    SetSoftkeyData();
    GetMainWndInstance()->DrawSoftkey(this);
}

// What the user does

void CDlgStartwise::Release()
{
    m_remainTimer.stop();
    KeepScreenOn(false);
}

bool CDlgStartwise::OnAction(const QString& action)
{
    app_log(MODULE_WIZARD_SCREENS, 6, "CDlgStartwise::handleSoftKeyAction(%s)\n", action.toStdString().c_str());
    m_bStartRemain = false;
    if (action == "Quit" || action == "exit" || action == "Cancel") {
        Release();
        Startwise_Destroy();
    } else if (action == "next" || action == "status") {
        Release();
        if (m_ePageType != ZERO_PAGE_NETWORK || m_pNetworkPage->SaveNetworkData())
            zero_EnterNextStage(m_strPageAction, action.toStdString());
    } else if (action == "back") {
        zero_EnterNextStage(m_strPageAction, "back");
    } else if (action == "submit") {
        SubmitLogin();
    } else if (action == "IME") {
        GetMainWndInstance()->SwitchNextIMEName(focusWidget());
    } else if (action == "IMEDELETE") {
        if (qobject_cast<QComboBox*>(focusWidget()))
            HandleKey(PHONE_KEY_RIGHT);
        else
            qOnBackspaceClicked(this);
    } else {
        app_log(MODULE_WIZARD_SCREENS, 4, "CDlgStartwise::OnUIAction strAction error!\n");
    }
    return true;
}

void CDlgStartwise::SubmitLogin()
{
    qReturnEdit(m_editUserName);
    qReturnEdit(m_editPassword);
    zero_SetRedirectData(m_editUserName->text().trimmed().toStdString(),
                         m_editPassword->text().trimmed().toStdString());
    zero_EnterNextStage(m_strPageAction, "next");
}

bool CDlgStartwise::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() == QEvent::KeyPress)
        return HandleKey(static_cast<QKeyEvent*>(event)->key());
    if (event->type() == QEvent::FocusIn && (object == m_editUserName || object == m_editPassword))
        DoFocusChanged();
    return false;
}

bool CDlgStartwise::HandleKey(int key)
{
    if (key == PHONE_KEY_OK || key == PHONE_KEY_CANCEL) {
        const ZeroPage& page = PageOf(m_ePageType);
        const char* action = key == PHONE_KEY_OK ? page.okAction : page.cancelAction;
        return !*action || OnAction(action);
    }
    QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier);
    switch (m_ePageType) {
        case ZERO_PAGE_NETWORK: return m_pNetworkPage->eventFilter(this, &press);
        case ZERO_PAGE_STATUS: return m_pStatusPage->eventFilter(this, &press);
        case ZERO_PAGE_REDIRECTOR_CONFIG: return HandleFormKey(key);
        default: return false;
    }
}

bool CDlgStartwise::HandleFormKey(int key)
{
    QLineEdit* edit = m_editPassword->hasFocus() ? m_editPassword : m_editUserName;
    if (key == PHONE_KEY_UP || key == PHONE_KEY_DOWN) {
        QLineEdit* other = edit == m_editUserName ? m_editPassword : m_editUserName;
        other->setFocus();
        other->selectAll();
        return true;
    }
    const bool isAllSelected = edit->hasSelectedText() && edit->selectedText() == edit->text();
    if (!isAllSelected || (key != PHONE_KEY_LEFT && key != PHONE_KEY_RIGHT))
        return false;
    edit->setCursorPosition(key == PHONE_KEY_LEFT ? 0 : int(edit->text().size()));
    return true;
}

// Timers, which only act while the wizard is on top

void CDlgStartwise::StartRemain()
{
    m_nRemainTime = configParser_GetConfigInt("ZeroWaitTime");
    if (m_nRemainTime < 1)
        m_nRemainTime = 10;
    m_remainTimer.start(1000);
    ShowRemainingTime();
}

void CDlgStartwise::ShowRemainingTime()
{
    m_labText->setText(Translated(PageOf(m_ePageType).text) + QString("\n%1 s").arg(m_nRemainTime));
}

void CDlgStartwise::OnRemainTimeOut()
{
    if (!LogicUIManager_IsTopWndZero())
        return;
    if (m_nRemainTime < 2) {
        m_remainTimer.stop();
        Startwise_Destroy();
        return;
    }
    --m_nRemainTime;
    ShowRemainingTime();
}

void CDlgStartwise::DelayOperator(DELAY_OPERATOR_TYPE type)
{
    m_eDelayOperator = type;
    m_delayTimer.start(3000);
}

void CDlgStartwise::OnDelayOperator()
{
    if (!LogicUIManager_IsTopWndZero())
        return;
    if (m_eDelayOperator == DELAY_NETWORK_FAIL)
        Startwise_OpenDlg(ZERO_NETWORK);
    else
        Startwise_Destroy();
}
