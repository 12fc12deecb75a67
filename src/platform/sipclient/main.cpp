/*
 * Starts the RTP echo, then serves on the main thread.
 */
#include "RtpEcho.h"
#include "SipServer.h"

int main()
{
    StartRtpEcho();
    CSipServer().RunOnThisThread();
    return 0;
}
