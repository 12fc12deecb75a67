// The phone's front: display and keypad drivers, and the hardware version that both know.
#include <cerrno>
#include <cstring>
#include "DeviceFile.h"
#include "standin.h"

namespace {

enum PanelRequest : uint32_t {
    GET_VERSION = 22,                       // char[64]
    GET_KEYS = 0x81004518,                  // uint8_t[256], one bit for each key
    SET_AMPLIFIER = 0x19, SET_AMPLIFIER_2 = 0x400458a0,
};

std::string HardwareVersion() { return standin_get("device", "hwversion", "28.0.0.0"); }

// The argument depends on the request: an address for the version, the value itself for the
// amplifier.
class CDisplay : public CDeviceFile {
public:
    int Ioctl(unsigned long request, uintptr_t argument) override
    {
        switch (request) {
            case GET_VERSION:
                // At most 63 characters are copied, and strncpy fills the rest of the 64 bytes
                // with zeros, so the text always ends in a NUL.
                strncpy(reinterpret_cast<char*>(argument), HardwareVersion().substr(0, 63).c_str(), 64);
                return 0;
            case SET_AMPLIFIER:
            case SET_AMPLIFIER_2:
                standin_record("amplifier %d", static_cast<int>(argument));
                return 0;
        }
        return CDeviceFile::Ioctl(request, argument);
    }
};

// Answers the key request itself and leaves the rest to CDisplay, so the version and amplifier
// requests work on the keypad as well.
class CKeypad : public CDisplay {
public:
    int Ioctl(unsigned long request, uintptr_t argument) override
    {
        if (request != GET_KEYS)
            return CDisplay::Ioctl(request, argument);
        auto* keys = reinterpret_cast<uint8_t*>(argument);
        memset(keys, 0, 256);
        // Everything but "up" counts as a handset that lies on the phone. Key 89 is bit 1 of byte
        // 11, as 89 = 11 * 8 + 1.
        if (standin_get("device", "handset", "down") != "up")
            keys[kHookKey / 8] |= 1 << kHookKey % 8;
        return 0;
    }

private:
    static constexpr int kHookKey = 89;     // down while the handset lies on the phone
};

class CVersionFile : public CDeviceFile {
public:
    ssize_t Read(void* buffer, size_t size) override
    {
        const size_t count = m_text.copy(static_cast<char*>(buffer), size);
        m_text.erase(0, count);
        return static_cast<ssize_t>(count);
    }

private:
    std::string m_text = HardwareVersion() + "\n";
};

const DeviceRegistration kDevices[] = {
    {"/dev/lcd0", OpenDeviceFile<CDisplay>},
    {"/dev/keypad0", OpenDeviceFile<CKeypad>},
    {"/proc/hwversion", OpenDeviceFile<CVersionFile>},
};

}
