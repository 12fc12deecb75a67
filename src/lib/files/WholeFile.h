// Files that are read and written whole. Any thread.
#pragma once
#include <optional>
#include <string>

// All its bytes; nothing when it cannot be read.
std::optional<std::string> ReadWholeFile(const std::string& file);
std::optional<std::string> ReadWholeFile(int fd);       // from where it stands to the end

// Replaces the file whole: whoever reads it, or is killed on the way, has the old content or the new one. It keeps its
// mode, a new one gets 0600. One writer of a file at a time. False when it cannot be written.
bool ReplaceFile(const std::string& file, const std::string& text);

// How often that has failed on this thread. Who changes settings through many hands compares before and after.
int FailedReplacements();

// Gives a file or folder that is complete the name that it is for, on the same file system, in place of what has it.
// Whatever is to last gets its name here: after a power cut it is there and whole, and until then the old one is. What
// lies in "/tmp" does not last and costs no wait for the disk.
bool PutInPlace(const std::string& fresh, const std::string& path);

// Takes away a file or folder that may not come back. False when it cannot.
bool RemoveFile(const std::string& path);
