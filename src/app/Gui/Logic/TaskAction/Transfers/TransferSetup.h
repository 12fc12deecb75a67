// Tells the transfer client what the phone's settings say: certificates, user agent, limits, distinctive rings.
#pragma once

namespace NS_TA::TransferSetup {

void Start();
void Stop();
void FollowTrustSettings();                     // before each HTTPS transfer, so that a change is in force at once

}
