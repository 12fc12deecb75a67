// People whom other directories than the phonebook know: they can be called, and copied into it.
#pragma once
#include <string>
#include <utility>
#include <vector>
#include "ContactGeneralModel.h"
#include "PageHelp.h"

struct Person {
    std::string name;
    std::vector<std::string> numbers;
    ContactGeneralItemData contact;             // as the phonebook takes him
    std::vector<std::pair<std::string, std::string>> details;           // what else the directory knows
};

Person PersonOf(const std::string& name, const std::vector<std::string>& numbers);
ListRow PersonRow(const Person& person);
void CallPerson(CPage& page, const ListRow& row);
void ShowPerson(CPage& page, const ListRow& row);

constexpr const char* kDirectoryGone = "The phone has no such directory.";
std::string ListNote(int state);                // DirectoryListState, in place of a list without people
void WarnIfOutdated(CPage& page, int state);    // why the list is an old one

// Also for the phonebook
void DialNumber(const std::string& number, const std::string& name, int line = -1);     // may have marks in it
std::string EditError(bool refused);            // a change of the phonebook answers below 0, or false, when it is
