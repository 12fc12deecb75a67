#include <gtest/gtest.h>
#include <string>
#include <vector>
#include "VNHashMap.h"
#include "VNList.h"
#include "VNVector.h"

TEST(VNList, Keeps_insertion_order)
{
    VNList<std::string> list;
    EXPECT_EQ(list.begin(), list.end());
    EXPECT_EQ(list.erase(list.end()), list.end());
    list.pop_back();
    for (const char* word : {"1", "2", "3", "4"})
        list.push_back(word);
    EXPECT_EQ(list.erase(list.begin())->value, "2");
    list.pop_back();
    const VNList<std::string> copy(list);
    list.clear();
    std::string seen;
    for (const std::string& word : copy)
        seen += word;
    EXPECT_EQ(seen, "23");
    EXPECT_EQ(copy.back(), "3");
    EXPECT_EQ(list.size(), 0);
}

TEST(VNVector, Grows_by_half_and_never_moves_an_element)
{
    VNVector<std::string> vector;
    std::vector<int> capacities;
    vector.push_back("first");
    const std::string* first = &vector[0];
    capacities.push_back(vector.capacity());
    for (int i = 1; i < 10; ++i) {
        vector.push_back(vector[0]);
        if (vector.capacity() != capacities.back())
            capacities.push_back(vector.capacity());
    }
    EXPECT_EQ(capacities, (std::vector<int>{2, 3, 4, 6, 9, 13}));
    EXPECT_EQ(&vector[0], first);
    vector.clear();
    vector.push_back("again");
    EXPECT_EQ(vector.capacity(), 1);
    vector.push_back("2");
    EXPECT_EQ(vector.capacity(), 2);
}

TEST(VNHashMap, Finds_keys_that_share_a_bucket)
{
    VNHashMap<intptr_t, std::string> map(false, 2, 4);
    EXPECT_TRUE(map.find(16) == map.end() && map.begin() == map.end());
    for (intptr_t key : {16, 80, 144, 32, 16})          // the first three share a bucket
        map[key] += "x";
    EXPECT_EQ(map.size(), 4);
    std::vector<intptr_t> order;
    for (auto it = map.begin(); it != map.end(); ++it)
        order.push_back(it->key);
    EXPECT_EQ(order, (std::vector<intptr_t>{144, 80, 16, 32}));
    EXPECT_EQ(map.erase(map.find(16))->key, 32);
    EXPECT_TRUE(map.erase(map.end()) == map.end());
    EXPECT_EQ(map.find(80)->value, "x");
}

TEST(VNHashMap, Can_be_filled_again_after_erasing_all_entries)
{
    VNHashMap<int, std::string> map(false, 3, 7);
    for (int round = 0; round < 3; ++round) {
        for (int key = 0; key < 100; ++key)
            map[key] = std::to_string(key);
        for (auto it = map.begin(); it != map.end();)
            it = map.erase(it);
        EXPECT_TRUE(map.size() == 0 && map.find(5) == map.end());
    }
}
