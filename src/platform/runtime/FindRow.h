// A table whose rows say themselves what they are for, in their member `id`: a number or an enumerator.
#pragma once
#include <cstddef>
#include <cstdint>

// Null without such a row.
template <class Row, size_t Count, class Id>
constexpr const Row* FindRow(const Row (&rows)[Count], Id id)
{
    for (const Row& row : rows)
        if (static_cast<int64_t>(row.id) == static_cast<int64_t>(id))
            return &row;
    return nullptr;
}
