/*
 * Implements the basic memory, string, sleep, clock and keyboard functions on top of the C library
 * and POSIX.
 */
#include "etlBase.h"
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <poll.h>
#include <unistd.h>

namespace ETL_StringHelper {

alignas(2) char szNULL[2] = {0, 0};

void* dynamicAlloc::realloc(void* old, int bytes) { return std::realloc(old, bytes); }
void dynamicAlloc::free(void* block) { std::free(block); }

bool chIsLeadbyte(const char* p)
{
    const auto first = static_cast<unsigned char>(p[0]);
    // Accepts only two-byte UTF-8 characters, such as 0xC3 0xA4. The second byte is read only
    // after a fitting first one, so a terminator is not passed.
    return first >= 0xC2 && first <= 0xDF && (static_cast<unsigned char>(p[1]) & 0xC0) == 0x80;
}

int chVsprintf(char* buffer, int size, const char* format, va_list args)
{
    if (size < 1)
        return -1;
    const int length = vsnprintf(buffer, size, format, args);
    if (length < 0)
        buffer[0] = 0;
    // vsnprintf returns the untruncated length: 10 characters into a buffer of 8 give 7 here. An
    // error stays negative.
    return std::min(length, size - 1);
}

int wcslen(const unsigned short* text)
{
    int length = 0;
    while (text[length])
        ++length;
    return length;
}

unsigned short* wcsncpy(unsigned short* dest, const unsigned short* src, int n)
{
    int i = 0;
    for (; i < n && src[i]; ++i)
        dest[i] = src[i];
    // Fills up with zeros, but a source of n or more characters leaves no terminator.
    for (; i < n; ++i)
        dest[i] = 0;
    return dest;
}

}

namespace ETL_AllocHelper {

void* baseDynamicNodeAlloc::borrow_node(int size, int) { return std::malloc(size); }
void baseDynamicNodeAlloc::return_node(void* node) { std::free(node); }
void baseSharePoolAlloc::set_pPool(void*) {}
void* baseSharePoolAlloc::alloc(int bytes) { return std::malloc(bytes); }
void baseSharePoolAlloc::free(void* node) { std::free(node); }

}

static void Sleep(int ms)
{
    timespec left{ms / 1000, ms % 1000 * 1000000L};
    // After a signal, `left` holds the remaining time, so the sleep continues.
    while (ms > 0 && nanosleep(&left, &left) != 0) {
    }
}
void (*g_etlSleep)(int ms) = Sleep;

void etlSleep(int ms) { g_etlSleep(ms); }

unsigned etlGetTickCount()
{
    timespec now{};
    clock_gettime(CLOCK_MONOTONIC, &now);
    return static_cast<unsigned>(now.tv_sec * 1000 + now.tv_nsec / 1000000);
}

int chStdInput::getch()
{
    // A timeout of 0 makes this return at once when no input waits.
    pollfd input{STDIN_FILENO, POLLIN, 0};
    unsigned char byte;
    return poll(&input, 1, 0) > 0 && read(STDIN_FILENO, &byte, 1) == 1 ? byte : -1;
}
