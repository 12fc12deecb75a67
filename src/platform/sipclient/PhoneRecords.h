// The records that the phone gets with the events of a call, as bytes.
#pragma once
#include <string>
#include "CallTable.h"

std::string VoiceParameters(const Call& call);
std::string UserRecord(const Party& party);
std::string CallerRecord(const Party& party, const std::string& answerInfo = {});
