// Finds the row of a table by the rows' member `id`: a number, an enumerator or a text.
#pragma once
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

// Null without such a row.
template <class Row, size_t Count, class Id>
constexpr const Row* FindRow(const Row (&rows)[Count], const Id& id)
{
    for (const Row& row : rows) {
        if constexpr (std::is_same_v<decltype(Row::id), const char*>) {
            if (row.id == std::string_view(id))
                return &row;
        } else if (static_cast<int64_t>(row.id) == static_cast<int64_t>(id)) {
            return &row;
        }
    }
    return nullptr;
}
