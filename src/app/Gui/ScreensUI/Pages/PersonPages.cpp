/*
 * Handles people who come from directories other than the phonebook, and holds the texts and
 * dialling helpers shared by those pages. A directory page makes a Person, wraps it in a row with
 * PersonRow, and the row's record then carries it to CallPerson, or through ShowPerson to the
 * contact page as its subject. From there one of the numbers can be called, or the whole person
 * saved or blocked.
 */
#include "PersonPages.h"
#include "CallLog.h"
#include "DirectoryRecords.h"
#include "ForeignContact.h"
#include "Language.h"
#include "PageHelp.h"
#include "PageTable.h"
#include "PhoneNumber.h"
#include "UIKernel.h"
#include "contacts.h"
#include "phonekit.h"

using namespace NS_DIRECTORY;

std::string EditError(bool refused)
{
    const QString text = toQString(refused ? CommonUnits_GetErrorInfo() : "");
    const std::string reason = GetLanguageHelper()->TranslateText(text).toStdString();
    // A refusal must not give an empty text, because callers take that for success.
    return refused && reason.empty() ? "This could not be done." : reason;
}

void DialNumber(const std::string& number, const std::string& name, int line)
{
    Dial({DialledNumber(number), name, line});
}

Person PersonOf(const std::string& name, const std::vector<std::string>& numbers)
{
    return {name, numbers, LocalContactOf(name, numbers), {}};
}

ListRow PersonRow(const Person& person)
{
    const std::string number = person.numbers.empty() ? "" : person.numbers.front();
    // The last field joins name and number, so that "Ann 201" and "Ann 305" differ although the
    // names are equal.
    return {person.name, number, DIRECTORY_ICON_CONTACT, person, false, person.name + " " + number};
}

void CallPerson(CPage&, const ListRow& row)
{
    // Someone without a number is passed over silently.
    if (const auto person = row.As<Person>(); !person.numbers.empty())
        DialNumber(person.numbers.front(), person.name);
}
void ShowPerson(CPage&, const ListRow& row) { OpenPage("person", 0, row.As<Person>()); }

static ListRows PersonNumbers(CPage& page)
{
    const auto person = page.Subject<Person>();
    page.SetName(person.name);
    ListRows rows;
    for (const std::string& number : person.numbers)
        rows.push_back({number, "", CALLLOG_ICON_DIALLED, number});
    // Number rows carry the number as a string. Detail rows carry an empty one, so the Call key
    // finds the same type in both.
    for (const auto& [label, text] : person.details)
        rows.push_back({label, text, "", std::string()});
    return rows;
}

std::string ListNote(int state)
{
    switch (state) {
        case DIRECTORY_LIST_READY:
            return "No contacts";
        case DIRECTORY_LIST_DOWNLOADING:
            return "Loading…";
        case DIRECTORY_LIST_NO_NETWORK:
            return "No network";
        case DIRECTORY_LIST_UNTRUSTED:
            return "Server certificate is not trusted";
        case DIRECTORY_LIST_NO_LOGIN:
            return "The server refuses the login";
        case DIRECTORY_LIST_TOO_LONG:
            return "This phonebook has more contacts than the phone can hold";
        default:
            return "Not available";
    }
}

// The notes have no full stop of their own, hence "No network. This list may be out of date."
void WarnIfOutdated(CPage& page, int state) { Tell(page, ListNote(state) + ". This list may be out of date."); }

const std::vector<PageEntry> kPersonPages = {
    {"person",
     "Contact",
     "",
     PersonNumbers,
     {{"Call", [](CPage& page, const ListRow& row) { DialNumber(row.As<std::string>(), page.Subject<Person>().name); },
       nullptr, SOFTKEY_GOOD},
      {"Save", [](CPage& page) { OpenPage("contact_edit", 0, page.Subject<Person>().contact); }},
      {"Block",
       [](CPage& page) {
           const auto person = page.Subject<Person>();
           Tell(page, EditError(CContactGeneralModel::GetInstance()->AddBlackContact(person.contact) < 0));
       },
       "Refuse calls from these numbers?"}}},
};
