/*
 * Reads the expansion port's events on a thread of its own and passes them on. EXPKeyScan blocks
 * in the port's Read and gives each event to OnEvent, which posts it to the phone's UI thread, so
 * that the key sets are not touched from here. Only the reset of a module that is ready and the
 * headset's key are dealt with directly on this thread.
 */
#include <chrono>
#include <thread>
#include "EXPHelper.h"
#include "audiopath.h"
#include "etlMessage.h"
#include "messages.h"
#include "trace.h"

// Compared with the kind the device reports, so the order is fixed: the values run from 0 to 5.
// EXP_PLUGGED_IN is only logged; a module is acted on when it reports EXP_READY.
enum EXP_EVENT : uint16_t { EXP_UNPLUGGED, EXP_PLUGGED_IN, EXP_KEY_DOWN, EXP_KEY_UP, EXP_READY, EXP_HEADSET_KEY };

void* CEXPHelper::EXPKeyScan(void* helper)
{
    auto* self = static_cast<CEXPHelper*>(helper);
    // The state of the port is looked at between reads only, so a read that is waiting has to
    // return before the loop can end.
    while (self->m_port.IsOpen()) {
        ExpEvent event;
        if (self->m_port.Read(event))
            self->OnEvent(event);
        else
            std::this_thread::sleep_for(std::chrono::milliseconds(100));    // no busy loop if the device is broken
    }
    return nullptr;
}

void CEXPHelper::OnEvent(const ExpEvent& event) const
{
    app_log(MODULE_KEYS, 6, "expansion port: event %d of module %d\n", event.kind, event.module);
    const auto post = [](uint32_t id, uintptr_t wParam, intptr_t lParam) {
        msgPostMsgToThread(msgGetThreadByName("app_phoneui"), id, wParam, lParam);
    };
    switch (event.kind) {
        case EXP_UNPLUGGED:
            post(PHONE_MSG_EXP_REMOVED, event.module, m_eCurrentEXPType);
            break;
        case EXP_KEY_DOWN:
        case EXP_KEY_UP:
            if (IsKMX1OnLine(event.module))
                post(PHONE_MSG_EXP_KEY, MapEXPKeyCode(m_eCurrentEXPType, event.module, event.row << 8 | event.column),
                     event.kind == EXP_KEY_UP);
            break;
        case EXP_READY: {
            // The module is reset and shows its first page before the UI thread hears of it, so
            // that nothing drawn in answer to the message is lost to the reset.
            StartModule(event.module);
            const int type = GetEXPTypeFromDriver(event.module);
            post(type == kHeadsetAdapter ? PHONE_MSG_EHS_INSERTED : PHONE_MSG_EXP_READY, event.module, type);
            break;
        }
        case EXP_HEADSET_KEY:
            voice_EHSOnKeyPressed();
            break;
    }
}
