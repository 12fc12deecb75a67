// What other libraries ask of the programmable keys. GUI thread.
#pragma once

int dsskey_GetEXPNum();                         // attached expansion modules
