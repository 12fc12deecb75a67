// Growable arrays of objects.
#pragma once
#include <cstdlib>
#include <new>
#include <utility>
#include "etlBase.h"
#include "etlText.h"

namespace ETL_ArrayHelper {

// Holds a raw buffer and its capacity, but not how many elements live in it. The owner must
// destroy the elements and call Free first; the destructor only checks that this was done.
template <class T>
class chAlloc_Object {
public:
    chAlloc_Object() = default;
    // A copy would share the buffer and free it twice. This also makes the arrays below impossible
    // to copy.
    chAlloc_Object(const chAlloc_Object&) = delete;
    chAlloc_Object& operator=(const chAlloc_Object&) = delete;
    ~chAlloc_Object() { ETL_EXPECT(m_aT == NULL && m_nAllocCount == 0); }

    void Free() { ETL_AllocHelper::base_free_buffer(m_aT, m_nAllocCount); }

    T* m_aT = nullptr;
    // Counts elements and not bytes, including room that holds no element yet.
    int m_nAllocCount = 0;
};

// construct: the elements have constructors and destructors, else they are plain bytes. grow: the smallest growth.
template <class T, bool construct, int grow>
class chMeth_ObjArray {
public:
    chMeth_ObjArray() = default;
    ~chMeth_ObjArray() { RemoveAll(); }

    int GetSize() const { return m_nElementCount; }

    // An index outside the array is reported and gives an empty element outside the array.
    T& operator[](int iIndex)
    {
        const bool valid = iIndex >= 0 && iIndex < m_nElementCount;
        ETL_EXPECT_AS(valid, "this->m_aT != NULL && iIndex >= 0 && iIndex < m_nElementCount");
        if (valid)
            return m_alloc.m_aT[iIndex];
        // One such object exists per thread and element type. It is reset on each bad access, so a
        // value written to it is not seen by the next one. T therefore needs a default constructor
        // and assignment.
        static thread_local T outside;
        outside = T();
        return outside;
    }
    const T& operator[](int iIndex) const { return const_cast<chMeth_ObjArray&>(*this)[iIndex]; }

    // When memory runs out, the array stays as it was and the value is not added.
    void Add(const T& value)
    {
        T copy(value);              // the value may be an element that is about to move
        if (m_nElementCount == m_alloc.m_nAllocCount && !Grow())
            return;
        // The memory is raw, so the element is constructed in place; assignment would need an
        // existing object.
        new (m_alloc.m_aT + m_nElementCount) T(std::move(copy));
        ++m_nElementCount;
    }

    void RemoveAll()
    {
        // Only the first m_nElementCount places hold objects; the rest of the buffer must not be
        // destroyed.
        if constexpr (construct)
            for (int i = 0; i < m_nElementCount; ++i)
                m_alloc.m_aT[i].~T();
        m_nElementCount = 0;
        m_alloc.Free();
    }

private:
    bool Grow()
    {
        // Grows by the fixed step at first and by half once the capacity exceeds two steps. With
        // grow 10 the capacities are 10, 20, 30, 45.
        const int count = m_alloc.m_nAllocCount + (m_alloc.m_nAllocCount > 2 * grow ? m_alloc.m_nAllocCount / 2 : grow);
        auto* larger = static_cast<T*>(std::malloc(count * sizeof(T)));
        // The old buffer is still untouched here, so a failure loses no elements.
        ETL_EXPECT(larger != NULL);
        if (!larger)
            return false;
        for (int i = 0; i < m_nElementCount; ++i) {
            // Elements are moved one by one, because objects with constructors cannot simply be
            // copied as bytes. Each old one is destroyed before its buffer is freed.
            new (larger + i) T(std::move(m_alloc.m_aT[i]));
            m_alloc.m_aT[i].~T();
        }
        std::free(m_alloc.m_aT);
        m_alloc.m_aT = larger;
        m_alloc.m_nAllocCount = count;
        return true;
    }

    chAlloc_Object<T> m_alloc;
    // Elements in use, never more than the capacity in m_alloc.
    int m_nElementCount = 0;
};

template <class T, bool construct, int grow>
class chObjArray : public chMeth_ObjArray<T, construct, grow> {};

template <class T, bool construct, int grow>
class chTempObjArray : public chObjArray<T, construct, grow> {};

}
