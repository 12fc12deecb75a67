// Call control. GUI thread.
#pragma once

bool talkLogic_SessionExist(bool skipAutoRedial);
bool talkLogic_IsSessionInTalking();            // the session in focus
bool talkLogic_IsAllSessionRinging();
bool talkLogic_IsPlayKeyDTMF(int key);          // the digit that is being dialled is to be heard
bool talkLogic_GetMuteStatus();
void talkLogic_GetTalkAndColorRingbackStatus(bool& talk, bool& ringback);

bool IsDigitKey(int key);                       // 0 to 9, *, #, A to D
