// Locks the phone by itself.
#pragma once

void keyGuard_Start();                          // begins locked when there is a PIN
void keyGuard_RestartTimer();                  // a key or a touch came, the phone was unlocked, or the settings changed
