#include "absent.h"

#include "ActionUR.h"

bool ActionUr_Init()
{
    Absent(__func__);
    return {};
}

void ActionUr_Final()
{
    Absent(__func__);
}

bool ActionUR_SendUrl(int event)
{
    Absent(__func__);
    return {};
}

bool ActionUR_SendUrlAndData(int event, const ActionUrlData& data)
{
    Absent(__func__);
    return {};
}
