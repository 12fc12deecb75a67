/*
 * Turns messages that reach the phoneui thread into actions of the platform. Network messages
 * become a broadcast when the readiness differs from the last one known, a factory reset message
 * resets and reboots, and changes of the lock settings restart the timer of the key guard.
 */
#include "phonehandlers.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "KeyGuard.h"
#include "etlMsgHandler.h"
#include "messages.h"

static int g_networkReady;

static int OnNetworkMessage(msgObject&)
{
    const int ready = netIsNetworkReady();
    if (ready != g_networkReady)
        EtlMsgHandler_NotifyApp(false, BROAD_MSG_NETWORK_STATE, ready, 0);
    g_networkReady = ready;
    return 1;
}

static int OnFactoryReset(msgObject&)
{
    CommonAPI_ResetToFatory(3);
    sysreboot(1);
    return 1;
}

static int OnLockSettings(msgObject& msg)
{
    if (msg.id == SETTING_MSG_PHONE_LOCK || msg.wParam == ST_PHONELOCK)
        keyGuard_RestartTimer();
    return 0;
}

void platform_RegisterHandlers()
{
    // Taken before the handlers are registered, so that the first message is compared with the
    // state at start and not with 0.
    g_networkReady = netIsNetworkReady();
    static const CMessageHandlers messages{
        {MSG_NETWORK_WAIT,        MSG_IP_CONFLICT,         OnNetworkMessage},
        {BROAD_MSG_FACTORY_RESET, BROAD_MSG_FACTORY_RESET, OnFactoryReset},
        {BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnLockSettings},
        {SETTING_MSG_PHONE_LOCK,  SETTING_MSG_PHONE_LOCK,  OnLockSettings},
    };
}
