#include "netDeviceObject.h"

std::unique_ptr<netDeviceObject> CreateNetDevice() { return nullptr; }
