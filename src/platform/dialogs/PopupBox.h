#pragma once
#include <QEventLoop>
#include <QWidget>
#include <vector>
#include "BaseDialog.h"

// One message box. It covers the screen below the caller's and takes its keys from inputHook_SendKey.
class CPopupBox : public QWidget {
public:
    CPopupBox(const QString& title, const QString& text, const QString& button1, const QString& button2);

    int Run(int timeMs);                        // until Close, or until the program ends
    void Close(int result);
    std::vector<CSoftKeyBarData> Keys() const;  // what the soft keys show

    static CPopupBox* Top();                    // the newest open box, null without one
    static CPopupBox* Find(const QString& title);       // the newest open one
    static bool TopUses(int key);
    static int RunningCalls();                  // also those whose box is closed, but which wait for an inner one

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent*) override {}      // not for the screen below

private:
    const QString m_title, m_button1, m_button2;
    QEventLoop m_loop;
    int m_result;
    QRect m_panel;
};
