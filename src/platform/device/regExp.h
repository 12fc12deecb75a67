// Patterns as in ECMAScript.
#pragma once

int regExp_IsMatchedExact(const char* pattern, const char* text);       // 0 when the whole text matches, else 1

// Writes the text with its match replaced, and a NUL, into the buffer; the replacement names the groups $1 to $9.
// 0, or 1 with the buffer unchanged when the pattern is broken or the result does not fit.
int regExp_Replace(const char* pattern, const char* text, const char* replacement, char* buffer, int size);
