#include <cstdlib>
#include "WebPage.h"
#include "etlMessage.h"

class FeaturesBluetoothServlet final : public WebPage {
public:
    FeaturesBluetoothServlet()
        : WebPage({"features-bluetooth", "features-bluetooth",
                   {
                       {"BluetoothSwitch", "FeaturesBluetooth", PageSetting::SHOWN},
                   }})
    {
    }

private:
    // The Bluetooth service is told the new value.
    void StoreMore(HttpRequest* request) override
    {
        const char* on = ChangedField(request, "BluetoothSwitch");
        if (on && PageUser(request).MayChange("FeaturesBluetooth") &&
            writeConfigOperate(FILE_GLOBAL, "BluetoothSwitch", on, -1) == 1)
            msgPostMsgToThread(msgGetThreadByName("bluetooththread"), BT_MSG_CONFIG, atoi(on), 0);
    }
};

extern "C" HttpServlet* createFeaturesBluetoothServlet() { return new FeaturesBluetoothServlet; }
