// Returns every packet on its port of 127.0.0.1 to the sender, so that the phone hears itself, until the program ends.
#pragma once

void StartRtpEcho();

// The echo's port. The next 249 are free for the phone's calls: several phones on one machine have ports of their own.
int GetRtpEchoPort();
