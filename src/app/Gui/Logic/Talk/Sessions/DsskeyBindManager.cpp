#include "absent.h"

#include "DsskeyBindManager.h"
#include "Manager/TalklogicManager.h"

CDsskeyBindManager* CDsskeyBindManager::GetInstance() { return &CTalklogicManager::GetInstance()->Keys(); }

bool CDsskeyBindManager::AddBinder(CBaseSession* session, CDssKeyBindSession* key, bool lineKey)
{
    Absent(__func__);
    return {};
}

bool CDsskeyBindManager::AddBinder(CBaseSession* session, CAccount* account)
{
    Absent(__func__);
    return {};
}

CDssKeyBindSession* CDsskeyBindManager::GetDsskeyBySession(const CBaseSession* session, bool lineKey) const
{
    Absent(__func__);
    return {};
}

CBaseSession* CDsskeyBindManager::GetSessionByDsskey(const CDssKeyBindSession* key) const
{
    Absent(__func__);
    return {};
}

CDssKeyBindSession* CDsskeyBindManager::GetHostDsskeyBySession(const CBaseSession* session) const
{
    Absent(__func__);
    return {};
}

bool CDsskeyBindManager::DeleteBindBySession(CBaseSession* session)
{
    Absent(__func__);
    return {};
}

bool CDsskeyBindManager::DeleteBindByDsskey(CDssKeyBindSession* key)
{
    Absent(__func__);
    return {};
}

bool CDsskeyBindManager::ModifySession(CBaseSession* from, CBaseSession* to)
{
    Absent(__func__);
    return {};
}

bool CDsskeyBindManager::ModifyDsskey(CDssKeyBindSession* from, CDssKeyBindSession* to, bool lineKey)
{
    Absent(__func__);
    return {};
}

void CDsskeyBindManager::ProcessAfterBind(CBaseSession* session)
{
    Absent(__func__);
}

void CDsskeyBindManager::ProcessAfterBind()
{
    Absent(__func__);
}

bool CDsskeyBindManager::OnTimer(uintptr_t timerId)
{
    Absent(__func__);
    return {};
}
