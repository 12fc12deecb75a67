// The lists of the dial plan, and the attributes that hold the parts of a rule. The web pages and provisioning write
// them, the phone applies them.
#pragma once
#include "StoredList.h"

struct DialRuleList {
    const StoredList& list;
    const char* pattern;                        // the numbers that the rule applies to
    const char* lines;                          // "1,3"; "" for all
    const char* replace = nullptr;              // what is called instead
};
constexpr DialRuleList kReplaceRules{kReplaceRuleList, "Prefix", "LineID", "Replace"},
    kDialNowRules{kDialNowList, "DialNowRule", "LineID"}, kBlockRules{kBlockedList, "rule", "lines"};
