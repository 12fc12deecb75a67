// The application object of the user interface and the areas of its screen.
#pragma once
#include <QApplication>
#include <QColor>
#include <QRect>
#include <QString>
#include <string>
#include "etlQt.h"

// Built once, after the style. Its thread is "app_phoneui".
class QDSKApplication : public QApplication
{
public:
    QDSKApplication(int& argc, char** argv);
    bool notify(QObject* receiver, QEvent* event) override;     // turns the PC's keyboard into the phone's keys
private:
    bool Deliver(QObject* receiver, QEvent* event);

    etlQtQueue m_queue;                         // messages of "app_phoneui" in the Qt event loop
};

const QRect  RECT_XMLBrowser(0, 0, 480, 232);   // edges (0, 0) to (479, 231)
const QRect  RECT_ZERO(0, 34, 480, 198);        // edges (0, 34) to (479, 231)
const QColor THEME_COLOR(0, 0, 0);              // text of the XML browser

inline QString toQString(const std::string& text) { return QString::fromUtf8(text.data(), int(text.size())); }

// ---- Not called in this phone

inline QString toQString(const char* text) { return QString::fromUtf8(text); }   // also takes chReferenceStringT<char>
