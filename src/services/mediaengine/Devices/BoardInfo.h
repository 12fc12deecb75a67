// What the board says about its speakerphone, handset, headset and Bluetooth path; read once at start.
#pragma once
#include <array>
#include "ept.h"

class CBoardInfo {
public:
    CBoardInfo();
    const BoardRecord& Record(int ippMode) const;               // IPP modes 1 to 4; any other ends the process

private:
    std::array<BoardRecord, 4> m_records{};
};
