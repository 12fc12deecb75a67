// The message box over the idle screen. It shows the newest status item (phonekit.h) that the user has not closed yet.
// It closes when the item is removed or the idle screen is covered, and returns with the idle screen.
#pragma once

void idlePopups_Update();                       // an item has changed, or the idle screen is on top again
void idlePopups_Show(int statusId);             // called by CommonUnits_PopupStatus
