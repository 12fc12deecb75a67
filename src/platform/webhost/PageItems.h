// Removes from a page what its user may not see. An item is an element with an end tag and the attribute
// data-item="NAME". An item that the user may not see is not sent; if he may only see it, its fields are disabled.
#pragma once
#include <string>

// levels: the page's variable "ShowLevel", "NAME=12&NAME=". An item that is missing there is shown to nobody.
std::string FilterByPermissions(const std::string& page, const std::string& levels, const std::string& identity);
