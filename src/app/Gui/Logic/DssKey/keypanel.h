// What other libraries ask of the programmable keys. GUI thread.
#pragma once

int dsskey_GetEXPNum();                         // attached expansion modules
int dsskey_EHSCtrl(int index, int command);     // wireless headset adapter: 0 open its link, 1 close it, 2 ring
