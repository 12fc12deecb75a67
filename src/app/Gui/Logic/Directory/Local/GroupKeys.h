// Programmable keys that open a group of the phonebook. GUI thread.
#pragma once
#include <vector>
#include "PhonebookRecords.h"

namespace NS_DIRECTORY {

// Updates the key files, which refer to a group by its position in the list, after groups were added, removed or
// renamed. Keys of a removed group get none.
void MoveGroupKeys(const std::vector<StoredGroup>& before, const std::vector<StoredGroup>& now);

}
