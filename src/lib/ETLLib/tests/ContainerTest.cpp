#include <gtest/gtest.h>
#include <string>
#include "etlArray.h"
#include "etlList.h"
#include "etlString.h"

using Text = ETL_StringHelper::chReferenceStringT<char>;

template <class List>
static std::string Joined(const List& list)
{
    std::string all;
    for (const auto& value : list)
        all += std::string(value) + " ";
    return all;
}

TEST(List, Inserts_erases_and_copies_in_order)
{
    ETL_ListHelper::chObjList_dynamic<Text, 16> list;
    list.erase(list.end());                 // reported, nothing happens
    EXPECT_TRUE(list.empty() && list.begin() == list.end());
    list.push_back("b");
    list.push_back("c");
    list.insert(list.begin(), "a");
    ETL_ListHelper::chObjList_dynamic<Text, 16> copy;
    copy.push_back("old");
    copy = list;
    list.erase(++list.begin());
    EXPECT_EQ(Joined(list), "a c ");
    EXPECT_EQ(Joined(copy), "a b c ");
    EXPECT_EQ(copy.size(), 3);
}

TEST(List, A_map_keeps_each_key_once_in_order)
{
    ETL_ListHelper::chMapList_dynamic<int, Text, 16> map;
    for (int key : {5, 1, 3, 5, 3})
        map[key] += "x";
    std::string seen;
    for (auto& pair : map)
        seen += std::to_string(pair.m_key) + std::string(pair.m_value) + " ";
    EXPECT_EQ(seen, "1x 3xx 5xx ");
}

TEST(List, Nodes_in_shared_memory_are_linked_by_offset)
{
    using Node = ETL_ChainHelper::list_node_offset<int>;
    ETL_AllocHelper::chAlloc_Pool_share<Node> pool;
    Node* a = pool.BorrowNode();
    Node* b = pool.BorrowNode(8);
    ETL_ChainHelper::link_list_node(a, b);
    ETL_ChainHelper::link_list_node(b, static_cast<Node*>(nullptr));
    EXPECT_EQ(a->get_pNext(), b);
    EXPECT_EQ(b->get_pPrev(), a);
    EXPECT_EQ(b->get_pNext(), nullptr);
    pool.ReturnNode(a);
    pool.ReturnNode(b);
}

TEST(Array, Keeps_its_elements_while_growing_and_can_be_emptied)
{
    ETL_ArrayHelper::chObjArray<Text, true, 4> words;
    for (int i = 0; i < 50; ++i)
        words.Add(i ? words[0] : Text("word"));
    EXPECT_EQ(words.GetSize(), 50);
    EXPECT_STREQ(words[49], "word");
    EXPECT_TRUE(words[50].IsEmpty() && words[-1].IsEmpty());
    words.RemoveAll();
    words.RemoveAll();
    EXPECT_EQ(words.GetSize(), 0);
}
