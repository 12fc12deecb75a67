// Checks OpenVPN configurations from outside: OpenVPN runs as root, and many directives start programs or write files.
#pragma once
#include <string>

// Returns the first forbidden directive, "" for none: one that a phone's tunnel does not need, that sends other files
// of the phone to a server or, in an upload, that asks for a password. folder: contains "vpn.cnf" and its keys.
std::string ForbiddenInVpn(const std::string& folder, bool isUpload = false);
