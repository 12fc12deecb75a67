// What the user reads of a status item: some come without a text, or with a mere number.
#pragma once
#include <QString>
#include <vector>

struct PhoneStateData;

std::vector<PhoneStateData> statusItem_All();   // newest first
PhoneStateData statusItem_Get(int id);          // its id is 0 when there is none
QString statusItem_Text(const PhoneStateData& item);        // of forwarding a line for each rule
const char* statusItem_Icon(int id);            // see Icons.h; "" without one
const char* statusItem_Page(int id);            // that a touch opens; "" without one
