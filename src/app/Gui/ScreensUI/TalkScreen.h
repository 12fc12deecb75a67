// The talk screen: shows the session in focus, the others in short below it, and passes keys to call control.
#pragma once
#include <QBasicTimer>
#include <array>
#include "PressGuard.h"
#include "TalkFace.h"
#include "TalkSoftKeys.h"

class CDialHits;
class QLabel;
class QLineEdit;

class CTalkScreen : public CBaseDialog {
public:
    CTalkScreen();
    static CBaseDialog* CreateInstance() { return new CTalkScreen; }

    // Copies what it shows, and draws only what differs. Returns true if the session or the dialog has changed.
    bool Show(const DataLogic2UI& data);
    int  SessionId() const { return m_session; }
    std::string Input() const;                  // "" when no number is being entered
    bool GetMarked(DialTarget& party) const;    // contact selected below the number; false: none
    void Detach() { m_session = -1; }           // sends no more actions to call control

    void OnFocusChanged(bool onTop) override;
    bool OnAction(const QString& action) override;
    bool eventFilter(QObject* object, QEvent* event) override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    QLabel* AddLabel(QLabel* label, const char* name, int y, int size, int weight);
    void ShowInput(const DataLogic2UI& data, bool isNew);
    void ShowFarEnd();
    void ShowInfo();
    void ShowKeys();
    static ListRows ListOtherCalls(int session, int callId);
    void ShowOthers();
    void Record();
    void CountSeconds();
    bool IsPartyListShown() const;              // of a conference
    void SelectParty(int party);
    bool HandleKey(int key);
    bool GoBack();
    void OnOtherCallTapped(const OtherCall& other);
    void ShowDigit(int key);
    void HideLastDigit();                       // replaces it by "*" if it is still shown
    void Step(int step);
    const TalkKey* KeyFor(const QString& action) const;         // of the soft key with this action, or null
    bool PressKeyWithAction(TALK_ACTION_TYPE action);   // the first key with this action
    std::string ActionOfOK() const;
    CPressAction CancelKeyAction() const;
    void RunLocalAction();                      // of a key that the screen handles itself
    bool Send(TALK_ACTION_TYPE action, unsigned wParam = 0, int lParam = 0, TalkActionData data = nullptr) const;

    int m_session = -1;
    struct Picture {
        TalkFace face;
        std::vector<TalkKey> keys;
        ListRows others;                        // the record is an OtherCall
        int caller = -1;                        // session that "Answer" answers
        bool operator==(const Picture& other) const
        {
            return face == other.face && keys == other.keys && SameRows(others, other.others) && caller == other.caller;
        }
    };
    static constexpr int kMaxOthers = 2;        // that fit below the one in focus
    Picture m_picture;                          // latest state from call control
    std::array<CPressGuard, kMaxOthers> m_rowGuards;            // of the other calls, from the bottom up
    TalkFace m_face;
    std::vector<TalkKey> m_keys;
    int m_party = 0;                            // selected party of a conference
    std::string m_digits;                       // the last ones typed into the call
    std::string m_recorded, m_recordedState;
    QBasicTimer m_second;                       // runs while the screen shows a duration or countdown
    QBasicTimer m_digitVisible;                 // while the last digit is shown, though digits are hidden

    QLabel* const m_state;
    QLabel* const m_name;
    QLabel* const m_number;
    QLabel* const m_info;
    QLineEdit* const m_input;
    CDialHits* const m_hits;
};
