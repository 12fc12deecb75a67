// How much room a formatted text needs at most, without formatting it.
#pragma once
#include <algorithm>
#include <cctype>
#include <cstdarg>
#include "etlText.h"

namespace ETL_StringHelper {

// One conversion of a format, read from behind its "%" up to the conversion character.
struct chConversion {
    int extra = 0;              // characters that flags add
    long width = 0, precision = 0;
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
            c.width = std::labs(va_arg(args, int));     // below 0 it is the width of a text on the left
    }
    if (isdigit(static_cast<unsigned char>(*p)))
        p = chStrtol(p, &c.width, 10);
    ETL_EXPECT_AS(c.width >= 0, "nWidth >= 0");
    if (*p == '.') {
        ++p;
        if (*p == '*') {
            (void)va_arg(args, int);
            ++p;
        } else {
            p = chStrtol(p, &c.precision, 10);
            ETL_EXPECT_AS(c.precision >= 0, "nPrecision >= 0");
        }
    }
    if (strncmp(p, "I64", 3) == 0) {
        ETL_EXPECT_AS(false, "FALSE");
        c.wide64 = true;
        p += 3;
    } else if (*p && strchr("hlFLN", *p)) {
        c.narrow = *p == 'h';
        c.wide = *p == 'l';
        ++p;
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
        length = text ? std::max(chStrlen(text), 1) : 6;
    } else {
        const auto* text = va_arg(args, const unsigned short*);
        length = text ? std::max(2 * chStrlen(text), 1) : 6;
    }
    if (c.precision)
        length = std::min(length, c.precision);
    return std::max(length, c.width);
}

inline long chAllowance(const chConversion& c, va_list& args)
{
    const long asked = c.width + c.precision;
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
            return std::max(128L, 312 + c.precision);
        case 'p':
            (void)va_arg(args, void*);
            return std::max(32L, asked);
        case 'n':
            (void)va_arg(args, void*);
            return 0;
        default:
            ETL_EXPECT_AS(false, "FALSE");
            return 0;
    }
}

template <class T>
int chGetFormattedLength(const T* lpszFormat, va_list given)
{
    ETL_EXPECT(lpszFormat != NULL);
    va_list args;
    va_copy(args, given);
    long total = 0;
    for (const T* p = lpszFormat; p && *p;) {
        if (*p != '%' || p[1] == '%') {
            p += *p == '%';
            const T* next = chStrinc(p);
            total += next - p;
            p = next;
            continue;
        }
        ++p;
        const chConversion conversion = chReadConversion(p, args);
        total += conversion.extra + chAllowance(conversion, args);
    }
    va_end(args);
    return static_cast<int>(total);
}

}
