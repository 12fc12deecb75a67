// What the talk screen says about one of its entries, whatever state the call is in. A copy: the record of call control
// is only valid while the screen is being updated.
#pragma once
#include "Pages/Page.h"

struct DataLogic2UI;

inline constexpr char kRingingIcon[] = "icon/call_in";        // of a call in short form

struct TalkFace {
    enum Tone { QUIET, GOOD, BAD };

    std::string state;                          // "Incoming call", the title
    std::string name, number, picture;          // of the far end; each may be empty
    std::string info;                           // the line below
    Tone tone = QUIET;                          // of that line
    bool showsTime = false;                     // of the talk, before the info
    int secondsLeft = 0;                        // until the number is called again, counted down behind the info
    ListRows rows;                              // in place of the far end: the parties, whose record is a TalkParty
};

struct TalkParty {
    int callId = -1;
    bool muted = false;
};

TalkFace TalkFaceOf(const DataLogic2UI& data);
bool operator==(const TalkFace& a, const TalkFace& b);
bool SameRows(const ListRows& a, const ListRows& b);            // also in the calls or sessions that they stand for
ListRow ShortForm(const TalkFace& face);        // the entry as a row beside another one: "Bob Miller     On hold"
