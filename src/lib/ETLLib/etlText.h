// Routines for 8-bit text (UTF-8) and 16-bit text, used by the string class and by its callers.
#pragma once
#include <cstdlib>
#include <cstring>
#include <strings.h>
#include "etlBase.h"

// Reports a broken precondition with its text and position; execution continues.
#define ETL_EXPECT(condition) ETL_EXPECT_AS(condition, #condition)
#define ETL_EXPECT_AS(condition, text) \
    ((condition) ? void() : ETL_TraceHelper::etlErrorMessage(false, __FILE__, __LINE__, text))

namespace ETL_StringHelper {

template <class T>
int chStrlen(const T* lpszText)
{
    ETL_EXPECT(lpszText != NULL);
    if (!lpszText)
        return 0;
    if constexpr (sizeof(T) == 1)
        return static_cast<int>(strlen(lpszText));
    else
        return wcslen(lpszText);
}

// Copies at most nCount characters, fills up with NUL and always ends with one: dest holds nCount + 1 characters.
template <class T>
T* chStrncpy(T* lpszDes, const T* lpszSrc, int nCount)
{
    ETL_EXPECT(lpszSrc != NULL && lpszDes != NULL && nCount >= 0);
    if (lpszDes == lpszSrc || nCount < 1 || !lpszDes || !lpszSrc)
        return lpszDes;
    int i = 0;
    for (; i < nCount && lpszSrc[i]; ++i)
        lpszDes[i] = lpszSrc[i];
    memset(lpszDes + i, 0, (nCount + 1 - i) * sizeof(T));
    return lpszDes;
}

// Returns the next character. Skips both bytes of a two-byte character.
template <class T>
const T* chStrinc(const T* szThis)
{
    ETL_EXPECT(szThis != NULL);
    if (!szThis || !*szThis)
        return szThis;
    if constexpr (sizeof(T) == 1)
        return szThis + (chIsLeadbyte(szThis) ? 2 : 1);
    else
        return szThis + 1;
}

template <class T>
const T* chStrtol(const T* lpszText, long* out, int ibase)
{
    const bool valid = lpszText && ibase >= 2 && ibase < 36;
    ETL_EXPECT_AS(valid, "lpszText != NULL && ibase >= 2 && ibase < 36");
    if (!valid)
        return lpszText;
    char* end = nullptr;
    const long value = strtol(lpszText, &end, ibase);
    if (out)
        *out = value;
    return end;
}

template <class T, bool caseSensitive>
struct uCTextHelper {
    static int chStrcmp(const T* s1, const T* s2)
    {
        ETL_EXPECT(s1 != NULL && s2 != NULL);
        if (s1 == s2)
            return 0;
        if (!s1 || !s2)
            return s1 ? 1 : -1;
        return caseSensitive ? strcmp(s1, s2) : strcasecmp(s1, s2);
    }

    static int chStrncmp(const T* s1, const T* s2, int nCount)
    {
        ETL_EXPECT(s1 != NULL && s2 != NULL && nCount >= 0);
        if (s1 == s2 || nCount <= 0)
            return 0;
        if (!s1 || !s2)
            return s1 ? 1 : -1;
        return caseSensitive ? strncmp(s1, s2, nCount) : strncasecmp(s1, s2, nCount);
    }

    // Finds the first lpszSubText that does not begin inside a two-byte character; null if there is none.
    static const T* chFind(const T* lpszText, const T* lpszSubText)
    {
        const bool valid = lpszText && lpszSubText && *lpszSubText;
        ETL_EXPECT_AS(valid, "lpszText != NULL && !textEMPTY(lpszSubText)");
        if (lpszText == lpszSubText)
            return lpszText;
        if (!valid)
            return nullptr;
        const int length = chStrlen(lpszSubText);
        for (; *lpszText; lpszText = chStrinc(lpszText))
            if (chStrncmp(lpszText, lpszSubText, length) == 0)
                return lpszText;
        return nullptr;
    }
};

}
