/*
 * Posts messages to the thread "app_phoneui" and checks what the handlers of the platform make of
 * them. The broadcasts of the network state end up in g_states; the reset and the reboot are read
 * from a record file.
 */
#include "ScreenTest.h"
#include "etlLock.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "networkInfo.h"

static std::vector<int> g_states;

static int OnNetworkState(msgObject& msg)
{
    g_states.push_back(int(msg.wParam));
    return 0;
}

class Handlers : public ScreenTest {
protected:
    // Delivers a message and the notices that it causes.
    static void Deliver(uint32_t id)
    {
        msgPostMsgToThread(msgGetThreadByName("app_phoneui"), id, 0, 0);
        // A handler may post a further message, such as the broadcast, so this runs until the
        // queue has none left.
        while (EtlMsgHandler_GuiThread()->ProcessOne()) {}
    }
};

TEST_F(Handlers, Each_change_of_the_network_state_is_announced_once)
{
    EtlMsgHandler_RegisterMsgHandle(BROAD_MSG_NETWORK_STATE, BROAD_MSG_NETWORK_STATE, OnNetworkState);
    auto* network = static_cast<NetworkInfo*>(chNamedObjectManager::GetNamedObject("networkInfo", sizeof(NetworkInfo)));
    for (int state : {1, 1, 2, 2}) {
        network->ipv4State = state;
        Deliver(state == 2 ? MSG_NETWORK_CHANGED : MSG_NETWORK_WAIT);
    }
    // The states 1, 1, 2, 2 count as 0, 0, 1, 1, and the repeated values stay silent.
    EXPECT_EQ(g_states, (std::vector<int>{0, 1}));
}

TEST_F(Handlers, A_factory_reset_message_resets_and_restarts_the_phone)
{
    Deliver(BROAD_MSG_FACTORY_RESET);
    std::ifstream record("/tmp/standin/record");
    const std::string lines{std::istreambuf_iterator<char>(record), {}};
    // Searching for both lines as one text also proves their order: the reset comes before the
    // reboot.
    EXPECT_NE(lines.find("reset 3\nreboot 1\n"), std::string::npos);
}
