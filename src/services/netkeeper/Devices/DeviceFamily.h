// Which phone this is: read once from the hardware version, before any thread starts.
#pragma once
#include <string>

extern int deviceFamily;      // class of the network device object, 0 to 6; -1 until read
extern int configLayout;      // where the settings lie, 0 to 2: column of layoutTable

int ReadHardwareVersion();                        // 0, or -1 when there is no source for it
const std::string& GetHardwareVersionText();      // one line, at most 63 characters
