// The records that the phone gets with the events of a call, as bytes.
#pragma once
#include <string>
#include "CallTable.h"

std::string VoiceParameters(const Call& call);
std::string UserRecord(const Party& party);

struct CallerDetails {
    std::string answerInfo;                     // how the phone shall answer: "0" by intercom
    std::string ring, ringUrl, alertText;       // "Bellcore-dr2"; a file, and the text sent with its download
    std::string picture;                        // a URL
    std::string forwarder, forwarderName;       // who forwarded the call
    std::string skipsForward;                   // "1": no unconditional forward
};
std::string CallerRecord(const Party& party, const CallerDetails& details = {});
