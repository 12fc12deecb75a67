// What the user reads of a status item: some come without a text, or with a mere number.
#pragma once
#include <QString>
#include <vector>
#include "Pages/Icons.h"

struct PhoneStateData;

std::vector<PhoneStateData> statusItem_All();   // newest first
PhoneStateData statusItem_Get(int id);          // its id is 0 when there is none
QString statusItem_Text(const PhoneStateData& item);        // of forwarding a line for each rule
Icon statusItem_Icon(int id);
const char* statusItem_Page(int id);            // that a touch opens; "" without one
