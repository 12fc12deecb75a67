// Growable array whose elements never move: it holds a pointer to each.
#pragma once
#include <algorithm>

template <class T>
class VNVector {
public:
    struct CVectorAssoc {
        T value;
    };

    VNVector() { Allocate(0); }
    VNVector(const VNVector& other) : VNVector() { Append(other); }
    VNVector& operator=(const VNVector& other)
    {
        if (this != &other) {
            clear();
            Append(other);
        }
        return *this;
    }
    ~VNVector() { clear(); }

    T& operator[](int i) const { return m_pItems[i]->value; }
    int size() const { return m_nSize; }
    int capacity() const { return m_nCapacity; }

    void push_back(const T& value)
    {
        auto* holder = new CVectorAssoc{value};     // before the growth, which may throw too
        ReAllocate();
        m_pItems[m_nSize++] = holder;
    }

    void clear()
    {
        std::for_each(m_pItems, m_pItems + m_nSize, [](CVectorAssoc* holder) { delete holder; });
        delete[] m_pItems;
        m_pItems = nullptr;
        m_nSize = m_nCapacity = 0;
    }

    void Allocate(unsigned n) { m_pItems = new CVectorAssoc*[n](); }

    // Fills the first slots: deep with copies of the values, else with the source's own holders.
    void Assign(CVectorAssoc** source, unsigned count, bool deep)
    {
        if (!m_pItems || !source || count > static_cast<unsigned>(m_nSize))
            return;
        for (unsigned i = 0; i < count; ++i)
            m_pItems[i] = deep ? new CVectorAssoc{source[i]->value} : source[i];
    }

    // Keeps two slots free, but for the first element after clear().
    void ReAllocate()
    {
        if (!m_pItems) {
            m_nCapacity = std::max(m_nCapacity, 1);
            Allocate(m_nCapacity);
            return;
        }
        if (m_nSize < m_nCapacity - 1)
            return;
        const int old = std::max(m_nCapacity, 1);
        CVectorAssoc** moved = m_pItems;
        Allocate(old == 1 ? 2 : old + old / 2);
        m_nCapacity = old == 1 ? 2 : old + old / 2;
        Assign(moved, m_nSize, false);
        delete[] moved;
    }

private:
    void Append(const VNVector& other)
    {
        for (int i = 0; i < other.size(); ++i)
            push_back(other[i]);
    }

    CVectorAssoc** m_pItems = nullptr;
    int m_nSize = 0;
    int m_nCapacity = 0;
};
