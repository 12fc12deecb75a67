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

    T& operator[](int i) const { return m_items[i]->value; }
    int size() const { return m_size; }
    int capacity() const { return m_capacity; }

    void push_back(const T& value)
    {
        auto* holder = new CVectorAssoc{value};     // first: if it throws, nothing has changed
        ReAllocate();
        m_items[m_size++] = holder;
    }

    void clear()
    {
        std::for_each(m_items, m_items + m_size, [](CVectorAssoc* holder) { delete holder; });
        delete[] m_items;
        m_items = nullptr;
        m_size = m_capacity = 0;
    }

    void Allocate(unsigned n) { m_items = new CVectorAssoc*[n](); }

    // Fills the first slots: deep with copies of the values, else with the source's own holders.
    void Assign(CVectorAssoc** source, unsigned count, bool deep)
    {
        if (!m_items || !source || count > static_cast<unsigned>(m_size))
            return;
        for (unsigned i = 0; i < count; ++i)
            m_items[i] = deep ? new CVectorAssoc{source[i]->value} : source[i];
    }

    // Makes room for one more element. Already grows when a single slot is left.
    void ReAllocate()
    {
        if (!m_items) {
            m_capacity = std::max(m_capacity, 1);
            Allocate(m_capacity);
            return;
        }
        if (m_size < m_capacity - 1)
            return;
        const int old = std::max(m_capacity, 1);
        CVectorAssoc** moved = m_items;
        Allocate(old == 1 ? 2 : old + old / 2);
        m_capacity = old == 1 ? 2 : old + old / 2;
        Assign(moved, m_size, false);
        delete[] moved;
    }

private:
    void Append(const VNVector& other)
    {
        for (int i = 0; i < other.size(); ++i)
            push_back(other[i]);
    }

    CVectorAssoc** m_items = nullptr;
    int m_size = 0;
    int m_capacity = 0;
};
