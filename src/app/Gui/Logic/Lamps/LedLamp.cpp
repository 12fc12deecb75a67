/*
 * Switches lamps by changing bits of one LED word that they all share. A lamp passes its bits to
 * g_ledWord, which collects the changes and writes the whole word to the device when its timer
 * fires. A flashing lamp has a timer of its own and writes at each change of phase.
 */
#include "LedLamp.h"
#include <map>
#include <memory>
#include "DeviceLib.h"
#include "trace.h"

namespace ledlamp {
namespace {

constexpr int kUpdateMs = 100;

// All LEDs of the phone. Writes them kUpdateMs after the first change, so that a burst of changes is one write.
class LedWord : public chMsgProcesser {
public:
    void Set(uint32_t bits, bool on)
    {
        m_word = on ? m_word | bits : m_word & ~bits;
        // A running timer is not set again, otherwise changes in quick succession could put off
        // the write for ever.
        if (!m_timer.IsTimerRuning())
            m_timer.SetTimer(kUpdateMs, nullptr, this, &LedWord::OnTimer);
    }
    void Write()
    {
        dev_set_led_status(static_cast<int>(m_word));
        // Changes still waiting have just gone out with the word; the next one starts the delay
        // anew.
        m_timer.KillTimer();
    }

private:
    int OnTimer(msgObject&)
    {
        Write();
        return 1;
    }

    uint32_t m_word = 0;
    chThreadTimer m_timer;
};
LedWord g_ledWord;

std::map<int, std::unique_ptr<CLedLamp>> g_lamps;

}

// Number 31 gives 0x80000000. For 32 the shift would be undefined, hence 0.
uint32_t CLedLamp::BitOf(int number) { return number >= 0 && number < 32 ? 1u << number : 0; }

void CLedLamp::SetLightNum(int number)
{
    m_lightNum = number;
    m_bits = BitOf(number);
}

void CLedLamp::LightOn()
{
    m_timer.KillTimer();
    ControlLight(true);
}

void CLedLamp::LightOff()
{
    m_timer.KillTimer();
    ControlLight(false);
}

void CLedLamp::LightFlash(int lightTime, int)
{
    m_lit = true;
    ControlLight(true);
    m_timer.SetTimer(lightTime, nullptr, this, &CLedLamp::FlashTimer);
}

int CLedLamp::FlashTimer(msgObject&)
{
    m_lit = !m_lit;
    ControlLight(m_lit);
    // Without this the phase would wait for the delay, and phases shorter than 100 ms would be
    // lost.
    g_ledWord.Write();
    return 1;
}

void CLedLamp::SetStatus(uint32_t bits, bool on)
{
    m_bits = on ? m_bits | bits : (m_bits & ~bits) | BitOf(m_lightNum);
    SetPhoneLedStatus(bits, on);
}

void CLedLamp::SetPhoneLedStatus(uint32_t bits, bool on) { g_ledWord.Set(bits, on); }

CLedLamp* _GetLedLamp(int number)
{
    auto& lamp = g_lamps[number];
    if (!lamp) {
        lamp = std::make_unique<CLedLamp>();
        lamp->SetLightNum(number);
    }
    return lamp.get();
}

void _RemoveLedLamp(int number)
{
    const auto lamp = g_lamps.find(number);
    if (lamp == g_lamps.end())
        return;
    // Must come before the erase, or the lamp's bits would stay set in the shared word.
    lamp->second->LightOff();
    g_lamps.erase(lamp);
}

void _AllLightOff()
{
    app_log(MODULE_LAMPS, 6, "Led Lamp:All light off!\n");
    _GetLedLamp(0)->LightOff();
}

}
