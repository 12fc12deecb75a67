// Configurations of OpenVPN from outside. It runs as root, and many of its directives start programs or write files.
#pragma once
#include <string>

// folder: with "vpn.cnf" and the keys that it names. The first directive that no tunnel of a phone needs, or that sends
// another file of the phone to a server; "" for none. An upload may also not ask somebody at a terminal for a password.
std::string ForbiddenInVpn(const std::string& folder, bool isUpload = false);
