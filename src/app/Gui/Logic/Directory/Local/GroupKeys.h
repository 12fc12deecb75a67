// Programmable keys that open a group of the phonebook. GUI thread.
#pragma once
#include <vector>
#include "PhonebookRecords.h"

namespace NS_DIRECTORY {

// The files of the keys name a group by its place in the list. It moves when groups come, go or get other names, and
// the keys go with it: those of a group that is gone have none.
void MoveGroupKeys(const std::vector<StoredGroup>& before, const std::vector<StoredGroup>& now);

}
