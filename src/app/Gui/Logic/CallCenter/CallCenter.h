// The call-centre agent, and guests who log in to the phone (hoteling).
#pragma once
#include <string>

void ACD_Sync_On();

bool CallCenter_IsHotelingOn();
int CallCenter_GetHotelingStatus();             // 1 a guest is logged in, 0 none, -1 without a hoteling account
int Hoteling_GetAccountId();
void Hoteling_GetDisplayName(std::string& out);
