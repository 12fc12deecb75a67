// The soft keys of the talk screen, by its dialog and the state of the call.
#pragma once
#include <tuple>
#include "BaseDialog.h"
#include "TalkActions.h"

struct DataLogic2UI;
struct TalkParty;

enum KEY_PLACE {
    PLACE_NEXT,                                 // the next free one
    PLACE_RESERVED,                             // empty without its key: "Send" was there, which people may press twice
    PLACE_THIRD,                                // ends the call: never behind "More", never where "Send" was
    PLACE_NEVER_FIRST                           // the first place had "Answer", which people may press twice
};

struct TalkKey {
    std::string type;                           // as the layout files name it: "Gpark"
    std::string label;                          // empty: no key at this place
    TALK_ACTION_TYPE action = TALK_ACTION_NONE; // none: the screen does it
    SOFTKEY_TONE tone = SOFTKEY_PLAIN;
    unsigned wParam = 0;
    int lParam = 0;
    KEY_PLACE place = PLACE_NEXT;
    CPressAction pressAction = {};
};
inline bool operator==(const TalkKey& a, const TalkKey& b)
{
    return std::tie(a.type, a.label, a.action, a.tone, a.wParam, a.lParam, a.pressAction) ==
           std::tie(b.type, b.label, b.action, b.tone, b.wParam, b.lParam, b.pressAction);
}

bool IsOnHold(const DataLogic2UI& data);        // by the user
bool CompletesTransfer(const DataLogic2UI& data);   // "Transfer" connects the held call with this one
std::vector<TalkKey> TalkKeysOf(const DataLogic2UI& data);
// For the selected party of a conference. caller: the session that rings, -1: none.
std::vector<TalkKey> TalkKeysOf(const TalkParty& party, int caller);
CPressAction AnswerAction(int caller);          // the session that rings
CPressAction RejectAction(int caller);
CPressAction EndAction(int session, const DataLogic2UI& front);
