#include "absent.h"

#include "contacts.h"

namespace NS_DIRECTORY {

int OnDirectoryMessage(ETL_MsgQueueHelper::msgObject& msg)
{
    Absent(__func__);
    return {};
}

int OnTimerOut(ETL_MsgQueueHelper::msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
