// Removes from a page what its user may not see. An item is an element with an end tag and the attribute
// data-item="NAME". Without the right to see it, it does not leave the phone; without the right to change it,
// its fields are disabled.
#pragma once
#include <string>

// levels: the page's variable "ShowLevel", "NAME=12&NAME=". An item that is missing there is shown to nobody.
std::string FilterByPermissions(const std::string& page, const std::string& levels, const std::string& identity);
