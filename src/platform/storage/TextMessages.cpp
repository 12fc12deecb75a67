/*
 * Turns text messages into XML elements and back. Two tables pair each member with its attribute,
 * and comparing, reading and writing all walk through them, so the three cannot disagree about the
 * fields. Only the time is handled apart, because of its wider type.
 */
#include "TextMessages.h"
#include <algorithm>
#include "XmlFile.h"

static constexpr struct { std::string StoredMessage::*field; const char* name; } kTexts[] = {
    {&StoredMessage::fromName, "from_name"}, {&StoredMessage::fromUserName, "from_user_name"},
    {&StoredMessage::fromServer, "from_server"},
    {&StoredMessage::toName, "to_name"},     {&StoredMessage::toUserName, "to_user_name"},
    {&StoredMessage::toServer, "to_server"}, {&StoredMessage::text, "text"},
};
static constexpr struct { int StoredMessage::*field; const char* name; } kNumbers[] = {
    {&StoredMessage::box, "group_type"}, {&StoredMessage::status, "status_type"},
};
constexpr char kTime[] = "time";

bool operator==(const StoredMessage& a, const StoredMessage& b)
{
    // Works for both tables, since each row has a member pointer called field.
    const auto isSame = [&](const auto& row) { return a.*row.field == b.*row.field; };
    return a.time == b.time && std::all_of(std::begin(kTexts), std::end(kTexts), isSame) &&
           std::all_of(std::begin(kNumbers), std::end(kNumbers), isSame);
}

StoredMessage ReadMessage(const pugi::xml_node& item)
{
    StoredMessage message;
    // A missing attribute reads as an empty text, and below as 0, so incomplete items still give a
    // message.
    for (const auto& text : kTexts)
        message.*text.field = item.attribute(text.name).value();
    for (const auto& number : kNumbers)
        message.*number.field = item.attribute(number.name).as_int();
    message.time = item.attribute(kTime).as_llong();
    return message;
}

void AppendMessage(pugi::xml_node list, const StoredMessage& message)
{
    pugi::xml_node item = list.append_child("item");
    for (const auto& text : kTexts)
        item.append_attribute(text.name) = (message.*text.field).c_str();
    for (const auto& number : kNumbers)
        item.append_attribute(number.name) = message.*number.field;
    item.append_attribute(kTime) = message.time;
}

StoredMessage AsStored(const StoredMessage& message)
{
    // Goes through real XML text and back, so that a message in memory compares equal to the same
    // one read from the file.
    pugi::xml_document document;
    AppendMessage(document, message);
    document.load_string(XmlTextOf(document).c_str());
    return ReadMessage(document.first_child());
}
