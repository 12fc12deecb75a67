// Files that are received and sent.
#pragma once
#include <functional>
#include <string>
#include "fetch.h"

// Stores what `read` returns, until it returns 0, in a new file and returns the number of bytes. On any failure, also a
// full disk or more than `limit` bytes, an older file stays unchanged and the result is -1; `read` fills the error for
// its own failures.
int64_t ReceiveToFile(const std::string& path, uint32_t limit,
                      const std::function<int(char* buffer, unsigned length)>& read, int logModule,
                      dl_error_info* error);

// "/a/b.cfg" gives "b.cfg".
std::string BaseName(const std::string& path);
