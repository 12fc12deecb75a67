#pragma once

void keyGuard_RestartTimer();                   // a key came, or the settings changed
