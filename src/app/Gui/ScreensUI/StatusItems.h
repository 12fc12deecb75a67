// Texts of status items for the user: some items come without a text, or only with a number.
#pragma once
#include <QString>
#include <vector>
#include "Pages/Page.h"

struct PhoneStateData;

std::vector<PhoneStateData> statusItem_All();   // newest first
PhoneStateData statusItem_Get(int id);          // its id is 0 when there is none
QString statusItem_Text(const PhoneStateData& item);        // for call forwarding one line for each rule
ListRows statusItem_Rows();                     // of all; the record is the page with details, a const char*
