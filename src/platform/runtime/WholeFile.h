#pragma once
#include <string>

// Replaces the file whole: whoever reads it, or is killed on the way, has the old content or the new one. It keeps its
// mode, a new one gets 0600. One writer of a file at a time. False when it cannot be written.
bool ReplaceFile(const std::string& file, const std::string& text);
