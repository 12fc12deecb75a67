// Kinds of edited text. A key always enters its own character; an input method is only a name on the soft key "IME".
#pragma once
#include <QLineEdit>
#include <QString>

enum EDIT_TYPE
{
    EDIT_TYPE_NAME = 0, EDIT_TYPE_PASSWORD = 2, EDIT_TYPE_IPV4 = 5, EDIT_TYPE_IPV6 = 6,
    EDIT_TYPE_IPV4_MASK = 8, EDIT_TYPE_IPV6_PREFIX = 9, EDIT_TYPE_NUMBER = 13, EDIT_TYPE_LONG_NAME = 20,
    EDIT_TYPE_TEXT = 21                         // of any length
};

class CCheckFormat
{
public:
    static void SetMaxLength(QLineEdit* edit, EDIT_TYPE type);
    static bool IsFormatValid(const QString& text, EDIT_TYPE type);
};

void    qInstallIME(QWidget* edit, const char* methods);    // names separated by commas; the first is current
void    qUninstallIME(QWidget* edit);
QString qGetIMETitle(QWidget* edit);                        // the current method; "" for null and without a list
void    inputMethod_Next(QWidget* edit);                    // null allowed; after the last method comes the first
void    SetCurrentInputMethod(QLineEdit* edit, EDIT_TYPE type);
void    qReturnEdit(QWidget* edit);                         // no effect: no text is ever pending
// Call it when the cursor enters an edit. Selects a stored password, so that the first key replaces it: the user cannot
// see it to change a part. Any other text is not selected.
void    inputMethod_BeginEdit(QLineEdit* edit);
void    qOnBackspaceClicked(QWidget* widget);               // in the widget, or in its focus widget if it is no edit
