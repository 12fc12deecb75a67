// Estimates the length of a formatted text without formatting it. Conversions other than text get a generous allowance.
#pragma once
#include <algorithm>
#include <cctype>
#include <cstdarg>
#include "etlText.h"

namespace ETL_StringHelper {

// One conversion of a format, read from after its "%" up to the conversion character.
struct chConversion {
    int extra = 0;                              // characters that flags add
    long width = 0;
    long precision = -1;                        // -1: none. Texts are read only up to it.
    bool narrow = false, wide = false, wide64 = false;
    char type = 0;
};

inline chConversion chReadConversion(const char*& p, va_list& args)
{
    chConversion c;
    for (; *p && strchr("#*-+0 ", *p); ++p) {
        if (*p == '#')
            c.extra += 2;
        else if (*p == '*')
            (void)va_arg(args, int);
    }
    if (isdigit(static_cast<unsigned char>(*p)))
        p = chStrtol(p, &c.width, 10);
    ETL_EXPECT_AS(c.width >= 0, "nWidth >= 0");
    if (*p == '.' && p[1] == '*') {
        p += 2;
        c.precision = va_arg(args, int);
    } else if (*p == '.') {
        p = chStrtol(p + 1, &c.precision, 10);
        ETL_EXPECT_AS(c.precision >= 0, "nPrecision >= 0");
    }
    if (strncmp(p, "I64", 3) == 0) {
        ETL_EXPECT_AS(false, "FALSE");
        c.wide64 = true;
        p += 3;
    }
    for (; *p && strchr("hlFLN", *p); ++p) {
        c.narrow |= *p == 'h';
        c.wide |= *p == 'l';
    }
    if (*p)
        c.type = *p++;
    return c;
}

inline long chTextAllowance(const chConversion& c, va_list& args)
{
    long length = 2;
    if (c.type == 'c' || c.type == 'C') {
        (void)va_arg(args, int);
    } else if (c.narrow || (c.type == 's' && !c.wide)) {
        const char* text = va_arg(args, const char*);
        const size_t longest = c.precision < 0 ? SIZE_MAX : c.precision;
        length = text ? std::max<long>(strnlen(text, longest), 1) : 6;
    } else {
        const auto* text = va_arg(args, const unsigned short*);
        length = text ? std::max(2 * chStrlen(text), 1) : 6;
    }
    if (c.precision > 0)
        length = std::min(length, c.precision);
    return std::max(length, c.width);
}

// -1 for an unknown conversion: without its type, neither its argument nor the following ones can be read.
inline long chAllowance(const chConversion& c, va_list& args)
{
    const long asked = c.width + std::max(c.precision, 0L);
    switch (c.type) {
        case 'c': case 'C': case 's': case 'S':
            return chTextAllowance(c, args);
        case 'd': case 'i': case 'u': case 'o': case 'x': case 'X':
            if (c.wide || c.wide64)
                (void)va_arg(args, long);
            else
                (void)va_arg(args, int);
            return std::max(32L, asked);
        case 'e': case 'g': case 'G':
            (void)va_arg(args, double);
            return std::max(128L, asked);
        case 'f':
            (void)va_arg(args, double);
            return std::max(128L, 312 + std::max(c.precision, 0L));
        case 'p':
            (void)va_arg(args, void*);
            return std::max(32L, asked);
        case 'n':
            (void)va_arg(args, void*);
            return 0;
        default:
            ETL_EXPECT_AS(false, "FALSE");
            return -1;
    }
}

// Stops at an unknown conversion.
inline int chGetFormattedLength(const char* lpszFormat, va_list given)
{
    ETL_EXPECT(lpszFormat != NULL);
    va_list args;
    va_copy(args, given);
    long total = 0;
    for (const char* p = lpszFormat; p && *p;) {
        if (*p != '%' || p[1] == '%') {
            p += *p == '%';
            const char* next = chStrinc(p);
            total += next - p;
            p = next;
            continue;
        }
        ++p;
        const chConversion conversion = chReadConversion(p, args);
        total += conversion.extra;
        const long allowance = chAllowance(conversion, args);
        if (allowance < 0)
            break;
        total += allowance;
    }
    va_end(args);
    return static_cast<int>(total);
}

}
