// Device requests whose argument is a record of words, each as wide as an address.
#pragma once
#include <cerrno>
#include <cstdint>
#include <cstring>
#include <string>
#include "FindRow.h"

using Words = const uintptr_t*;

template <class Device> struct WordRequest {
    uint32_t id;
    const char* words;          // a letter for each: 'n' a number, '.' anything, others the address of something;
                                // "=": there is no record, the argument itself is a number
    int (*answer)(Device& device, Words words);      // the result, or a negative errno value
};

inline bool IsAddress(char letter) { return !strchr("=n.", letter); }

template <class Device, size_t Size>
const WordRequest<Device>* FindRequest(const WordRequest<Device> (&table)[Size], unsigned long number)
{
    return FindRow(table, number);
}

// The words of the argument; null when the record or one of its addresses is missing.
template <class Device>
Words WordsOf(const WordRequest<Device>& request, const uintptr_t& argument)
{
    if (*request.words == '=')
        return &argument;
    const auto words = reinterpret_cast<Words>(argument);
    for (int i = 0; words && request.words[i]; ++i)
        if (IsAddress(request.words[i]) && words[i] == 0)
            return nullptr;
    return words;
}

inline int SystemResult(int result)
{
    if (result >= 0)
        return result;
    errno = -result;
    return -1;
}

template <class Device>
int Answer(const WordRequest<Device>& request, Device& device, uintptr_t argument)
{
    const Words words = WordsOf(request, argument);
    return SystemResult(words ? request.answer(device, words) : -EFAULT);
}

// A device that answers the requests of a table; any other request succeeds and does nothing.
template <class Device, const auto& Requests> class CWordDevice : public Device {
public:
    int Ioctl(unsigned long number, uintptr_t argument) override
    {
        const auto* request = FindRequest(Requests, number);
        return request ? Answer<Device>(*request, *this, argument) : 0;
    }
};

template <class T> T* At(uintptr_t word) { return reinterpret_cast<T*>(word); }
template <class Record> const Record& RecordAt(Words words) { return *reinterpret_cast<const Record*>(words); }
inline int Int(uintptr_t word) { return static_cast<int>(word); }
