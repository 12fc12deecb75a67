/*
 * Setting up the power lamp takes no work here, so the call returns at once and touches no state.
 */
#include "powerled.h"

void powerled_Init() {}
