// How a transfer tells its caller what went wrong.
#pragma once
#include <string>
#include "fetch.h"

// Fill the caller's error record, when there is one, with a code and its text or the given message, and return -1.
int Fail(dl_error_info* error, int code);
int Fail(dl_error_info* error, int code, const std::string& message);

// Logs why something is refused and returns the given result.
template <class Result>
Result Refuse(LIBD_MODULE module, Result result, const char* reason)
{
    libd_log(module, LIBD_ERROR, "%s", reason);
    return result;
}

// Clears the caller's handle, also after an open with invalid parameters.
template <class Handle>
int ClearHandle(Handle** handle, int result)
{
    if (handle)
        *handle = nullptr;
    return result;
}

// Copies at most size - 1 characters and a NUL.
void CopyText(char* buffer, size_t size, const std::string& text);
