// Runs other programs.
#pragma once

// Runs one program without a shell and waits for it, the PPPoE start programs excepted. The command is split at blanks
// into at most 16 words of at most 127 characters, and ends before the first word that begins with ">".
// "echo TEXT > FILE" writes the file itself. The program's wait status, or -1.
int newSystem(const char* command);
