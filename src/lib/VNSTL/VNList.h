// Doubly linked list with a sentinel node at each end. Values are copied in; what a pointer points at stays its owner's.
#pragma once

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

    _inner_node* begin() const { return head->next; }
    _inner_node* end() const { return tail; }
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
    _inner_node* erase(_inner_node* node)
    {
        if (node == tail || count == 0)
            return tail;
        _inner_node* next = node->next;
        node->prev->removeNext();
        delete node;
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
        for (_inner_node* node = other.begin(); node != other.end(); node = node->next)
            push_back(node->value);
    }

    _inner_node* head = nullptr;
    _inner_node* tail = nullptr;
    int count = 0;
};
