#pragma once
#include <functional>
#include <string>
#include "fetch.h"

// Stores what `read` hands out, up to its 0, in a new file and returns the number of bytes. Whatever fails (a full disk and
// more than `limit` bytes included) removes the file, fills the error and gives -1; `read` fills the error for its own.
int64_t ReceiveToFile(const std::string& path, uint32_t limit, const std::function<int(char* buffer, unsigned length)>& read,
                      int logModule, dl_error_info* error);

// "/a/b.cfg" gives "b.cfg".
std::string BaseName(const std::string& path);
