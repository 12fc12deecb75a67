// Streams in the order in which they got the devices, the latest on top. Some no longer have them.
#pragma once
#include <vector>

class CStreamStack {
public:
    void Remove(int id);
    bool Push(int id);                          // false when it is full
    template <class Predicate>
    int FindFromTop(Predicate fits) const       // -1 when none fits
    {
        for (auto id = m_ids.rbegin(); id != m_ids.rend(); ++id)
            if (fits(*id))
                return *id;
        return -1;
    }

    // ---- Not called in this phone

    bool Contains(int id) const;
    int Peek() const;                           // the top, or -1
    int Pop();                                  // the top, or -1
    int ReplaceTop(int id);                     // the old top, or -1

private:
    std::vector<int> m_ids;
};
