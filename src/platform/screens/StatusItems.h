// What the user reads of a status item: some come without a text, or with a mere number.
#pragma once
#include <QString>

struct PhoneStateData;

QString statusItem_Text(const PhoneStateData& item);
const char* statusItem_Icon(int id);            // see Icons.h; "" without one
