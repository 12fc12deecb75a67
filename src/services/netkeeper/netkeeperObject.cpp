#include "netkeeperObject.h"
#include <unistd.h>
#include <cstring>
#include <string>
#include "System/SystemNetwork.h"
#include "etlBase.h"
#include "machine.h"
#include "messageData.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

constexpr int kEscape = 27;

}

int netkeeperObject::TryThreadMessage(msgObject& msg)
{
    if (msg.id == MSG_SYSTEM_COMMAND && OnSystemCommand(msg))
        return 1;
    return chThreadLocal::TryThreadMessage(msg);
}

int netkeeperObject::AfterThreadLaunched()
{
    NKPR_INFO("netkeeperObject::AfterThreadLaunched()\n");
    OpenNetworkInfo();
    m_keyWatch.Begin(STDIN_FILENO, [this] { OnConsoleKeyTimer(); });
    NKPR_INFO("LaunchLocalThread:netServerObj\n");
    uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(&m_netServer);
    uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(&m_localTime);
    return 1;
}

int netkeeperObject::BeforeThreadShutdown()
{
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(&m_netServer);
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(&m_localTime);
    etlErrorMessage(IsCalledByThisThread(), __FILE__, __LINE__, "IsCalledByThisThread()");
    return 1;
}

int netkeeperObject::OnConsoleKeyTimer()
{
    static chStdInput console;
    const int key = console.getch();
    if (key == kEscape) {
        NKPR_INFO("key ESC \n");
        PostThreadMsg(TM_QUIT, 0, 0);
    } else if (key == -1) {
        m_keyWatch.End();      // end of the input
    } else {
        NKPR_INFO("iKey = %.8X\n", static_cast<unsigned>(key));
    }
    return 1;
}

// The phone's own programs send these commands, so they are run unchanged.
int netkeeperObject::OnSystemCommand(msgObject& msg)
{
    NKPR_INFO("netkeeperObject::OnSystemCommand\n");
    if (!msg.GetExtraData()) {
        NKPR_ERROR("netkeeper: The command to run by system is null !\n");
        return 0;
    }
    const std::string command = textOf(msg);
    NKPR_INFO("execute cmd[%s] by message\n", command.c_str());
    g_machine.shell(command.c_str());
    return 1;
}
