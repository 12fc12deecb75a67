// The user's own choice and order of the talk screen's soft keys, made on the web page. Files in "/config/softkey/".
#pragma once
#include <vector>
#include "TalkSoftKeys.h"

// state: "Talking.xml:Held", a file and a call state in it; "" has no layout. Without one the keys stay as they are.
void ApplyLayout(std::vector<TalkKey>& keys, const std::string& state);
