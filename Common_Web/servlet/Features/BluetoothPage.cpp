#include "WebPage.h"
#include "configParser.h"
#include "etlMessage.h"

class FeaturesBluetoothServlet final : public WebPage {
public:
    FeaturesBluetoothServlet()
        : WebPage({"features-bluetooth", "features-bluetooth",
                   {
                       {"BluetoothSwitch", "FeaturesBluetooth"},
                   }})
    {
    }

private:
    void StoreMore(HttpRequest*) override
    {
        if (HasStored("BluetoothSwitch"))
            msgPostMsgToThread(msgGetThreadByName("bluetooththread"), BT_MSG_CONFIG,
                               configParser_GetConfigInt("BluetoothSwitch"), 0);
    }
};

extern "C" HttpServlet* createFeaturesBluetoothServlet() { return new FeaturesBluetoothServlet; }
