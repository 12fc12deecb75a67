// Handlers by message id on the GUI thread, and notices to them.
#pragma once
#include "etlMessage.h"

int EtlMsgHandler_RegisterMsgHandle(uint32_t first, uint32_t last, int (*handler)(msgObject&));
int EtlMsgHandler_UnregisterMsgHandle(uint32_t first, uint32_t last, int (*handler)(msgObject&));
int EtlMsgHandler_NotifyApp(bool flag, uint32_t id, uintptr_t wParam, intptr_t lParam);
int EtlMsgHandler_NotifyAppEx(bool flag, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);
chThreadLocal* EtlMsgHandler_GuiThread();
