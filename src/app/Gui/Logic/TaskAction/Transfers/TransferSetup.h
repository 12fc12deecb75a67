// Passes the phone's settings to the transfer client: certificates, user agent, limits, distinctive rings.
#pragma once

namespace NS_TA::TransferSetup {

void Start();
void Stop();
void FollowTrustSettings();                     // called before each HTTP transfer, so that changes take effect at once

}
