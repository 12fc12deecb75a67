// The GUI thread's queue as one more event source of Qt's loop.
#pragma once
#include <QCoreApplication>
#include <QSocketNotifier>
#include "etlMsgHandler.h"
#include "messages.h"

class etlQtQueue {
public:
    etlQtQueue() : m_notifier(EtlMsgHandler_GuiThread()->GetQueueFd(), QSocketNotifier::Read)
    {
        uCSystemShareHelpergetGlobalObject()->CreateLocalThread(EtlMsgHandler_GuiThread());
        QObject::connect(&m_notifier, &QSocketNotifier::activated, [] { EtlMsgHandler_GuiThread()->ProcessOne(); });
        EtlMsgHandler_RegisterMsgHandle(TM_QUIT, TM_QUIT, Quit);
    }
    ~etlQtQueue() { uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(EtlMsgHandler_GuiThread()); }
private:
    static int Quit(msgObject&) { QCoreApplication::quit(); return 1; }
    QSocketNotifier m_notifier;
};
