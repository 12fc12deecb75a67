// Files with passwords.
#pragma once
#include <string>

// Replaces the whole file; only its owner can read it. Logs a failure.
bool WriteSecretFile(const char* path, const std::string& text);
