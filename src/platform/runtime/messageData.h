// The data of a message, read with its size.
#pragma once
#include <cstring>
#include <string>
#include "etlMessage.h"

// Null when the data is shorter than the record.
template <class Record>
Record* recordOf(msgObject& msg)
{
    return msg.GetExtraSize() >= static_cast<int>(sizeof(Record)) ? static_cast<Record*>(msg.GetExtraData()) : nullptr;
}

// The data as a text, up to the first NUL, which the sender may have left out.
inline std::string textOf(msgObject& msg)
{
    const auto* text = static_cast<const char*>(msg.GetExtraData());
    return text ? std::string(text, strnlen(text, msg.GetExtraSize())) : std::string();
}

// The text in a record's field. A text as long as the field has no NUL.
template <size_t Size>
std::string textOf(const char (&field)[Size]) { return std::string(field, strnlen(field, Size)); }
template <size_t Size>
void setText(char (&field)[Size], const std::string& text)      // cut to its size
{
    field[text.copy(field, Size - 1)] = 0;
}
