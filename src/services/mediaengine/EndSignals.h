// Signals end the engine at once, whatever its threads are doing; a crash ends it with the signal's status. Called
// before any thread starts.
#pragma once

void HandleEndSignals();
