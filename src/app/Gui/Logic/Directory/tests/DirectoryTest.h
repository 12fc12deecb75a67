// For tests of directories: the GUI thread, and the notices that screens get.
#pragma once
#include <gmock/gmock.h>
#include <functional>
#include <string>
#include <vector>

class DirectoryTest : public testing::Test {
protected:
    using List = std::vector<std::string>;

    static void SetUpTestSuite();
    static void TearDownTestSuite();
    DirectoryTest();                            // "/config/data" is empty

    // Runs the GUI thread until the condition holds; false when it takes too long.
    static bool Wait(const std::function<bool()>& condition);
    static List Notices();                      // since the last call: "load contacts(0,1)"
    static void SetNetwork(bool ready);
};
