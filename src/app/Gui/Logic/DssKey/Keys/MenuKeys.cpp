#include "absent.h"

#include "DssKeyKinds.h"
#include "MenuKeys.h"

const DssKeyKinds& menuKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}

bool CDssKeyNA::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyNA::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeySMS::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyXMLBrowser::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyHotDesking::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyZero::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyKeyGuard::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyLDAP::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyFavorites::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyXMLGroup::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyXMLGroup::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyLocalGroup::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyLocalGroup::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyBSGroup::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyBSGroup::GetDataForUI()
{
    Absent(__func__);
    return {};
}
