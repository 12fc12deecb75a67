// Handlers by message id on the GUI thread, and notices to them.
//
// Every handler of a message runs, in the order of registration. A sender that waits gets the first result above 0.
#pragma once
#include <initializer_list>
#include <type_traits>
#include <vector>
#include "etlMessage.h"

struct MessageRow {
    uint32_t first, last;                       // message ids
    int (*handle)(msgObject&);
};

// Registers the messages that an object or a library handles, until this is destroyed. Make it a member of the object,
// or a static of the function that starts the library.
//
//   const CMessageHandlers m_messages{
//       {ACCOUNT_VOICEMAIL_CHANGED, ACCOUNT_VOICEMAIL_CHANGED, ToMember<&CVoiceMailController::OnNewCount>},
//       {TM_TIMER,                  TM_TIMER,                  ToMember<&CVoiceMailController::OnTimer>},
//   };
class CMessageHandlers {
public:
    CMessageHandlers(std::initializer_list<MessageRow> rows) : CMessageHandlers(std::vector<MessageRow>(rows)) {}
    explicit CMessageHandlers(std::vector<MessageRow> rows);
    CMessageHandlers(const CMessageHandlers&) = delete;
    CMessageHandlers& operator=(const CMessageHandlers&) = delete;
    ~CMessageHandlers();

private:
    const std::vector<MessageRow> m_rows;
};

// Calls a member of the only object of its class, GetInstance().
template <class T, class Result>
int CallMember(Result (T::*member)(msgObject&), msgObject& msg)
{
    T* one;
    if constexpr (std::is_pointer_v<decltype(T::GetInstance())>)
        one = T::GetInstance();
    else
        one = &T::GetInstance();
    if constexpr (std::is_void_v<Result>) {
        (one->*member)(msg);
        return 0;
    }
    else
        return (one->*member)(msg);
}
template <auto Member>
int ToMember(msgObject& msg)
{
    return CallMember(Member, msg);
}

// Adds or removes one row. 0 if it is already registered, or if there is none to remove.
int EtlMsgHandler_RegisterMsgHandle(uint32_t first, uint32_t last, int (*handler)(msgObject&));
int EtlMsgHandler_UnregisterMsgHandle(uint32_t first, uint32_t last, int (*handler)(msgObject&));

int EtlMsgHandler_NotifyApp(bool flag, uint32_t id, uintptr_t wParam, intptr_t lParam);
int EtlMsgHandler_NotifyAppEx(bool flag, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);
chThreadLocal* EtlMsgHandler_GuiThread();
