#include "absent.h"

#include "TalkRoutine.h"

bool CTalkRoutine::HoldPagingTalk(bool hold)
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::SetRecord(int keyIndex, DssKey_Type type)
{
    Absent(__func__);
}

bool CTalkRoutine::ProcessURLRecord(bool succeeded, const std::string& text, bool updateKey)
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::UpdateRecordStatus(bool focused)
{
    Absent(__func__);
}

bool CTalkRoutine::ControlLocalVideo(bool mute)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::ReseizeVideo(chRect remote, chRect local)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::SendTranDTMF()
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::SendDTMFString(const std::string& digits)
{
    Absent(__func__);
}

void CTalkRoutine::OpenDoor()
{
    Absent(__func__);
}

void CTalkRoutine::SetMobotixControl(MOBOTIX_DEVICE_CTRL_TYPE key)
{
    Absent(__func__);
}

void CTalkRoutine::SetRecordLight(CDssKey* key, bool on)
{
    Absent(__func__);
}

void CTalkRoutine::SendAutoDTMF()
{
    Absent(__func__);
}
