#include "absent.h"

#include "DssKeyKinds.h"
#include "UrlKeys.h"

const DssKeyKinds& urlKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}

bool CDssKeyURL::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyURL::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

void CDssKeyURL::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

void CDssKeyURL::SetURLState(const char* state)
{
    Absent(__func__);
}

bool CDssKeyURLRecord::OnKeyPress()
{
    Absent(__func__);
    return {};
}
