#include "DirectoryTest.h"
#include <filesystem>
#include <utility>
#include "DeviceLib.h"
#include "MessageText.h"
#include "callcore.h"
#include "configParser.h"
#include "etlMsgHandler.h"

static std::vector<std::string> g_notices;

static int Note(msgObject& msg)
{
    g_notices.push_back(MessageText(msg.id, msg.wParam, msg.lParam));
    return 0;
}

bool talkLogic_SessionExist(bool) { return false; }
static int g_network = 1;
int netIsNetworkReady() { return g_network; }
void DirectoryTest::SetNetwork(bool ready) { g_network = ready; }

void DirectoryTest::SetUpTestSuite()
{
    uCSystemShareHelpergetGlobalObject()->CreateLocalThread(EtlMsgHandler_GuiThread());
    configParser_Init();
    EtlMsgHandler_RegisterMsgHandle(DIRECTORY_MSG_LOCAL_CHANGED, DIRECTORY_MSG_BSFT_RELOAD_FAILED, Note);
}

void DirectoryTest::TearDownTestSuite()
{
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(EtlMsgHandler_GuiThread());
}

DirectoryTest::DirectoryTest()
{
    std::filesystem::remove_all("/config/data");
    std::filesystem::create_directories("/config/data");
    // Discards messages that an earlier test left in the queue.
    Notices();
}

bool DirectoryTest::Wait(const std::function<bool()>& condition)
{
    for (int i = 0; i < 200; ++i) {
        // Checked before a message is processed, so a condition that already holds consumes none.
        if (condition())
            return true;
        EtlMsgHandler_GuiThread()->ProcessOne(100);
    }
    return false;
}

DirectoryTest::List DirectoryTest::Notices()
{
    // Pending messages must be handled first, as only then does Note record them.
    while (EtlMsgHandler_GuiThread()->ProcessOne()) {
    }
    return std::exchange(g_notices, {});
}
