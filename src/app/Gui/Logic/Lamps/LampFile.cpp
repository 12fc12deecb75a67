/*
 * Turns a lamp file into a table from event to lamp. Parse starts at the root's first "event"
 * element and goes through its siblings; EventNames translates the name of each, and Number reads
 * its values. Names must match exactly, case included, and an entry with an unknown name is passed
 * over without an error.
 */
#include "LampFile.h"
#include "XmlFile.h"

namespace ledlamp {

static std::map<std::string, LAMP_EVENTTYPE> EventNames()
{
    std::map<std::string, LAMP_EVENTTYPE> names = {
        {"InCall", LAMP_INCALL}, {"Talking", LAMP_TALKING}, {"Mute", LAMP_MUTE}, {"VoiceMail", LAMP_VOICEMAIL},
        {"TextMessage", LAMP_TEXTMESSAGE}, {"FailUpgrade", LAMP_FAILUPGRADE},
        {"abnormalNetwork", LAMP_ABNORMALNETWORK}, {"Upgrading", LAMP_UPGRADING}, {"speaker", LAMP_SPEAKER},
        {"PowerOn", LAMP_POWERON}, {"PowerOff", LAMP_POWEROFF}, {"headset", LAMP_HEADSET}, {"Custom", LAMP_CUSTOM},
        {"PowerDown", LAMP_POWERDOWN}, {"AcdAlert", LAMP_ACDALERT}, {"SetupAutopFinish", LAMP_SETUPAUTOPFINISH},
    };
    // Key 0 gives DsskeyRed1 = 9 and DsskeyGreen1 = 19, key 9 gives DsskeyRed10 = 18 and
    // DsskeyGreen10 = 28, just below LAMP_SPEAKER.
    for (int key = 0; key < 10; ++key) {
        names["DsskeyRed" + std::to_string(key + 1)] = LAMP_EVENTTYPE(LAMP_DSSKEYRED1 + key);
        names["DsskeyGreen" + std::to_string(key + 1)] = LAMP_EVENTTYPE(LAMP_DSSKEYGREEN1 + key);
    }
    return names;
}

static int Number(const pugi::xml_node& entry, const char* attribute)
{
    const char* text = entry.attribute(attribute).value();
    char* end = nullptr;
    const long number = strtol(text, &end, 10);
    // A missing attribute reads as empty text and gives -1, as does text without a leading number;
    // "200ms" gives 200.
    return end == text ? -1 : static_cast<int>(number);
}

bool CEventParser::Parse(const std::string& path, tEventMap& table)
{
    pugi::xml_document document;
    if (!ReadXmlFile(document, path))
        return false;
    pugi::xml_node entry = document.document_element().child("event");
    if (!entry)
        return false;
    const auto names = EventNames();
    for (; entry; entry = entry.next_sibling()) {
        const auto name = names.find(entry.attribute("eventname").value());
        // insert leaves an existing key alone, so entries already in the caller's table win too.
        if (name != names.end())
            table.insert({name->second, {Number(entry, "priority"), Number(entry, "lightTime"),
                                         Number(entry, "darkTime"), Number(entry, "LampID")}});
    }
    return true;
}

}
