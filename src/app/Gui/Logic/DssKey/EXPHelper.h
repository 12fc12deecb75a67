// The expansion key modules on the phone's expansion port.
#pragma once

enum DSSKEY_MODULE_TYPE { KMX1 = 38, KMX2 = 39, KMX3 = 40 };

class CEXPHelper {
public:
    DSSKEY_MODULE_TYPE GetCurrentEXPType();     // of the attached modules, which are all of one type
};

CEXPHelper* GetEXPHelperInstance();
