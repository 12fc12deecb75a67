#pragma once

enum EchoMode { ECHO_NONE, ECHO_RETURN, ECHO_RECORD, ECHO_PLAY };

// Sends the user's own voice back after `depth` packets (0 or less: 64), or records it and plays it later.
int echo_start(int mode, int depth);
int echo_stop();
