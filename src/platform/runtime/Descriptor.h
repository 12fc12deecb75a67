// Owns a file descriptor; -1: none.
#pragma once
#include <utility>
#include <unistd.h>

class CDescriptor {
public:
    explicit CDescriptor(int fd = -1) : m_fd(fd) {}
    CDescriptor(CDescriptor&& other) noexcept : m_fd(std::exchange(other.m_fd, -1)) {}
    CDescriptor& operator=(CDescriptor&& other) noexcept
    {
        std::swap(m_fd, other.m_fd);
        other.Close();
        return *this;
    }
    ~CDescriptor() { Close(); }

    explicit operator bool() const { return m_fd >= 0; }
    operator int() const { return m_fd; }
    void Close()
    {
        if (m_fd >= 0)
            close(std::exchange(m_fd, -1));
    }

private:
    int m_fd;
};
