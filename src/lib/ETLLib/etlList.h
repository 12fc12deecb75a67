// Doubly linked lists: nodes and root form a closed ring.
#pragma once
#include "etlChain.h"

namespace ETL_ListHelper {

template <class Node, class Chain>
class list_iterator {
public:
    explicit list_iterator(Chain* node = nullptr) : m_pThisNode(node) {}
    auto& operator*() const { return static_cast<Node*>(m_pThisNode)->m_data; }
    auto* operator->() const { return &**this; }
    list_iterator& operator++()
    {
        m_pThisNode = static_cast<Chain*>(m_pThisNode->get_pNext());
        return *this;
    }
    list_iterator& operator--()
    {
        m_pThisNode = static_cast<Chain*>(m_pThisNode->get_pPrev());
        return *this;
    }
    bool operator==(const list_iterator& other) const { return m_pThisNode == other.m_pThisNode; }
    bool operator!=(const list_iterator& other) const { return m_pThisNode != other.m_pThisNode; }

    Chain* m_pThisNode;
};

template <class Allocator, class Chain = ETL_ChainHelper::list_chain_pointer>
class chMeth_List {
    using Node = typename Allocator::node_type;

public:
    using value_type = decltype(Node::m_data);
    using iterator = list_iterator<Node, Chain>;

    chMeth_List() { ETL_ChainHelper::link_list_node(&m_vRootChain, &m_vRootChain); }
    chMeth_List(const chMeth_List& other) : chMeth_List() { *this = other; }
    ~chMeth_List() { clear(); }

    chMeth_List& operator=(const chMeth_List& other)
    {
        if (this == &other)
            return *this;
        clear();
        for (const value_type& value : other)
            push_back(value);
        return *this;
    }

    iterator begin() const { return ++end(); }
    iterator end() const { return iterator(const_cast<Chain*>(&m_vRootChain)); }
    bool empty() const { return m_nCount == 0; }
    int size() const { return m_nCount; }

    // Inserts a new value before `it`; null if out of memory.
    value_type* alloc_insert(iterator it)
    {
        ETL_EXPECT(it.m_pThisNode != NULL);
        Node* node = it.m_pThisNode ? m_alloc.BorrowNode() : nullptr;
        if (!node)
            return nullptr;
        Chain* next = it.m_pThisNode;
        ETL_ChainHelper::link_list_node(static_cast<Chain*>(next->get_pPrev()), static_cast<Chain*>(node));
        ETL_ChainHelper::link_list_node(static_cast<Chain*>(node), next);
        ++m_nCount;
        return &node->m_data;
    }

    // end() if out of memory.
    iterator insert(iterator it, const value_type& value)
    {
        value_type* place = alloc_insert(it);
        if (!place)
            return end();
        *place = value;
        return --it;
    }
    iterator push_back(const value_type& value) { return insert(end(), value); }

    void erase(iterator it)
    {
        const bool valid = !empty() && it.m_pThisNode && it.m_pThisNode != &m_vRootChain;
        ETL_EXPECT_AS(valid, "!empty() && it.m_pThisNode != &m_vRootChain");
        if (!valid)
            return;
        ETL_ChainHelper::unlink_list_node(it.m_pThisNode);
        --m_nCount;
        m_alloc.ReturnNode(static_cast<Node*>(it.m_pThisNode));
    }

    void clear()
    {
        while (!empty())
            erase(begin());
    }

private:
    Allocator m_alloc;
    int32_t m_nCount = 0;
    Chain m_vRootChain;
};

template <class Allocator>
class chMeth_PairList : public chMeth_List<Allocator> {};

// Pairs in ascending order of their keys, each key once.
template <class Allocator>
class chMeth_MapList : public chMeth_List<Allocator> {
    using Base = chMeth_List<Allocator>;

public:
    using key_type = decltype(Base::value_type::m_key);
    using mapped_type = decltype(Base::value_type::m_value);

    mapped_type& operator[](const key_type& key)
    {
        auto it = this->begin();
        for (; it != this->end(); ++it) {
            if ((*it).m_key == key)
                return (*it).m_value;
            if ((*it).m_key > key)
                break;
        }
        auto* pair = this->alloc_insert(it);
        if (!pair)
            throw std::bad_alloc();
        pair->m_key = key;
        return pair->m_value;
    }
};

template <class T, int count>
using dynamic_nodes = ETL_AllocHelper::chAlloc_Node_dynamic<ETL_ChainHelper::list_node_pointer<T>, count>;

template <class T, int count>
class chObjList_dynamic : public chMeth_List<dynamic_nodes<T, count>> {};
template <class K, class V, int count>
class chMapList_dynamic : public chMeth_MapList<dynamic_nodes<ETL_ChainHelper::pair_type<K, V>, count>> {};
template <class K, class V, int count>
class chPairList_dynamic : public chMeth_PairList<dynamic_nodes<ETL_ChainHelper::pair_type<K, V>, count>> {};

}
