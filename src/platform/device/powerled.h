// The power lamp.
#pragma once

void powerled_Init();       // nothing to do: the power lamp follows its lamp events
