// Finds the account of the agent or of guests.
#pragma once
#include "Account.h"
#include "lines.h"

// The lowest id of an account with this setting, -1 if there is none.
inline int FindAccount(bool (CAccount::*setting)() const)
{
    for (int id = 0; id < acc_AccountNum(); ++id) {
        const CAccount* account = acc_GetAccountByAccountID(id);
        if (account && (account->*setting)())
            return id;
    }
    return -1;
}
