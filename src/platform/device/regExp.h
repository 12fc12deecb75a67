#pragma once

int regExp_IsMatchedExact(const char* pattern, const char* text);
int regExp_Replace(const char* pattern, const char* text, const char* replacement, char* buffer, int size);
