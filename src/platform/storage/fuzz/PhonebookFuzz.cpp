// Whatever a phonebook file holds, its contacts survive being written and read again.
#include <cstdint>
#include <cstdlib>
#include <sstream>
#include "PhonebookRecords.h"

static std::string Written(const pugi::xml_document& file)
{
    std::ostringstream text;
    file.save(text);
    return text.str();
}

template <class Records>
static void Check(const pugi::xml_document& file, Records (*read)(const pugi::xml_document&))
{
    // The first reading may drop or repair things, so the input itself is not compared. What was
    // written from it must come out the same a second time.
    const std::string text = Written(FileOf(read(file)));
    pugi::xml_document again;
    if (!again.load_string(text.c_str()) || Written(FileOf(read(again))) != text)
        abort();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const std::string attributes(reinterpret_cast<const char*>(data), size);
    // Ready-made elements let the fuzzer reach the attributes without having to find the element
    // names.
    for (const std::string& text : {attributes, "<root_contact><contact " + attributes + "/></root_contact>",
                                    "<root_group><group " + attributes + "/></root_group>"}) {
        pugi::xml_document file;
        // The result is ignored on purpose: after an error, pugixml keeps what it had parsed.
        file.load_buffer(text.data(), text.size());
        Check(file, ContactsOf);
        Check(file, GroupsOf);
    }
    return 0;
}
