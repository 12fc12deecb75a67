// Finds a record by its telephone number, in any notation. If several have it, the first one that was added.
#pragma once
#include <string>
#include <unordered_map>
#include "PhoneNumber.h"

template <class Record>
class CNumberIndex {
public:
    void Add(const std::string& number, const Record& record)
    {
        if (!number.empty())
            m_records.try_emplace(DialledNumber(number), record);
    }
    const Record* Find(const std::string& number) const         // null when there is none
    {
        const auto found = m_records.find(DialledNumber(number));
        return found == m_records.end() ? nullptr : &found->second;
    }

private:
    std::unordered_map<std::string, Record> m_records;
};
