#include "Security/CertificatePage.h"
#include "PageUploads.h"
#include "trace.h"

int CertificatePage::upload(HttpRequest* request, HttpResponse* response)
{
    constexpr int kLargest = 0x4FFFFF;          // bytes
    constexpr int kNoFile = -10;
    if (request->getContentLength() > kLargest)
        return SetNoticePage(response, false, GetName(), "The file is too large!");
    const UploadedFile file(request, "certificatefile", "/tmp/cert_XXXXXX");
    const int result = file.Exists() ? Install(file.GetPath().c_str()) : kNoFile;
    if (result == 0) {
        log_log(MODULE_WEB, 6, "upload certificate for %s success!\n", GetName());
        return ShowAgain(response);
    }
    log_log(MODULE_WEB, 4, "Import certificate for %s error: %d\n", GetName(), result);
    return SetNoticePage(response, false, GetName(), WhyRefused(result));
}

bool CertificatePage::Restart()
{
    sysReboot(5);
    return true;
}
