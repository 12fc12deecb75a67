// The box over the idle screen: it tells of the newest status item (phonekit.h) that the user has not closed yet. It
// goes with the item, and with the idle screen; with that one it comes back.
#pragma once

void idlePopups_Update();                       // an item has changed, or the idle screen is on top again
void idlePopups_Show(int statusId);             // for CommonUnits_PopupStatus
