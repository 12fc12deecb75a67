#pragma once

void keyGuard_RestartTimer();                   // a key came, the phone was unlocked, or the settings changed
