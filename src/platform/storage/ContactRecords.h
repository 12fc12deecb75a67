// Contacts and groups as the phone's directory and the web pages hand them on.
#pragma once
#include <string>
#include "VNList.h"

struct ContactGeneralItemData {
    std::string name, groupName, officeNumber, mobileNumber, otherNumber, ring, photo;
    int line = 0;
    int selectedPhoto = 0;
    void Reset() { *this = ContactGeneralItemData(); }
};

struct ContactGroupData {
    std::string name, ring;
    void Reset() { *this = ContactGroupData(); }
};

struct ContactGroupSimpleData {
    std::string name;
    int id = -1;
    void Reset() { *this = ContactGroupSimpleData(); }
};

// A window of a list: `count` entries from `start` on are asked for, `total` is the size of the whole list.
struct ContactGeneralItemListData {
    VNList<ContactGeneralItemData> items;
    int start = 0, count = 0, total = 0;
    void Reset()
    {
        items.clear();
        start = count = total = 0;
    }
};

struct ContactGroupSimpleListData {
    VNList<ContactGroupSimpleData> items;
    int start = 0, count = 0, total = 0;
    void Reset()
    {
        items.clear();
        start = count = total = 0;
    }
};
