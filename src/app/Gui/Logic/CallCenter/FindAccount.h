// The account that has something to do with a call centre.
#pragma once
#include "Account.h"
#include "lines.h"

// The lowest id of those that have this setting, -1 when there is none.
inline int FindAccount(bool (CAccount::*setting)() const)
{
    for (int id = 0; id < acc_AccountNum(); ++id) {
        const CAccount* account = acc_GetAccountByAccountID(id);
        if (account && (account->*setting)())
            return id;
    }
    return -1;
}
