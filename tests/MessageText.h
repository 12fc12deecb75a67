// Messages as texts that a test can compare: "hang up(100,0)".
#pragma once
#include <cstdint>
#include <cstdio>
#include <map>
#include <string>
#include "messages.h"

inline std::string MessageName(uint32_t id)
{
    static const std::map<uint32_t, const char*> kNames = {
        // To the SIP client
        {SIP_REQ_INVITE,              "invite"},
        {SIP_REQ_HANG_UP,             "hang up"},
        {SIP_REQ_DTMF,                "DTMF"},
        {SIP_REQ_HOLD,                "hold"},
        {SIP_REQ_ACCEPT,              "accept"},
        {SIP_REQ_REFUSE,              "refuse"},
        {SIP_REQ_FORWARD,             "forward"},
        {SIP_REQ_TRANSFER,            "transfer"},
        {SIP_REQ_TEXT_MESSAGE,        "text message"},
        {SIP_REQ_CONFERENCE,          "conference"},
        {SIP_REQ_RECORD,              "record"},
        {SIP_REQ_FEATURE_SYNC,        "feature sync"},
        {SIP_REQ_ACD,                 "ACD"},
        {SIP_REQ_INFO,                "info"},
        {SIP_REQ_HOTELING,            "hoteling"},
        // To the media engine
        {TALK_START,                  "talk"},
        {TALK_RESET,                  "reset talk"},
        {TALK_HOLD,                   "hold talk"},
        {TALK_MUTE,                   "mute"},
        {TALK_CONFERECE,              "mix"},
        {SEND_REMOTE_DTMF,            "send DTMF"},
        {PLAY_LOCAL_DTMF,             "play DTMF"},
        {PLAY_FILE,                   "play file"},
        {ECHO_TEST,                   "echo test"},
        {SET_VOLUNE,                  "volume"},
        {OPEN_HANDSET_MODE,           "handset"},
        {OPEN_HANDFREE_MODE,          "speaker"},
        {OPEN_HEADSET_MODE,           "headset"},
        {OPEN_BT_HEADSET_MODE,        "Bluetooth headset"},
        // To phoneui, and its notices
        {BROAD_MSG_CONFIG_CHANGE,     "settings"},
        {BROAD_MSG_REBOOT,            "reboot"},
        {PHONE_MSG_ACTION_URI,        "action"},
        {DEFAULT_ACCOUNT_CHANGED,     "default line"},
        {ACCOUNT_STATUS_CHANGED,      "line state"},
        {ACCOUNT_VOICEMAIL_CHANGED,   "voice mail"},
        {DIRECTORY_MSG_LOCAL_CHANGED, "contacts"},
        {DIRECTORY_MSG_RELOAD,        "load contacts"},
        {DIRECTORY_MSG_REMOTE_PAGE,   "remote page"},
        {DIRECTORY_MSG_BSFT_PAGE,     "XSI page"},
        {CALLPARK_FAILED,             "park failed"},
        {ANYWHERE_LIST,               "numbers"},
        {ANYWHERE_DELETED,            "number deleted"},
        {XSI_CLID_BLOCKING_GOT,       "caller id blocking"},
        {XSI_REMOTE_OFFICE_SET,       "remote office"},
        {XSI_ANONYMOUS_FAILED,        "anonymous calls failed"},
    };
    if (const auto name = kNames.find(id); name != kNames.end())
        return name->second;
    char number[12];
    snprintf(number, sizeof number, "%x", id);
    return number;
}

inline std::string MessageText(uint32_t id, uintptr_t wParam, intptr_t lParam)
{
    return MessageName(id) + "(" + std::to_string(static_cast<int>(wParam)) + "," +
           std::to_string(static_cast<int>(lParam)) + ")";
}
