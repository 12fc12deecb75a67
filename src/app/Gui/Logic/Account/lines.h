// What other libraries ask of the phone's lines. GUI thread.
#pragma once
#include <string>

class CAccount;

int acc_AccountNum();                                           // 6 SIP lines
int acc_GetAccountIDByName(const char* user, const char* server);       // -1 when there is none
CAccount* acc_GetAccountByAccountID(int id);                    // null when there is none
int acc_GetState(int id);                                       // LINE_STATE, -1 when there is none
int acc_GetDefaultAccountID();
std::string acc_GetPickupCodeByType(int id, int type);          // type 1 directed, 0 group pickup
