// After the import of any file the phonebook is within its limits, and each contact has a unique name and a group.
#include <cstdint>
#include <cstdlib>
#include "Local/XPort.h"

using namespace NS_DIRECTORY;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    pugi::xml_document file;
    file.load_buffer(data, size);
    for (int generation = 0; generation < 3; ++generation) {
        CPhonebookDraft phonebook;
        phonebook.SetMaxContactCount(3);
        phonebook.SetMaxGroupCount(4);
        GetXPort(generation)->Import(phonebook, file);
        if (phonebook.GetCurrentContactCount() > 3 || phonebook.GetCurrentGroupCount() > 4)
            abort();
        for (const StoredContact& contact : phonebook.GetContacts())
            if (phonebook.MyFindContact(contact.name) != &contact || !phonebook.MyFindGroupById(contact.groupId))
                abort();
    }
    return 0;
}
