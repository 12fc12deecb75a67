// Links between nodes, and where nodes get their storage.
#pragma once
#include <new>
#include <utility>
#include "etlBase.h"
#include "etlText.h"

namespace ETL_ChainHelper {

struct list_chain_pointer : pointer_chain_pNext, pointer_chain_pPrev {};
struct list_chain_offset : offset_chain_pNext, offset_chain_pPrev {};      // for nodes in memory that processes share

template <class T, class Chain>
struct list_node : Chain {
    T m_data{};
};
template <class T> using list_node_pointer = list_node<T, list_chain_pointer>;
template <class T> using list_node_offset = list_node<T, list_chain_offset>;

template <class K, class V>
struct pair_type {
    K m_key{};
    V m_value{};
};

template <class Chain>
void link_list_node(Chain* first, Chain* second)
{
    if (first)
        first->set_pNext(second);
    if (second)
        second->set_pPrev(first);
}

template <class Chain>
void unlink_list_node(Chain* pNode)
{
    ETL_EXPECT(pNode != NULL);
    if (!pNode)
        return;
    link_list_node(static_cast<Chain*>(pNode->get_pPrev()), static_cast<Chain*>(pNode->get_pNext()));
    pNode->set_pNext(nullptr);
    pNode->set_pPrev(nullptr);
}

}

namespace ETL_AllocHelper {

template <class T>
void DestructObject(T* pObjects)
{
    ETL_EXPECT(pObjects != NULL);
    if (pObjects)
        pObjects->~T();
}

template <class Node, int count>
class chAlloc_Node_dynamic {
public:
    using node_type = Node;

    Node* BorrowNode()
    {
        void* storage = m_alloc.borrow_node(sizeof(Node), count);
        return storage ? new (storage) Node : nullptr;
    }
    void ReturnNode(Node* pNode)
    {
        DestructObject(pNode);
        if (pNode)
            m_alloc.return_node(pNode);
    }

private:
    baseDynamicNodeAlloc m_alloc;
};

template <class Node>
class chAlloc_Pool_share {
public:
    using node_type = Node;

    void set_pPool(void* pool) { m_alloc.set_pPool(pool); }
    Node* BorrowNode(int nExtraSize = 0)
    {
        ETL_EXPECT(nExtraSize >= 0);
        void* storage = nExtraSize >= 0 ? m_alloc.alloc(static_cast<int>(sizeof(Node)) + nExtraSize) : nullptr;
        return storage ? new (storage) Node : nullptr;
    }
    void ReturnNode(Node* pNode)
    {
        ETL_EXPECT(pNode != NULL);
        if (!pNode)
            return;
        DestructObject(pNode);
        m_alloc.free(pNode);
    }

private:
    baseSharePoolAlloc m_alloc;
};

}
