// The text type of the phone: copies share one block of text until one of them is changed.
#pragma once
#include <algorithm>
#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <new>
#include <string>
#include "etlBase.h"
#include "etlFormat.h"
#include "etlText.h"

namespace ETL_StringHelper {

// Header of a block; the text follows it directly. Every character between the length and the capacity is NUL.
struct chStringDataT {
    int32_t m_capacity;                         // characters that fit, without the NUL at the end
    std::atomic<int32_t> m_nReferenceCount;     // strings that share this block, perhaps on several threads
    int32_t m_length;                           // -1: not known, counted at the next GetLength
};
static_assert(sizeof(chStringDataT) == 12);

template <class T>
class chReferenceStringT {
public:
    chReferenceStringT() = default;
    chReferenceStringT(const T* text, int n = -1) { CopyTextFrom(text, n); }
    chReferenceStringT(const std::basic_string<T>& text) { CopyTextFrom(text.c_str(), static_cast<int>(text.size())); }
    chReferenceStringT(const chReferenceStringT& other) { CopyFromObject(other); }
    chReferenceStringT(chReferenceStringT&& other) noexcept { std::swap(m_text, other.m_text); }
    ~chReferenceStringT() { Release(); }

    chReferenceStringT& operator=(const chReferenceStringT& other)
    {
        CopyFromObject(other);
        return *this;
    }
    chReferenceStringT& operator=(chReferenceStringT&& other) noexcept
    {
        std::swap(m_text, other.m_text);
        return *this;
    }
    chReferenceStringT& operator=(const T* text)
    {
        CopyTextFrom(text, -1);
        return *this;
    }

    operator const T*() const { return m_text; }
    bool IsEmpty() const { return !*m_text; }

    int GetLength() const
    {
        chStringDataT* data = getStringData();
        if (!data)
            return 0;
        if (data->m_length < 0)
            data->m_length = chStrlen(m_text);
        return data->m_length;
    }

    template <class Index>
    T operator[](Index index) const
    {
        const int iIndex = static_cast<int>(index);
        ETL_EXPECT(iIndex < GetLength());
        return iIndex >= 0 && iIndex < GetLength() ? m_text[iIndex] : T();
    }

    void Clear()
    {
        chStringDataT* data = getStringData();
        if (!data)
            return;
        if (data->m_nReferenceCount != 1) {
            Release();
            return;
        }
        memset(m_text, 0, sizeof(T) * (data->m_length < 0 ? data->m_capacity : data->m_length));
        data->m_length = 0;
    }

    void CopyTextFrom(const T* text, int n = -1)
    {
        if (!text || !*text || n == 0) {
            Clear();
            return;
        }
        if (text == m_text)
            return;
        if (IsInside(text)) {
            *this = chReferenceStringT(text, n);
            return;
        }
        const int length = Measure(text, n);
        n = n < 0 ? length : n;
        chStringDataT* data = PrepareTextBuffer(n);
        if (!data)
            return;
        memcpy(m_text, text, length * sizeof(T));
        memset(m_text + length, 0, (n - length) * sizeof(T));
        data->m_length = length;
    }

    void AppendTextFrom(const T* text, int n = -1)
    {
        if (!text || !*text)
            return;
        n = Measure(text, n);
        if (IsInside(text)) {
            AppendTextFrom(std::basic_string<T>(text, n).c_str(), n);
            return;
        }
        const int length = GetLength();
        chStringDataT* data = n > 0 ? PrepareTextBuffer(length + n) : nullptr;
        if (!data)
            return;
        memcpy(m_text + length, text, n * sizeof(T));       // NUL follows already
        data->m_length = length + n;
    }

    chReferenceStringT& operator+=(const T* text)
    {
        AppendTextFrom(text, -1);
        return *this;
    }
    chReferenceStringT& operator+=(const chReferenceStringT& text) { return *this += text.m_text; }
    chReferenceStringT& operator<<(const T* text) { return *this += text; }
    chReferenceStringT& operator<<(const chReferenceStringT& text) { return *this += text.m_text; }

    int Compare(const T* lpszText) const
    {
        ETL_EXPECT(lpszText != NULL);
        return uCTextHelper<T, true>::chStrcmp(m_text, lpszText);
    }

    friend bool operator==(const chReferenceStringT& a, const T* b) { return a.Compare(b) == 0; }
    friend bool operator==(const T* a, const chReferenceStringT& b) { return b.Compare(a) == 0; }
    friend bool operator==(const chReferenceStringT& a, const chReferenceStringT& b)
    {
        return a.GetLength() == b.GetLength() && a.Compare(b.m_text) == 0;
    }
    friend bool operator!=(const chReferenceStringT& a, const T* b) { return !(a == b); }
    friend bool operator!=(const T* a, const chReferenceStringT& b) { return !(a == b); }
    friend bool operator!=(const chReferenceStringT& a, const chReferenceStringT& b) { return !(a == b); }
    friend bool operator<(const chReferenceStringT& a, const chReferenceStringT& b) { return a.Compare(b.m_text) < 0; }
    friend bool operator>(const chReferenceStringT& a, const chReferenceStringT& b) { return b < a; }

    friend chReferenceStringT operator+(const chReferenceStringT& a, const chReferenceStringT& b)
    {
        chReferenceStringT sum(a);
        return sum += b.m_text;
    }
    friend chReferenceStringT operator+(const chReferenceStringT& a, const T* b)
    {
        chReferenceStringT sum(a);
        return sum += b;
    }
    friend chReferenceStringT operator+(const T* a, const chReferenceStringT& b)
    {
        chReferenceStringT sum(a);
        return sum += b.m_text;
    }

    // Replaces every occurrence. The inserted text is not searched again.
    void Replace(const T* lpszOldText, const T* lpszNewText)
    {
        ETL_EXPECT(lpszOldText != NULL && lpszNewText != NULL);
        const int nOldTextLen = lpszOldText ? chStrlen(lpszOldText) : 0;
        ETL_EXPECT(nOldTextLen > 0);
        if (nOldTextLen == 0)
            return;
        chReferenceStringT result;
        const T* from = m_text;
        while (const T* found = *from ? uCTextHelper<T, true>::chFind(from, lpszOldText) : nullptr) {
            result.AppendTextFrom(from, static_cast<int>(found - from));
            result.AppendTextFrom(lpszNewText, -1);
            from = found + nOldTextLen;
        }
        result.AppendTextFrom(from, -1);
        *this = result;
    }

    chReferenceStringT& Format(const T* lpszFormat, ...)
    {
        ETL_EXPECT(lpszFormat != NULL);
        va_list args;
        va_start(args, lpszFormat);
        FormatV(lpszFormat, args);
        va_end(args);
        return *this;
    }

    // The arguments may point into this string, so the new text is made in another one.
    bool FormatV(const T* lpszFormat, va_list args)
    {
        chReferenceStringT made;
        if (lpszFormat) {
            va_list measured;
            va_copy(measured, args);
            const int nRealLen = vsnprintf(nullptr, 0, lpszFormat, measured);
            va_end(measured);
            const int nMaxLen = std::max(chGetFormattedLength(lpszFormat, args), nRealLen);
            if (chStringDataT* data = made.PrepareTextBuffer(nMaxLen)) {
                const int nActualSize = chVsprintf(made.m_text, nMaxLen + 1, lpszFormat, args);
                ETL_EXPECT(nActualSize <= nMaxLen && nActualSize >= 0);
                data->m_length = nActualSize < 0 ? -1 : std::min(nActualSize, nMaxLen);
            }
        }
        *this = std::move(made);
        return true;
    }

private:
    chStringDataT* getStringData() const
    {
        return m_text == Empty() ? nullptr : reinterpret_cast<chStringDataT*>(m_text) - 1;
    }
    static T* Empty() { return reinterpret_cast<T*>(szNULL); }
    static int RoundUp(int n) { return n < 1 ? 16 : (n + 15) / 16 * 16; }

    // Length of the text, at most n. -1: no limit.
    static int Measure(const T* text, int n)
    {
        if (n < 0)
            return chStrlen(text);
        if constexpr (sizeof(T) == 1)
            return static_cast<int>(strnlen(text, n));
        return static_cast<int>(std::find(text, text + n, T()) - text);
    }

    bool IsInside(const T* text) const
    {
        const chStringDataT* data = getStringData();
        return data && text >= m_text && text <= m_text + data->m_capacity;
    }

    void CopyFromObject(const chReferenceStringT& other)
    {
        if (m_text == other.m_text)
            return;
        if (chStringDataT* data = other.getStringData())
            data->m_nReferenceCount.fetch_add(1, std::memory_order_relaxed);
        T* text = other.m_text;
        Release();
        m_text = text;
    }

    void Release()
    {
        ReleaseStringData(getStringData());
        m_text = Empty();
    }

    static void ReleaseStringData(chStringDataT* pStringData)
    {
        if (!pStringData)
            return;
        ETL_EXPECT(pStringData->m_nReferenceCount >= 1);
        if (pStringData->m_nReferenceCount.fetch_sub(1, std::memory_order_acq_rel) == 1)
            dynamicAlloc::free(pStringData);
    }

    // Makes a private block whose text is all NUL. Reports exhausted memory and returns null.
    static chStringDataT* NewBlock(int capacity)
    {
        const int bytes = (capacity + 1) * static_cast<int>(sizeof(T));
        void* storage = dynamicAlloc::realloc(nullptr, static_cast<int>(sizeof(chStringDataT)) + bytes);
        auto* pNewStringData = static_cast<chStringDataT*>(storage);
        ETL_EXPECT(pNewStringData != NULL);
        if (!pNewStringData)
            return nullptr;
        new (pNewStringData) chStringDataT{capacity, {1}, 0};
        memset(static_cast<void*>(pNewStringData + 1), 0, bytes);
        return pNewStringData;
    }

    // Makes the block private, with room for n characters, and truncates a longer text. n below 0 keeps the size.
    chStringDataT* PrepareTextBuffer(int n)
    {
        chStringDataT* data = getStringData();
        if (!data)
            return Adopt(NewBlock(RoundUp(n)));
        if (data->m_nReferenceCount.load(std::memory_order_acquire) != 1)
            return Renew(data, n);
        if (n < 0)
            return data;
        if (data->m_capacity < n)
            return Renew(data, std::max(n, data->m_capacity / 2 * 3));         // a long text grows in few steps
        const int end = data->m_length < 0 ? data->m_capacity : data->m_length;
        if (end > n) {
            memset(m_text + n, 0, (end - n) * sizeof(T));
            if (data->m_length >= 0)
                data->m_length = n;
        }
        return data;
    }

    // Copies the text into a new private block.
    chStringDataT* Renew(chStringDataT* old, int n)
    {
        const int length = old->m_length < 0 ? old->m_capacity : old->m_length;
        const int kept = n < 0 ? length : std::min(length, n);
        chStringDataT* own = NewBlock(n < 0 ? (length + 15) / 16 * 16 : RoundUp(n));
        if (own) {
            memcpy(static_cast<void*>(own + 1), m_text, kept * sizeof(T));
            own->m_length = std::min<int>(old->m_length, kept);
        }
        ReleaseStringData(old);
        return Adopt(own);
    }

    chStringDataT* Adopt(chStringDataT* data)
    {
        m_text = data ? reinterpret_cast<T*>(data + 1) : Empty();
        return data;
    }

    T* m_text = Empty();
};

template <class T>
chReferenceStringT<T> fmtString(const T* format, ...)
{
    chReferenceStringT<T> text;
    va_list args;
    va_start(args, format);
    text.FormatV(format, args);
    va_end(args);
    return text;
}

// A view of text that the caller keeps alive.
template <class T>
class chConstTextT {
public:
    chConstTextT(const T* text, int n = -1) : m_length(n == -1 ? chStrlen(text) : n), m_text(text) {}
    operator const T*() const { return m_text; }
    bool operator==(const chConstTextT& other) const
    {
        return m_length == other.m_length && uCTextHelper<T, true>::chStrncmp(m_text, other.m_text, m_length) == 0;
    }

private:
    int32_t m_length;
    const T* m_text;
};

}
