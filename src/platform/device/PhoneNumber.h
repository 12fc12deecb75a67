// Telephone numbers, which people write in many ways: "+49 (30) 12-34" is +49301234. Any thread may call.
#pragma once
#include <string>

// With the signs of a telephone for those of other keyboards: "+49 (0)30 1234\u2013567" is "+49 30 1234-567".
std::string PlainNumber(const std::string& number);             // also in an address; other texts stay
std::string DialledNumber(const std::string& number);           // other names of a SIP user, and addresses, stay
// To look for a part of it: "+49 (0)30 12" also has the 03012 that is dialled within its country.
std::string SearchedNumber(const std::string& number);
bool IsSameNumber(const std::string& a, const std::string& b);  // not when both are empty
bool IsWithheld(const std::string& number);     // the caller's: it calls nobody
