#include "RtpEcho.h"
#include "SipServer.h"

int main()
{
    StartRtpEcho();
    CSipServer().RunHere();
    return 0;
}
