#include "InputMethod.h"
#include <QStringList>
#include <QVariant>
#include <algorithm>
#include <climits>
#include "AddressText.h"
#include "DeviceLib.h"
#include "FindRow.h"

static const char* const kMethods = "inputMethods";             // properties of the edit
static const char* const kCurrentMethod = "inputMethod";

static bool IsAnyText(const QString&) { return true; }
static bool IsDigit(QChar c) { return c >= QChar('0') && c <= QChar('9'); }

static bool IsPrintableAscii(const QString& text)
{
    return std::all_of(text.begin(), text.end(), [](QChar c) { return c >= QChar(' ') && c <= QChar('~'); });
}

static bool IsNumber(const QString& text)
{
    return !text.isEmpty() && std::all_of(text.begin(), text.end(), IsDigit);
}

static bool IsIPv4(const QString& text) { return IsIPv4(text.toUtf8().constData()); }
static bool IsIPv6(const QString& text) { return netIsValidIPV6(text.toUtf8().constData()); }
static bool IsIPv4Mask(const QString& text) { return IsNetmask(text.toUtf8().constData()); }

static bool IsIPv6Prefix(const QString& text)
{
    return IsNumber(text) && text.toUInt() >= 1 && text.toUInt() <= 128;
}

struct EditKind {
    EDIT_TYPE id;
    int       longest;
    bool      digits;                           // entered with the method "123"
    bool      (*isValid)(const QString& text);
};

static const EditKind kKinds[] = {
    {EDIT_TYPE_NAME,        63,  false, IsAnyText},
    {EDIT_TYPE_PASSWORD,    63,  false, IsPrintableAscii},
    {EDIT_TYPE_IPV4,        45,  true,  IsIPv4},
    {EDIT_TYPE_IPV6,        45,  true,  IsIPv6},
    {EDIT_TYPE_IPV4_MASK,   15,  true,  IsIPv4Mask},
    {EDIT_TYPE_IPV6_PREFIX, 3,   true,  IsIPv6Prefix},
    {EDIT_TYPE_NUMBER,      10,  true,  IsNumber},
    {EDIT_TYPE_LONG_NAME,   127, false, IsAnyText},
    {EDIT_TYPE_TEXT,        INT_MAX, false, IsAnyText},
};

static const EditKind& KindOf(EDIT_TYPE type)
{
    const EditKind* kind = FindRow(kKinds, type);
    return kind ? *kind : kKinds[0];
}

void CCheckFormat::SetMaxLength(QLineEdit* edit, EDIT_TYPE type) { edit->setMaxLength(KindOf(type).longest); }
bool CCheckFormat::IsFormatValid(const QString& text, EDIT_TYPE type) { return KindOf(type).isValid(text); }

static QStringList MethodsOf(const QWidget* edit)
{
    return edit ? edit->property(kMethods).toStringList() : QStringList();
}

void qInstallIME(QWidget* edit, const char* methods)
{
    const QStringList names = QString(methods).split(',', Qt::SkipEmptyParts);
    edit->setProperty(kMethods, names);
    edit->setProperty(kCurrentMethod, names.value(0));
}

void qUninstallIME(QWidget* edit)
{
    edit->setProperty(kMethods, QVariant());
    edit->setProperty(kCurrentMethod, QVariant());
}

QString qGetIMETitle(QWidget* edit) { return edit ? edit->property(kCurrentMethod).toString() : QString(); }

void SetCurrentInputMethod(QLineEdit* edit, EDIT_TYPE type)
{
    const bool digits = KindOf(type).digits;
    const QStringList names = MethodsOf(edit);
    const auto name = std::find_if(names.begin(), names.end(), [=](const QString& candidate) {
        return digits ? candidate == "123"
                      : std::any_of(candidate.begin(), candidate.end(), [](QChar c) { return c.isLetter(); });
    });
    if (name != names.end())
        edit->setProperty(kCurrentMethod, *name);
}

void inputMethod_Next(QWidget* edit)
{
    const QStringList names = MethodsOf(edit);
    if (!names.isEmpty())
        edit->setProperty(kCurrentMethod, names[(names.indexOf(qGetIMETitle(edit)) + 1) % names.size()]);
}

void inputMethod_BeginEdit(QLineEdit* edit)
{
    const bool isStoredPassword = edit->echoMode() != QLineEdit::Normal && !edit->isModified();
    if (isStoredPassword)
        edit->selectAll();
    else
        edit->deselect();
}

void qReturnEdit(QWidget*) {}

void qOnBackspaceClicked(QWidget* widget)
{
    auto* edit = qobject_cast<QLineEdit*>(widget);
    if (!edit && widget)
        edit = qobject_cast<QLineEdit*>(widget->focusWidget());
    if (edit)
        edit->backspace();
}
