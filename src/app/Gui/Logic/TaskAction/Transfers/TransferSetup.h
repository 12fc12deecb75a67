// Passes the phone's settings to the transfer client: certificates, user agent, limits, distinctive rings.
#pragma once

namespace NS_TA::TransferSetup {

void Start();
void Stop();
void FollowTrustSettings();                     // before each HTTPS transfer, so that a change is in force at once

}
