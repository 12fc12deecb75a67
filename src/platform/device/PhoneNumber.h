// Telephone numbers, which people write in many ways: "+49 (30) 12-34" is +49301234. Any thread may call.
#pragma once
#include <string>

std::string DialledNumber(const std::string& number);           // other names of a SIP user, and addresses, stay
bool IsSameNumber(const std::string& a, const std::string& b);  // not when both are empty
bool IsWithheld(const std::string& number);     // the caller's: it calls nobody
