#include "absent.h"

#include "Manager/TalklogicManager.h"
#include "TalkUI.h"

void talkUI_Init()
{
    CTalklogicManager::GetInstance()->Init();
}

void talkUI_UpdateWnd(DataLogic2UI& data)
{
    Absent(__func__);
}

void talkUI_UpdateErrorInfo(Error_Info& error)
{
    Absent(__func__);
}

void talkUI_UpdateChannelIcon()
{
    Absent(__func__);
}

void talkUI_ChangeUI(int sessionId)
{
    Absent(__func__);
}

void talkUI_DestroyUI(int sessionId)
{
    Absent(__func__);
}

std::string talkUI_GetTalkTimeBySessionId(int sessionId)
{
    Absent(__func__);
    return {};
}

std::string talkUI_GetInputContent()
{
    Absent(__func__);
    return {};
}

std::string talkUI_GetInputChar(const char* inputMethod, int key)
{
    Absent(__func__);
    return {};
}
