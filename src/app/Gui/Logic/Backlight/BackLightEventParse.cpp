/*
 * Reads the backlight file once, at construction, into a list of events and answers lookups by
 * type from that list. Each entry is built from its attributes, checked and stored only if it
 * passes, so a bad entry costs a warning and not the rest of the file. A lookup that finds nothing
 * falls back to a built-in event, so callers get a usable one even when the file could not be
 * read.
 */
#include "BackLightEventParse.h"
#include <climits>
#include "FindRow.h"
#include "XmlFile.h"
#include "etlBase.h"

static void Warn(const char* text) { etlWarningMessage(false, __FILE__, __LINE__, "%s", text); }

BACK_LIGHT_TYPE BackLightEventParse::StringToType(const std::string& name)
{
    static const struct { const char* id; BACK_LIGHT_TYPE type; } kNames[] = {
        {"reset", BACKLIGHT_RESET},       {"account", BACKLIGHT_ACCOUNT}, {"talk", BACKLIGHT_TALK},
        {"network", BACKLIGHT_NETWORK},   {"lighten", BACKLIGHT_LIGHTEN}, {"misscall", BACKLIGHT_MISSCALL},
        {"forwardcall", BACKLIGHT_FORWARDCALL},
    };
    if (const auto* row = FindRow(kNames, name))
        return row->type;
    Warn("BackLightEventParse::StringToType string error!");
    return BACK_LIGHT_TYPE(0);
}

bool BackLightEventParse::CheckParseResult(const BackLightEvent& event)
{
    // Type 0 is what StringToType returns for an unknown name, so such entries are dropped here. A
    // time of -1 passes, because it means never.
    return event.type != 0 && event.time != -2 && event.initialLight != -1 && event.priority != -1;
}

bool BackLightEventParse::LoadEventData(const char* file)
{
    pugi::xml_document document;
    if (!ReadXmlFile(document, file)) {
        Warn("BackLightEventParse::LoadEventData load file error!");
        return false;
    }
    const pugi::xml_node root = document.child("backlight");
    if (!root) {
        Warn("BackLightEventParse::LoadEventData find root node error!");
        return false;
    }
    for (pugi::xml_node entry = root.child("event"); entry; entry = entry.next_sibling()) {
        // as_int() gives 0 for a missing attribute, not the default of the struct: an entry
        // without a time uses the time set by the user.
        const BackLightEvent event{StringToType(entry.attribute("eventname").value()),
                                   entry.attribute("initlight").as_int(), entry.attribute("priority").as_int(),
                                   entry.attribute("time").as_int()};
        if (CheckParseResult(event))
            m_events.push_back(event);
        else
            Warn("BackLightEventParse::LoadEventData file data error");
    }
    return true;
}

BackLightEvent BackLightEventParse::GetEventDataByType(BACK_LIGHT_TYPE type) const
{
    for (const BackLightEvent& event : m_events)
        if (event.type == type)
            return event;
    Warn("BackLightEventParse::GetEventDataByType input type error");
    // The defaults have priority 0, so a type that the file lacks still outranks the built-in
    // reset event.
    BackLightEvent event;
    event.type = type;
    if (type == BACKLIGHT_RESET)
        event.priority = INT_MAX;               // always registered, so every other event must outrank it
    return event;
}
