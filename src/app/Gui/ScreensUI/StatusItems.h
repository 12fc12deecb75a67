// What the user reads of a status item: some come without a text, or with a mere number.
#pragma once
#include <QString>
#include <vector>
#include "Pages/Page.h"

struct PhoneStateData;

std::vector<PhoneStateData> statusItem_All();   // newest first
PhoneStateData statusItem_Get(int id);          // its id is 0 when there is none
QString statusItem_Text(const PhoneStateData& item);        // of forwarding a line for each rule
ListRows statusItem_Rows();                     // of all; the record is the page that says more, a const char*
