/*
 * Translates Qt key events into the phone's key codes and hands them to inputHook_SendKey. On a
 * press, pcKeyboard_Send asks PhoneKeyOf for the code, which tries one of two tables first, then
 * the accent keys, then the text that the key types. The code is kept until the release, so that
 * both events carry the same one. Two function statics hold the state: the codes of the keys now
 * held, and one accent that waits for its letter.
 */
#include "PcKeyboard.h"
#include <QKeyEvent>
#include <map>
#include <utility>
#include "FindRow.h"
#include "InputHook.h"
#include "standin.h"

// Stored and sent like a real code, so a press without a meaning still has its matching release.
constexpr int kNoKey = -1;

static const std::map<int, int> kKeys = {
    {Qt::Key_Backspace, PHONE_KEY_BACKSPACE},
    {Qt::Key_Return, PHONE_KEY_OK},             {Qt::Key_Enter, PHONE_KEY_OK},
    {Qt::Key_Left, PHONE_KEY_LEFT},             {Qt::Key_Up, PHONE_KEY_UP},
    {Qt::Key_Right, PHONE_KEY_RIGHT},           {Qt::Key_Down, PHONE_KEY_DOWN},
    {Qt::Key_F1, PHONE_KEY_HOTKEY1},            {Qt::Key_F2, PHONE_KEY_HOTKEY1 + 1},
    {Qt::Key_F3, PHONE_KEY_HOTKEY1 + 2},        {Qt::Key_F4, PHONE_KEY_HOTKEY4},
    {Qt::Key_F5, PHONE_KEY_CAMERA},             {Qt::Key_F6, PHONE_KEY_PHONEBOOK},
    {Qt::Key_F7, PHONE_KEY_MUTE},               {Qt::Key_F8, PHONE_KEY_TRANSFER},
    {Qt::Key_F9, PHONE_KEY_REDIAL},             {Qt::Key_F10, PHONE_KEY_HANDFREE},
    {Qt::Key_Escape, PHONE_KEY_CANCEL},
    {Qt::Key_F11, PHONE_KEY_DECREASE},          {Qt::Key_F12, PHONE_KEY_INCREASE},
    {Qt::Key_PageUp, PHONE_KEY_OFF_HOOK},       {Qt::Key_PageDown, PHONE_KEY_ON_HOOK},
};

// Replaces kKeys while Control is held, it does not add to it: Control+F1 is not found here and
// goes on to the accent and text checks. The digits rely on consecutive line codes, and 0 stands
// for the tenth line, LINE1 + 9.
static const std::map<int, int> kKeysWithControl = {
    {Qt::Key_M, PHONE_KEY_SMS},                 {Qt::Key_E, PHONE_KEY_HEADSET},
    {Qt::Key_H, PHONE_KEY_HOLD},                {Qt::Key_J, PHONE_KEY_CONFERENCE},
    {Qt::Key_1, PHONE_KEY_LINE1},               {Qt::Key_2, PHONE_KEY_LINE1 + 1},
    {Qt::Key_3, PHONE_KEY_LINE1 + 2},           {Qt::Key_4, PHONE_KEY_LINE1 + 3},
    {Qt::Key_5, PHONE_KEY_LINE1 + 4},           {Qt::Key_6, PHONE_KEY_LINE1 + 5},
    {Qt::Key_7, PHONE_KEY_LINE1 + 6},           {Qt::Key_8, PHONE_KEY_LINE1 + 7},
    {Qt::Key_9, PHONE_KEY_LINE1 + 8},           {Qt::Key_0, PHONE_KEY_LINE1 + 9},
};

// Dead keys: many keyboards have keys for accents, which apply to the letter typed next.
static constexpr struct { int id; char16_t accent, alone; } kAccents[] = {
    {Qt::Key_Dead_Grave, 0x300, '`'},      {Qt::Key_Dead_Acute, 0x301, '\''},     {Qt::Key_Dead_Circumflex, 0x302, '^'},
    {Qt::Key_Dead_Tilde, 0x303, '~'},      {Qt::Key_Dead_Macron, 0x304, 0xAF},    {Qt::Key_Dead_Breve, 0x306, 0x2D8},
    {Qt::Key_Dead_Abovedot, 0x307, 0x2D9}, {Qt::Key_Dead_Diaeresis, 0x308, '"'},  {Qt::Key_Dead_Abovering, 0x30A, 0xB0},
    {Qt::Key_Dead_Doubleacute, 0x30B, 0x2DD}, {Qt::Key_Dead_Caron, 0x30C, 0x2C7}, {Qt::Key_Dead_Cedilla, 0x327, 0xB8},
    {Qt::Key_Dead_Ogonek, 0x328, 0x2DB},
};

// A blank gives the accent alone, as does pressing its key twice.
static char16_t WithAccent(char16_t letter, int accentKey)
{
    const auto* row = FindRow(kAccents, accentKey);
    if (!row)
        return letter;
    const QString joined = QString(QChar(letter)) + QChar(row->accent);
    // Composition gives one character where Unicode has one: 'e' with the acute accent becomes a
    // single 'é'. 'q' with it stays two units long, so the plain 'q' is returned and the accent is
    // dropped.
    const QString one = joined.normalized(QString::NormalizationForm_C);
    return letter == ' ' ? row->alone : one.size() == 1 ? one[0].unicode() : letter;
}

static int PhoneKeyOf(const QKeyEvent& event)
{
    static int accentKey = 0;                   // waits for its letter; 0: none
    const auto& keys = event.modifiers() & Qt::ControlModifier ? kKeysWithControl : kKeys;
    if (const auto key = keys.find(event.key()); key != keys.end()) {
        // A key such as Backspace or an arrow discards a waiting accent, which would otherwise
        // land on a later letter.
        accentKey = 0;
        return key->second;
    }
    if (FindRow(kAccents, event.key())) {
        // A different accent key replaces the waiting one: acute, grave, 'e' gives 'è'.
        const bool isSecond = accentKey == event.key();
        accentKey = isSecond ? 0 : event.key();
        return isSecond ? WithAccent(' ', event.key()) : kNoKey;
    }
    const QString text = event.text();
    const bool isCharacter = text.size() == 1 && text[0].isPrint();     // not Shift: the accent keeps waiting
    // Taking the accent also clears it, so it applies to one character only. The result is the
    // UTF-16 code of the character itself.
    return isCharacter ? WithAccent(text[0].unicode(), std::exchange(accentKey, 0)) : kNoKey;
}

// Also sets the simulated hook switch, since the phone reads its state when it gets the key.
static void MoveHandset(int key)
{
    if (key == PHONE_KEY_OFF_HOOK || key == PHONE_KEY_ON_HOOK)
        standin_set("device", "handset", key == PHONE_KEY_OFF_HOOK ? "up" : "down");
}

void pcKeyboard_Send(const QKeyEvent& event)
{
    static std::map<quint32, int> held;         // gives a release the code of its press, even if Shift is up by then
    // The scan code names the physical key, whereas key() can change with Shift, as from '1' to
    // '!'. Key() serves only where the platform reports no scan code.
    const quint32 id = event.nativeScanCode() ? event.nativeScanCode() : quint32(event.key());
    // Repeats come as further presses and releases. Without this, a held key would look like many
    // short ones.
    if (event.isAutoRepeat())
        return;
    if (event.type() == QEvent::KeyPress) {
        const int key = held[id] = PhoneKeyOf(event);
        MoveHandset(key);
        inputHook_SendKey(key, true);
    } else if (const auto key = held.extract(id)) {
        // Extracting also forgets the key. A release whose press was not seen here finds nothing
        // and sends nothing.
        inputHook_SendKey(key.mapped(), false);
    }
}
