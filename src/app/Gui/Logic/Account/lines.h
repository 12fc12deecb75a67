// The phone's lines, as other libraries use them. GUI thread.
#pragma once
#include <string>
#include "PhoneNumber.h"
#include "configParser.h"

class CAccount;

enum PICKUP_TYPE : int { GROUP_PICKUP = 0, DIRECTED_PICKUP = 1 };

int acc_AccountNum();                                           // SIP_LINES
int acc_GetAccountIDByName(const char* user, const char* server);       // -1 when there is none
CAccount* acc_GetAccountByAccountID(int id);                    // null when there is none
int acc_GetState(int id);                                       // LINE_STATE, -1 when there is none
int acc_GetDefaultAccountID();
std::string acc_GetPickupCodeByType(int id, int type);          // PICKUP_TYPE; id -1: the line used for new calls

// Puts a code before a number or an address such as "sip:201@pbx". Calls PlainNumber first, since it would not remove
// the "(0)" of "+49 (0)30" behind a code.
inline std::string acc_PutCode(const std::string& code, const std::string& party)
{
    return code + PlainNumber(party.substr(party.compare(0, 4, "sip:") ? 0 : 4));
}
