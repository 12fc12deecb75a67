#include "absent.h"

#include "PageDownloads.h"

void SetDownload(HttpResponse* response, const char* contentType, const std::string& fileName, const char* disposition)
{
    Absent(__func__);
}

bool SendFile(HttpResponse* response, const std::string& path)
{
    Absent(__func__);
    return {};
}

int exportSyslog(HttpRequest* request, HttpResponse* response)
{
    Absent(__func__);
    return {};
}

int exportConfig(HttpRequest* request, HttpResponse* response)
{
    Absent(__func__);
    return {};
}
