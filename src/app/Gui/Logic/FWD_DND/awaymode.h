// Forward rules and do-not-disturb.
#pragma once

// The server no longer runs these for the account.
int fwd_ResetSyncStatus(int accountId);
int dnd_ResetSyncStatus(int accountId);
