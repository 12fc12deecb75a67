#include "absent.h"

#include "RemotePages.h"

namespace NS_DIRECTORY {

int CRemotePages::ReDownload(const std::string& url)
{
    Absent(__func__);
    return {};
}

CRemotePages::FileDownloadStatus CRemotePages::MyExecDownload(const std::string& url, bool sendMessage)
{
    Absent(__func__);
    return {};
}

bool CRemotePages::CancelDownload(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CRemotePages::GetFailedMissonList(std::list<std::string>* urls) const
{
    Absent(__func__);
    return {};
}

CRemotePages::FileDownloadStatus CRemotePages::MyFindStatusByUrl(const std::string& url) const
{
    Absent(__func__);
    return {};
}

bool CRemotePages::MySetStatusByUrl(const std::string& url, FileDownloadStatus status)
{
    Absent(__func__);
    return {};
}

DirectoryListState CRemotePages::FileDownStatus2GetListStatus(FileDownloadStatus status)
{
    Absent(__func__);
    return {};
}

void CRemotePages::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

void CRemotePages::MyInitTopChildren()
{
    Absent(__func__);
}

std::string CRemotePages::MyGetTopChildUrl(const std::string& url) const
{
    Absent(__func__);
    return {};
}

bool CRemotePages::MyReleaseTree(const std::string& url)
{
    Absent(__func__);
    return {};
}

std::shared_ptr<const RemoteUnits> CRemotePages::GetUnits(const std::string& url)
{
    Absent(__func__);
    return {};
}

int CRemotePages::MyAddMenuContact(const ContactRemoteMenu& menu, FileDownloadStatus status,
                                   const std::string& parentUrl)
{
    Absent(__func__);
    return {};
}

int CRemotePages::MyAddHotKeyContact(const ContactRemoteHotKey& key, FileDownloadStatus status,
                                     const std::string& parentUrl)
{
    Absent(__func__);
    return {};
}

int CRemotePages::MyAddPageKeyContact(const ContactRemotePageKey& key, FileDownloadStatus status,
                                      const std::string& parentUrl)
{
    Absent(__func__);
    return {};
}

int CRemotePages::MyAddUnitContact(const ContactRemoteUnit& unit, const std::string& parentUrl)
{
    Absent(__func__);
    return {};
}

int CRemotePages::MySetTitle(const std::string& title, const std::string& url)
{
    Absent(__func__);
    return {};
}

void CRemotePages::MySortChildrenByUrl(const std::string& url)
{
    Absent(__func__);
}

int CRemotePages::MyFindMixedUrlTimes(const std::string& name) const
{
    Absent(__func__);
    return {};
}

}
