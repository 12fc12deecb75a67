// One message box. It takes its keys from inputHook_SendKey. Without a time limit it belongs to the screen over which
// it opens, and closes when that is closed or covered.
#pragma once
#include <QWidget>
#include <functional>
#include <vector>
#include "BaseDialog.h"

class CPopupBox : public QWidget {
public:
    CPopupBox(const QString& title, const QString& text, const QString& button1, const QString& button2);

    // Returns at once; `answered` gets the POPUPBOX_RESULT when the box has closed. timeMs 0: no limit.
    void Open(int timeMs, std::function<void(int result)> answered);
    int Run(int timeMs);                        // like Open, but waits until the box closes or the program ends
    void Close(int result);
    std::vector<CSoftKeyBarData> Keys() const;  // what the soft keys show
    const QString& Text() const { return m_text; }

    static CPopupBox* Top();                    // the newest open box, null without one
    static CPopupBox* Find(const QString& title);       // the newest open one
    static void CloseBoxesOf(const CBaseDialog* screen);
    static bool TopHandlesKey(int key);
    static int CountRunning();                  // unfinished Run calls; a closed box may still wait for an inner one

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent*) override {}      // keeps it from the screen below

private:
    const QString m_title, m_text, m_button1, m_button2;
    const bool m_closesByOk;                    // OK presses button2, since only that has a label
    const CBaseDialog* m_screen = nullptr;
    std::function<void(int result)> m_answered;
    QRect m_panel;
};
