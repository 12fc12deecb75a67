// Tells configured servers of phone events by HTTP.
#pragma once
#include <string>

struct ActionUrlData {
    std::string activeUrl, activeUser, activeHost;
};

bool ActionUR_SendUrlAndData(int event, const ActionUrlData& data);
