#pragma once
#include "ept.h"

// Board information of the IPP modes 1 to 4, read once at start. Another mode ends the process.
void bsc_info_read();
const BoardRecord& bsc_info_record(int ippMode);
