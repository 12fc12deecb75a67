// Telephone numbers, which people write in many ways: "+49 (30) 12-34" is +49301234. Any thread may call.
#pragma once
#include <string>

// Uses only characters that a telephone has: "+49 (0)30 1234\u2013567" is "+49 30 1234-567".
std::string PlainNumber(const std::string& number);             // also inside an address; other texts are unchanged
std::string DialledNumber(const std::string& number);           // other SIP user names, and addresses, are unchanged
// A text for searching by a part of the number: for "+49 (0)30 12" it also has 03012, as dialled within the country.
std::string SearchedNumber(const std::string& number);
bool IsSameNumber(const std::string& a, const std::string& b);  // not when both are empty
std::string NumberOfAddress(const std::string& address);        // "112" for "sip:1-1-2@pbx" and "+112"
constexpr const char* kAlwaysEmergency[] = {"112", "911"};      // no colleague's extension has these
bool IsAlwaysEmergency(const std::string& address);
bool IsWithheld(const std::string& number);     // of an anonymous caller: cannot be dialled
