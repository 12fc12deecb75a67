#pragma once
#include <vector>

// Streams in the order in which they got the devices, the latest on top. Not all of them still have them.
class CStreamStack {
public:
    bool Contains(int id) const;
    void Remove(int id);
    bool Push(int id);             // false when it is full
    int Pop();                     // the top, or -1
    int Peek() const;              // the top, or -1
    int ReplaceTop(int id);        // the old top, or -1
    template <class Predicate>
    int FindFromTop(Predicate fits) const    // -1 when none fits
    {
        for (auto id = m_ids.rbegin(); id != m_ids.rend(); ++id)
            if (fits(*id))
                return *id;
        return -1;
    }

private:
    std::vector<int> m_ids;
};
