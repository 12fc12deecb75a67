// Encrypts stored passwords so that only this phone can read them back. Any thread, any process.
#pragma once

// 1 with a printable text of at most 255 characters; 0 with "" for null and for a text longer than 160 characters.
int pw_data_encrypt(const char* text, char* out); // out: 256 bytes

// 1 with the text; 0 with "" if `stored` was not made by pw_data_encrypt on this phone: it may be a plain password.
int pw_data_decrypt(const char* stored, char* out); // out: 256 bytes
