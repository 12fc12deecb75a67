/*
 * Offers message boxes in two ways: waiting for the answer, or returning at once. The closing
 * functions work on either kind.
 */
#include "MsgBox.h"
#include "PopupBox.h"
#include "UIManager.h"

POPUPBOX_RESULT MsgBox_PopupMessageBox(QString title, QString text, POPUPBOX_TYPE, int timeMs,
                                       QString button1, QString button2)
{
    CPopupBox box(title, text, button1, button2);
    const int result = box.Run(timeMs);
    // The waiting ran an event loop, in which dialogs may have been closed.
    UIManager_DeleteClosedSoon();
    return POPUPBOX_RESULT(result);
}

bool MsgBox_Ask(const QString& title, const QString& question, const QString& yes)
{
    return MsgBox_PopupMessageBox(title, question, POPUPBOX_WARNING, 0, yes, "Cancel") == POPUPBOX_OK;
}

void MsgBox_Tell(const QString& title, const QString& text)
{
    constexpr int kReadingTime = 3000;          // ms
    auto* box = new CPopupBox(title, text, "", "OK");
    // The box is still in use while it reports its end, so it is deleted later.
    box->Open(kReadingTime, [box](int) { box->deleteLater(); });
}

void MsgBox_RemoveTopPopupBox(int result)
{
    if (CPopupBox* box = CPopupBox::Top())
        box->Close(result);
}

void MsgBox_RemovePopupBox(const QString& title, int result)
{
    if (CPopupBox* box = CPopupBox::Find(title))
        box->Close(result);
}

void MsgBox_RemoveAllPopupBox(int result)
{
    // Each Close must take its box off the top, or the loop would not end.
    while (CPopupBox* box = CPopupBox::Top())
        box->Close(result);
}
