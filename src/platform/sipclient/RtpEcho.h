#pragma once

constexpr int kRtpEchoPort = 20000;

// Returns every packet on the port of 127.0.0.1 to its sender, so that the phone hears itself, until the program ends.
void StartRtpEcho();
