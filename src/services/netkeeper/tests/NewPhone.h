// A phone whose network nobody has configured yet.
#pragma once
#include <gtest/gtest.h>
#include "Devices/DeviceFamily.h"
#include "Devices/VlanState.h"
#include "NetSettings.h"
#include "etlFile.h"
#include "etlIni.h"

class NewPhone : public testing::Test {
protected:
    NewPhone()
    {
        deviceFamily = 6;
        configLayout = 2;
        pathCreateDirectory("/config/system");
        Forget();
    }
    ~NewPhone() override { Forget(); }

    static void Configure(const char* section, const char* key, const char* value)
    {
        etlSetRegistryString(layoutTable::networkFile, section, key, value);
    }
    static void Configure(const char* section, const char* key, int value)
    {
        etlSetRegistryInt(layoutTable::networkFile, section, key, value);
    }

private:
    static void Forget()
    {
        unlink(layoutTable::networkFile);
        unlink(kVlanFile);
    }
};
