// Blocks of equal elements, chained so that they are freed together.
#pragma once
#include <cstddef>
#include <cstdio>
#include <cstdlib>
#include <new>

// Ends the process if a container has violated one of its invariants.
#define VN_ASSERT(condition) \
    ((condition) ? (void)0 \
                 : (fprintf(stderr, "%s:%d: assertion \"%s\" failed\n", __FILE__, __LINE__, #condition), abort()))

struct alignas(std::max_align_t) TMemPlex {
    TMemPlex* pNext;

    static TMemPlex* create(TMemPlex*& head, unsigned nMax, unsigned cbElement)
    {
        VN_ASSERT(nMax > 0 && cbElement > 0);
        auto* block = static_cast<TMemPlex*>(::operator new(sizeof(TMemPlex) + size_t(nMax) * cbElement));
        block->pNext = head;
        return head = block;
    }
    void* data() { return this + 1; }
    void freeDataChain()
    {
        for (TMemPlex* block = this; block;) {
            TMemPlex* next = block->pNext;
            ::operator delete(block);
            block = next;
        }
    }
};
