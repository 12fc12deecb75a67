#include "absent.h"

#include "CallKeys.h"
#include "DssKeyKinds.h"

bool CDssKeySpeedDial::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyPickUp::OnKeyPress()
{
    Absent(__func__);
    return {};
}

std::string CDssKeyPickUp::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

bool CDssKeyGroupPickUp::OnKeyPress()
{
    Absent(__func__);
    return {};
}

std::string CDssKeyGroupPickUp::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

bool CDssKeyPaging::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyVoiceMail::OnKeyPress()
{
    Absent(__func__);
    return {};
}

std::string CDssKeyVoiceMail::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

bool CDssKeyMeetMeConference::OnKeyPress()
{
    Absent(__func__);
    return {};
}

const DssKeyKinds& callKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}
