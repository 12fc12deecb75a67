#include "absent.h"

#include "URIProcesser.h"
#include "XMLBrowserManager.h"

CURIProcesser* GetURIProcesserInstance() { return &CXMLBrowserManager::GetInstance()->URIs(); }

void CURIProcesser::ProcessURI(const std::string& uri)
{
    Absent(__func__);
}

void CURIProcesser::ProcessHttp(const char* url)
{
    Absent(__func__);
}

void CURIProcesser::ProcessDial(const char* number)
{
    Absent(__func__);
}

void CURIProcesser::ProcessKey(const char* name)
{
    Absent(__func__);
}

void CURIProcesser::ProcessLed(const char* text)
{
    Absent(__func__);
}

void CURIProcesser::ProcessCommand(const char* name)
{
    Absent(__func__);
}

void CURIProcesser::ProcessPlayWave(const char* text)
{
    Absent(__func__);
}

void CURIProcesser::ProcessStopWave()
{
    Absent(__func__);
}

bool CURIProcesser::IsURIEmpty(const char* text)
{
    Absent(__func__);
    return {};
}

bool CURIProcesser::SendKey(const std::string& name)
{
    Absent(__func__);
    return {};
}

void CURIProcesser::ProcessExpLed(const char* name, const char* state)
{
    Absent(__func__);
}

bool CURIProcesser::GetDsskeyLightInfo(const char* name, int& key, LIGHT_COLOR& color)
{
    Absent(__func__);
    return {};
}

int CURIProcesser::GetLightIndex(const char* name)
{
    Absent(__func__);
    return {};
}

LIGHT_COLOR CURIProcesser::GetLightColor(const char* color)
{
    Absent(__func__);
    return {};
}

LEDSTATUS_TYPE CURIProcesser::GetLightStatus(const char* state)
{
    Absent(__func__);
    return {};
}

int CURIProcesser::GetLightType(LIGHT_COLOR color, LEDSTATUS_TYPE status)
{
    Absent(__func__);
    return {};
}
