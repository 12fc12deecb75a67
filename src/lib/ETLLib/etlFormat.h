// The length of a formatted text, without making it.
#pragma once
#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include "etlText.h"

namespace ETL_StringHelper {

// 0 for a format that cannot be followed.
inline int chGetFormattedLength(const char* lpszFormat, va_list args)
{
    ETL_EXPECT(lpszFormat != NULL);
    if (!lpszFormat)
        return 0;
    va_list measured;
    va_copy(measured, args);
    const int length = vsnprintf(nullptr, 0, lpszFormat, measured);
    va_end(measured);
    return std::max(length, 0);
}

}
