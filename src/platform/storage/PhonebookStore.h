// The phonebook in its two files, and the one way to change them: for the phone and for its web pages. Each object
// is used by one thread only.
//
// Each change starts from the current files, and has written them when it returns. They are locked meanwhile, so no
// change is lost.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>
#include "NumberIndex.h"
#include "Phonebook.h"
#include "PhonebookFile.h"

// With ST_CONTACT_FILE, WRITE_BACK plus LostFile flags asks the phone to write lost files again from its memory.
constexpr int WRITE_BACK = 10;
enum LostFile : int { LOST_GROUPS = 1, LOST_CONTACTS = 2 };

namespace NS_DIRECTORY {

class CPhonebookStore : public CPhonebook {
public:
    virtual ~CPhonebookStore() = default;

    // Changes a copy, which then replaces the phonebook. A result below 0 is a DirectoryError: nothing has changed.
    int Edit(const std::function<int(CPhonebookDraft&)>& change);

    // The first contact that has the number, in any notation, as one of its three; null when there is none.
    const ItemData* MyFindContactByNumber(const std::string& number, const std::string& = "") const;
    bool IsBlackContactNumber(const char* number) const;                // null and "" are not

    virtual bool SaveGroupToXml();              // if groups have changed; false when the file cannot be written
    virtual bool SaveContactToXml();

protected:
    int Refresh();                              // reads changed files again. Returns LostFile flags: incomplete ones
    bool LoadGroups();                          // false: the file is missing, or was damaged until now
    bool LoadContacts();
    void TakeGroups(std::vector<GroupData> groups);                     // of the file
    void TakeContacts(std::vector<ItemData> contacts);

    // For the phone, which keeps more of a record than the file has, or keeps it in another form.
    virtual void FromFile(GroupData&) const {}
    virtual void FromFile(ItemData&) const {}
    virtual void ToFile(GroupData&) const {}
    virtual void ToFile(ItemData&) const {}
    virtual void OnChanged() {}                 // by others or by Edit

    CPhonebookFile m_contactFile{kContactList};
    CPhonebookFile m_groupFile{kGroupList};
    bool m_isComplete = false;                  // has all that was in the files, even if one of them is lost

private:
    struct Numbers {
        CNumberIndex<size_t> all, black;        // places in the list of contacts
    };
    const Numbers& GetNumbers() const;
    template <class Records> bool Save(CPhonebookFile& file, Records records, bool& dirty);
    void ReplaceContent(const CPhonebook& phonebook);

    mutable std::optional<Numbers> m_numbers;   // none after a change
};

}
