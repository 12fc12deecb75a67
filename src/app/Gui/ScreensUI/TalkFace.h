// What the talk screen shows of a session, whatever state its call is in. A copy: the record of call control is only
// valid while the screen is being updated.
#pragma once
#include "Pages/Page.h"

struct DataLogic2UI;
struct DataTalking2UI;

struct TalkFace {
    enum Tone { QUIET, GOOD, BAD };
    enum Rank { ACTIVE, RINGING, OTHER, ON_HOLD };  // order in the list of other calls

    std::string state;                          // "Incoming call", the title
    std::string name, number, picture;          // of the far end; each may be empty
    std::string info;                           // the line below name and number
    Tone tone = QUIET;                          // colour of the info
    bool showsTime = false;                     // duration of the call, before the info
    Rank rank = OTHER;
    std::string line;                           // the called line, if the phone has several
    int callId = -1;                            // while transferring: of the transferred call
    int account = -1;                           // the line that the far end's number belongs to
    int secondsOnHold = 0;
    int secondsLeft = 0;                        // until the number is redialled, counted down after the info
    ListRows rows;                              // instead of the far end, such as conference parties (TalkParty)
};

struct TalkParty {
    int callId = -1;
    bool muted = false;
};

struct OtherCall {                              // record of a row for another call than the one shown
    int session = -1, callId = -1;
};

TalkFace TalkFaceOf(const DataLogic2UI& data);
bool IsTransferring(const DataTalking2UI& talk);    // requested from the server, not finished yet
bool operator==(const TalkFace& a, const TalkFace& b);
bool SameRows(const ListRows& a, const ListRows& b);            // also compares their calls or sessions
ListRow ShortForm(const TalkFace& face);        // the session as a row below another one: "Bob Miller     On hold 0:45"
