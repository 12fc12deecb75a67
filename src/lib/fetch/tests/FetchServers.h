// For tests of transfers: their options, and servers to talk to.
#pragma once
#include "Servers.h"
#include "fetch.h"

// Options belong to the process: a test sets those that it relies on.
inline void SetNumber(int option, uint32_t value)
{
    dl_set_option(option, &value);
}
