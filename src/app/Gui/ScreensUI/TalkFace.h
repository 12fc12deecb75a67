// What the talk screen says about one of its entries, whatever state the call is in. A copy: the record of call control
// is only valid while the screen is being updated.
#pragma once
#include "Pages/Page.h"

struct DataLogic2UI;
struct DataTalking2UI;

struct TalkFace {
    enum Tone { QUIET, GOOD, BAD };
    enum Rank { ACTIVE, RINGING, OTHER, ON_HOLD };  // beside others: who hears the user is always the first

    std::string state;                          // "Incoming call", the title
    std::string name, number, picture;          // of the far end; each may be empty
    std::string info;                           // the line below
    Tone tone = QUIET;                          // of that line
    bool showsTime = false;                     // of the talk, before the info
    Rank rank = OTHER;
    std::string line;                           // that is called, when there are several
    int callId = -1;                            // also of the call that is to be transferred
    int account = -1;                           // the line that the far end's number belongs to
    int secondsOnHold = 0;
    int secondsLeft = 0;                        // until the number is called again, counted down behind the info
    ListRows rows;                              // in place of the far end: the parties, whose record is a TalkParty
};

struct TalkParty {
    int callId = -1;
    bool muted = false;
};

struct OtherCall {                              // record of a row beside the call that is shown
    int session = -1, callId = -1;
};

TalkFace TalkFaceOf(const DataLogic2UI& data);
bool IsTransferring(const DataTalking2UI& talk);    // a server transfers it
bool operator==(const TalkFace& a, const TalkFace& b);
bool SameRows(const ListRows& a, const ListRows& b);            // also in the calls or sessions that they stand for
ListRow ShortForm(const TalkFace& face);        // the entry as a row beside another one: "Bob Miller     On hold 0:45"
