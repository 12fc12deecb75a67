// Files that are read and written whole. Any thread.
#pragma once
#include <optional>
#include <string>

// All its bytes; nothing when it cannot be read.
std::optional<std::string> ReadWholeFile(const std::string& file);
std::optional<std::string> ReadWholeFile(int fd);       // from the current position to the end

// Replaces the whole file: readers see the old content or the new one, even if the writer is killed. The file keeps its
// mode, a new one gets 0600. Only one writer of a file at a time. False if it cannot be written.
bool ReplaceFile(const std::string& file, const std::string& text);

// Failed calls of ReplaceFile on this thread so far. To check several changes at once, compare before and after.
int FailedReplacements();

// Renames a complete file or folder to its final name on the same file system, replacing an old one. Everything that
// has to survive a power cut must be renamed here: after one, either the old version or the new one is there, and
// complete. "/tmp" does not survive one, so nothing there waits for the disk.
bool PutInPlace(const std::string& fresh, const std::string& path);

// Deletes a file or folder so that it cannot come back after a power cut. False if that fails.
bool RemoveFile(const std::string& path);
