// Base of every screen. The dialog manager (UIManager.h) makes, shows and closes dialogs by name.
#pragma once
#include <QDialog>
#include <QPushButton>
#include <string>
#include <vector>
#include "PressGuard.h"

enum SOFTKEY_TONE : int { SOFTKEY_PLAIN, SOFTKEY_GOOD /* green */, SOFTKEY_BAD /* red */ };

class qSoftButton : public QPushButton          // a key of the bar below the screen
{
    Q_OBJECT
public:
    explicit qSoftButton(QWidget* parent);
    void SetTone(int tone);
    QString GetActionText() const;
    void SetActionText(const QString& action);
signals:
    void SoftKeyClicked(qSoftButton* button);   // by touch, key or program
protected:
    void paintEvent(QPaintEvent* event) override;
private:
    QString m_action;
    int m_tone = SOFTKEY_PLAIN;
};

struct CSoftKeyBarData
{
    int         type = SOFTKEY_PLAIN;
    std::string action;
    QString     label;               // translated by the dialog
    std::string slot;                // text that SLOT() makes, for example "1OnSoftKeyAction(qSoftButton*)"
    QObject*    receiver = nullptr;  // null: a press calls OnAction(action) of the dialog
    CPressAction pressAction = {};   // for the press guard; empty: `action` is used
    void InitData() { *this = CSoftKeyBarData(); }
};

enum WINDOW_TYPE
{
    WINDOW_PAGE = 0, WINDOW_IDLE = 1, WINDOW_TALK = 2, WINDOW_XML_BROWSER = 11, WINDOW_WIZARD = 12,
    WINDOW_IMAGE = 15                // covers the whole screen
};

class CBaseDialog : public QDialog
{
    Q_OBJECT
public:
    // Embedded in its parent, by default the main window, unless the flags contain a window type.
    explicit CBaseDialog(QWidget* parent = nullptr, Qt::WindowFlags flags = Qt::WindowFlags());

    virtual void Init();                            // once after creation
    virtual void Uninit();                          // once when it is closed
    virtual void SetData(void* data);
    virtual void OnReturnToIdle();                  // before a call or the lock closes it
    virtual bool WaitsBelowCall() const;            // true: stays open below the call instead; default: false
    virtual void OnFocusChanged(bool onTop);        // it became the top dialog or stopped being it
    virtual bool IsShowSoftkey();                   // default: true
    virtual bool OnAction(const QString& action);   // default: false
    bool eventFilter(QObject* object, QEvent* event) override;   // gets each phone key first; default: false

    void InitSoftKeyData();                         // four empty keys
    void SetTitle(const QString& title);

    int      m_windowType = WINDOW_PAGE;
    unsigned m_attributes = 0;
    QString  m_title;
    std::vector<CSoftKeyBarData> m_softkeys;        // drawn by CMainWnd::DrawSoftkey; with more than four: "More"
    std::string m_okAction;                         // action of the soft key that OK presses; empty: the first one
    CPressAction m_cancelAction;                    // of the cancel key, if it does more than go back
    std::string m_subject;                          // what typed text is for, such as a call; empty: the dialog

protected:
    void keyPressEvent(QKeyEvent* event) override;  // ignores the event, so Esc and Enter close nothing
};

struct CDialogFactory
{
    static void RegisterDialog(const char* className, CBaseDialog* (*create)());
};
