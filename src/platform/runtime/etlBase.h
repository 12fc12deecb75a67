// Memory, links, trace, sleep, rectangle, console.
#pragma once
#include <cstdarg>
#include <cstdint>
#include <cstdlib>

namespace ETL_StringHelper {
struct dynamicAlloc {
    static void* realloc(void* old, int bytes);
    static void free(void* block);
};
alignas(2) extern char szNULL[2];
int chVsprintf(char* buffer, int size, const char* format, va_list args);

// ---- Not called in this phone

bool chIsLeadbyte(const char* p);
int wcslen(const unsigned short* text);
unsigned short* wcsncpy(unsigned short* dest, const unsigned short* src, int n);

}

namespace ETL_AllocHelper {
class baseDynamicNodeAlloc {
public:
    void* borrow_node(int size, int count);
    void return_node(void* node);
};
class baseSharePoolAlloc {
public:
    // ---- Not called in this phone

    void set_pPool(void* pool);
    void* alloc(int bytes);
    void free(void* node);
};
template <class T> void base_free_buffer(T*& buffer, int& count)
{
    std::free(buffer);
    buffer = nullptr;
    count = 0;
}
}

namespace ETL_ChainHelper {
class pointer_chain_pNext {
public:
    void* get_pNext() const { return m_pNext; }
    void set_pNext(void* node) { m_pNext = node; }
private:
    void* m_pNext;
};
class pointer_chain_pPrev {
public:
    void* get_pPrev() const { return m_pPrev; }
    void set_pPrev(void* node) { m_pPrev = node; }
private:
    void* m_pPrev;
};
class offset_chain_pNext {                       // distance from the link itself; 1: none
public:
    // ---- Not called in this phone

    void* get_pNext() const { return m_iNext == 1 ? nullptr : (char*)this + m_iNext; }
    void set_pNext(void* node) { m_iNext = node ? (char*)node - (char*)this : 1; }

private:
    intptr_t m_iNext;
};
class offset_chain_pPrev {
public:
    // ---- Not called in this phone

    void* get_pPrev() const { return m_iPrev == 1 ? nullptr : (char*)this + m_iPrev; }
    void set_pPrev(void* node) { m_iPrev = node ? (char*)node - (char*)this : 1; }

private:
    intptr_t m_iPrev;
};
}

namespace ETL_TraceHelper {
// These two write only when the condition is false.
void etlErrorMessage(bool condition, const char* file, int line, const char* text);
void etlWarningMessage(bool condition, const char* file, int line, const char* format, ...);

// ---- Not called in this phone

void etlTrace(int level, const char* format, ...);

}
using ETL_TraceHelper::etlErrorMessage, ETL_TraceHelper::etlWarningMessage, ETL_TraceHelper::etlTrace;
void RedirectToFileTrace(const char* prefix, int size, int count);

void etlSleep(int ms);
extern void (*g_etlSleep)(int ms);              // what etlSleep does; tests put their own here
unsigned etlGetTickCount();                     // ms since the machine has started; begins again after 49 days

namespace ETL_BaseHelper {
struct chRect {
    int left, top, right, bottom;
    chRect(int l = 0, int t = 0, int r = 0, int b = 0) : left(l), top(t), right(r), bottom(b) {}
    bool operator==(const chRect& o) const
    { return left == o.left && top == o.top && right == o.right && bottom == o.bottom; }
    bool operator!=(const chRect& o) const { return !(*this == o); }
};
}
using ETL_BaseHelper::chRect;

class chStdInput {
public:
    int getch();                                // -1: no key was pressed
};
