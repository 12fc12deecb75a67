// Doubly linked list with a sentinel node at each end. Values are copied in; the list does not own objects behind
// pointers.
#pragma once
#include <cstddef>
#include <iterator>
#include <utility>

template <class T>
class VNList {
public:
    class _inner_node {
    public:
        _inner_node() = default;
        explicit _inner_node(const T& v) : value(v) {}

        void insertNext(_inner_node* node)
        {
            if (!node)
                return;
            node->prev = this;
            node->next = next;
            if (next)
                next->prev = node;
            next = node;
        }
        void removeNext()
        {
            _inner_node* node = next;
            if (!node)
                return;
            next = node->next;
            if (next)
                next->prev = this;
            node->next = node->prev = nullptr;
        }
        bool insertValue(const T& v)
        {
            if (!prev)
                return false;
            prev->insertNext(new _inner_node(v));
            return true;
        }

        _inner_node* next = nullptr;
        _inner_node* prev = nullptr;
        T value{};
    };

    // For "for (T& value : list)" and all algorithms. It can also be used as a node: it->value.
    class iterator {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = T*;
        using reference = T&;

        iterator(_inner_node* node = nullptr) : node(node) {}
        T& operator*() const { return node->value; }
        _inner_node* operator->() const { return node; }

        iterator& operator++()
        {
            node = node->next;
            return *this;
        }

        iterator operator++(int) { return std::exchange(node, node->next); }

        iterator& operator--()
        {
            node = node->prev;
            return *this;
        }

        iterator operator--(int) { return std::exchange(node, node->prev); }
        bool operator==(const iterator& other) const { return node == other.node; }
        bool operator!=(const iterator& other) const { return node != other.node; }

    private:
        friend class VNList;
        _inner_node* node;
    };

    VNList() { init(); }
    VNList(const VNList& other) : VNList() { Append(other); }
    VNList& operator=(const VNList& other)
    {
        if (this != &other) {
            clear();
            Append(other);
        }
        return *this;
    }
    ~VNList()
    {
        clear();
        delete head;
        delete tail;
    }

    void init()
    {
        if (!head)
            head = new _inner_node;
        if (!tail)
            tail = new _inner_node;
        head->next = tail;
        tail->prev = head;
    }

    iterator begin() const { return head->next; }
    iterator end() const { return tail; }
    int size() const { return count; }
    T& back() const { return tail->prev->value; }

    bool push_back(const T& value)
    {
        const bool linked = tail->insertValue(value);
        count += linked;
        return linked;
    }
    void pop_back()
    {
        if (count > 0)
            erase(tail->prev);
    }
    iterator erase(iterator at)                 // returns the next one
    {
        if (at.node == tail || count == 0)
            return tail;
        _inner_node* next = at->next;
        at->prev->removeNext();
        delete at.node;
        --count;
        return next;
    }
    void clear()
    {
        while (count > 0)
            pop_back();
    }

private:
    void Append(const VNList& other)
    {
        for (const T& value : other)
            push_back(value);
    }

    _inner_node* head = nullptr;
    _inner_node* tail = nullptr;
    int count = 0;
};
