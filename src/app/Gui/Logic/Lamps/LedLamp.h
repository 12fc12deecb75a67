// One lamp and its bits in the LED word, which reaches the device 100 ms after the first of its changes.
#pragma once
#include <cstdint>
#include "etlMessage.h"

namespace ledlamp {

class CLedLamp : public chMsgProcesser {
public:
    void LightOn();
    void LightOff();
    void LightFlash(int lightTime, int darkTime);       // dark for as long as lit: darkTime is ignored

    void SetLightNum(int number);                       // outside 0 to 31 it lights nothing
    static uint32_t BitOf(int number);

    static void SetPhoneLedStatus(uint32_t bits, bool on);

    // ---- Not called in this phone

    bool IsFlahing() { return m_timer.IsTimerRuning(); }

    // Adds LEDs that the lamp drives, or removes them; the lamp's own LED always stays.
    void SetStatus(uint32_t bits, bool on);

    int GetLightNum() const { return m_lightNum; }

private:
    void ControlLight(bool on) { SetPhoneLedStatus(m_bits, on); }
    int FlashTimer(msgObject& msg);

    int m_lightNum = -1;
    uint32_t m_bits = 0;
    bool m_lit = false;
    chThreadTimer m_timer;
};

CLedLamp* _GetLedLamp(int number);                      // made on first use, never null
void _AllLightOff();

// ---- Not called in this phone

void _RemoveLedLamp(int number);

}
