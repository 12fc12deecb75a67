#include "absent.h"

#include "RemoteActions.h"

void getURIType(const char* query, std::string& kind)
{
    Absent(__func__);
}

bool IsTrustIP(const char* address)
{
    Absent(__func__);
    return {};
}

bool IsTrustServerIP(const char* address, const char* list)
{
    Absent(__func__);
    return {};
}

int proccessActionURI(HttpRequest* request, HttpResponse* response, const std::string& kind, const std::string& query)
{
    Absent(__func__);
    return {};
}

int doProcessCSTA(HttpRequest* request, HttpResponse* response)
{
    Absent(__func__);
    return {};
}

int ProcessPushXml(HttpRequest* request, bool fromForm)
{
    Absent(__func__);
    return {};
}

bool sendMakeCallMsg(unsigned wParam, int lParam, const char* number, bool wait)
{
    Absent(__func__);
    return {};
}

void AddIPtoURI(std::string& text, const char* address)
{
    Absent(__func__);
}

void ActionURISyslog(const char* action, const char* address)
{
    Absent(__func__);
}
