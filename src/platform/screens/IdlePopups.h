// Boxes that tell of a new status item (phonekit.h) and stay until the user closes them.
#pragma once

void idlePopups_Show(int statusId);             // returns at once; takes the place of an older one for the item
void idlePopups_Close(int statusId);
