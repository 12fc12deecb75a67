// Chained hash map whose entries come from blocks. Removing the last entry gives all memory back.
#pragma once
#include <cstdint>
#include <cstring>
#include <string>
#include "MemoryBlock.h"

// Drops the low four bits, since they are the same in all heap pointers.
template <class T>
struct INT_HASH {
    unsigned operator()(const T& key) const { return static_cast<uint32_t>((uintptr_t)key) >> 4; }
};

struct STRING_HASH {
    unsigned operator()(const std::string& key) const
    {
        unsigned hash = 0;
        for (char character : key)
            hash = hash * 131 + character;
        return hash & 0x7fffffff;
    }
};

template <class T>
void container_construct(T* p, int n)
{
    VN_ASSERT(p != nullptr);
    memset(static_cast<void*>(p), 0, n * sizeof(T));
    for (int i = 0; i < n; ++i)
        new (p + i) T();
}
template <class T>
void container_destruct(T* p, int n)
{
    VN_ASSERT(p != nullptr);
    for (int i = 0; i < n; ++i)
        p[i].~T();
}
template <class T>
bool container_compare(const T* a, const T* b)
{
    VN_ASSERT(a != nullptr && b != nullptr);
    return *a == *b;
}

template <class KEY, class VALUE, class FUN = INT_HASH<KEY>>
class VNHashMap {
public:
    struct TAssoc {
        TAssoc* pNext;
        unsigned nBucket;
        KEY key;
        VALUE value;
    };

    class _VNHashIterator {
    public:
        _VNHashIterator(TAssoc* assoc, const VNHashMap* map) : m_assoc(assoc), m_map(map) {}
        _VNHashIterator& operator++()
        {
            m_assoc = m_assoc->pNext ? m_assoc->pNext : m_map->headFrom(m_assoc->nBucket + 1);
            return *this;
        }
        TAssoc* operator->() const { return m_assoc; }
        TAssoc& operator*() const { return *m_assoc; }
        bool operator!=(const _VNHashIterator& other) const { return m_assoc != other.m_assoc; }
        bool operator==(const _VNHashIterator& other) const { return m_assoc == other.m_assoc; }

    private:
        friend class VNHashMap;
        TAssoc* m_assoc;
        const VNHashMap* m_map;
    };
    using iterator = _VNHashIterator;

    VNHashMap(bool, int blockSize = 10, int hashSize = 17) : m_nHashTableSize(hashSize), nBlockSize(blockSize)
    {
        VN_ASSERT(nBlockSize > 0);
    }
    VNHashMap(const VNHashMap&) = delete;
    VNHashMap& operator=(const VNHashMap&) = delete;
    ~VNHashMap() { clear(); }

    void init(unsigned nHashSize, bool allocNow)
    {
        VN_ASSERT(m_nCount == 0);
        VN_ASSERT(nHashSize > 0);
        delete[] m_pHashTable;
        m_pHashTable = allocNow ? new TAssoc*[nHashSize]() : nullptr;
        m_nHashTableSize = nHashSize;
    }

    VALUE& operator[](const KEY& key)
    {
        unsigned bucket;
        if (TAssoc* found = getAssocAt(key, &bucket))
            return found->value;
        if (!m_pHashTable)
            init(m_nHashTableSize, true);
        TAssoc* assoc = newAssoc();
        assoc->nBucket = bucket;
        assoc->key = key;
        assoc->pNext = m_pHashTable[bucket];
        m_pHashTable[bucket] = assoc;
        return assoc->value;
    }

    iterator find(const KEY& key) const
    {
        unsigned bucket;
        return iterator(getAssocAt(key, &bucket), this);
    }

    iterator erase(iterator it)
    {
        if (!it.m_assoc || !m_pHashTable)
            return end();
        unsigned bucket;
        TAssoc* assoc = getAssocAt(it->key, &bucket);
        if (!assoc)
            return end();
        iterator next = ++iterator(assoc, this);
        TAssoc** link = &m_pHashTable[bucket];
        while (*link != assoc)
            link = &(*link)->pNext;
        *link = assoc->pNext;
        freeAssoc(assoc);
        return next;
    }

    iterator begin() const { return iterator(m_nCount ? headFrom(0) : nullptr, this); }
    iterator end() const { return iterator(nullptr, this); }
    int size() const { return m_nCount; }

    void clear()
    {
        for (iterator it = begin(); it != end(); ++it) {
            container_destruct(&it->key, 1);
            container_destruct(&it->value, 1);
        }
        delete[] m_pHashTable;
        m_pHashTable = nullptr;
        if (m_blocks)
            m_blocks->freeDataChain();
        m_blocks = nullptr;
        m_pFreeList = nullptr;
        m_nCount = 0;
    }

    void assertValid() const
    {
        VN_ASSERT(m_nHashTableSize > 0);
        VN_ASSERT(m_nCount == 0 || m_pHashTable);
    }

private:
    TAssoc* headFrom(unsigned bucket) const
    {
        for (; m_pHashTable && bucket < m_nHashTableSize; ++bucket)
            if (m_pHashTable[bucket])
                return m_pHashTable[bucket];
        return nullptr;
    }

    TAssoc* getAssocAt(const KEY& key, unsigned* bucket) const
    {
        *bucket = FUN()(key) % m_nHashTableSize;
        TAssoc* assoc = m_pHashTable ? m_pHashTable[*bucket] : nullptr;
        while (assoc && !container_compare(&assoc->key, &key))
            assoc = assoc->pNext;
        return assoc;
    }

    TAssoc* newAssoc()
    {
        if (!m_pFreeList) {
            auto* assocs = static_cast<TAssoc*>(TMemPlex::create(m_blocks, nBlockSize, sizeof(TAssoc))->data());
            for (int i = nBlockSize - 1; i >= 0; --i) {
                assocs[i].pNext = m_pFreeList;
                m_pFreeList = &assocs[i];
            }
        }
        VN_ASSERT(m_pFreeList != nullptr);
        TAssoc* assoc = m_pFreeList;
        m_pFreeList = assoc->pNext;
        ++m_nCount;
        container_construct(&assoc->key, 1);
        container_construct(&assoc->value, 1);
        return assoc;
    }

    void freeAssoc(TAssoc* assoc)
    {
        container_destruct(&assoc->key, 1);
        container_destruct(&assoc->value, 1);
        assoc->pNext = m_pFreeList;
        m_pFreeList = assoc;
        --m_nCount;
        VN_ASSERT(m_nCount >= 0);
        if (m_nCount == 0)
            clear();
    }

    TAssoc** m_pHashTable = nullptr;
    unsigned m_nHashTableSize;
    int m_nCount = 0;
    TAssoc* m_pFreeList = nullptr;
    TMemPlex* m_blocks = nullptr;
    int nBlockSize;
};
