// The list of text messages, which the phone and its web pages write: "kMessageList" of StoredList.h.
#pragma once
#include <string>
#include <pugixml.hpp>

enum TEXT_MESSAGE_BOX : int { BOX_NONE = 0, BOX_INBOX = 1, BOX_DRAFT = 2, BOX_OUTBOX = 3, BOX_SENT = 4 };
enum StatusType : int { MESSAGE_UNREAD = 1, MESSAGE_READ = 2 };         // only messages in the inbox count as unread

struct StoredMessage {
    std::string fromName, fromUserName, fromServer;
    std::string toName, toUserName, toServer;   // toUserName in the inbox: the phone's account
    std::string text;
    long long time = 0;                         // from netGetLocalTime
    int box = BOX_NONE;
    int status = 0;
};

bool operator==(const StoredMessage& a, const StoredMessage& b);

StoredMessage ReadMessage(const pugi::xml_node& item);
void AppendMessage(pugi::xml_node list, const StoredMessage& message);
StoredMessage AsStored(const StoredMessage& message);           // as it will be read back: invalid bytes are replaced
