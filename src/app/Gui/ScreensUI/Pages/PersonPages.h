// People from other directories than the phonebook. They can be called, and copied to the phonebook.
#pragma once
#include <string>
#include <utility>
#include <vector>
#include "ContactGeneralModel.h"
#include "PageHelp.h"

struct Person {
    std::string name;
    std::vector<std::string> numbers;
    ContactGeneralItemData contact;             // the person as an entry for the phonebook
    std::vector<std::pair<std::string, std::string>> details;           // other data from the directory
};

Person PersonOf(const std::string& name, const std::vector<std::string>& numbers);
ListRow PersonRow(const Person& person);
void CallPerson(CPage& page, const ListRow& row);
void ShowPerson(CPage& page, const ListRow& row);

constexpr const char* kDirectoryGone = "The phone has no such directory.";
std::string ListNote(int state);                // text for an empty list; state: DirectoryListState
void WarnIfOutdated(CPage& page, int state);    // tells the user why the list may be old

// Also for the phonebook
void DialNumber(const std::string& number, const std::string& name, int line = -1);     // may contain blanks and "-"
std::string EditError(bool refused);            // why the phonebook refused a change (by false or < 0); "": it did not
