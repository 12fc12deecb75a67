#include "absent.h"

#include "XMLBrowserLoadMng.h"
#include "XMLBrowserManager.h"

CXMLBrowserLoadMng::CXMLBrowserLoadMng(CXMLBrowserManager& browser) : m_browser(browser) {}

CXMLBrowserLoadMng* CXMLBrowserLoadMng::GetInstance() { return &CXMLBrowserManager::GetInstance()->Loads(); }

std::string xGetUniqueLoadName()
{
    Absent(__func__);
    return {};
}

std::string GetImageFileName()
{
    Absent(__func__);
    return {};
}

CXMLBrowserLoadMng::~CXMLBrowserLoadMng()
{
    Absent(__func__);
}

bool CXMLBrowserLoadMng::LoadFile(const char* name, int options, LOAD_FILE_TYPE type, int elementId,
                                  const CompressImgParam* param)
{
    Absent(__func__);
    return {};
}

bool CXMLBrowserLoadMng::CancelLoad()
{
    Absent(__func__);
    return {};
}

void CXMLBrowserLoadMng::SetLoginServer(const char* url)
{
    Absent(__func__);
}

bool CXMLBrowserLoadMng::IsLoginServer(const std::string& url) const
{
    Absent(__func__);
    return {};
}

void CXMLBrowserLoadMng::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

bool CXMLBrowserLoadMng::Download(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CXMLBrowserLoadMng::ParseXml(const std::string& file)
{
    Absent(__func__);
    return {};
}

bool CXMLBrowserLoadMng::CompressImage(const std::string& file, const CompressImgParam& param)
{
    Absent(__func__);
    return {};
}

void CXMLBrowserLoadMng::OnDownloadDone(NS_TA::CNetworkFileAction* action)
{
    Absent(__func__);
}

void CXMLBrowserLoadMng::OnParseXmlDone(CXMLParseAction* action)
{
    Absent(__func__);
}

void CXMLBrowserLoadMng::OnCompressImageDone(CImageCompressAction* action)
{
    Absent(__func__);
}

bool CXMLBrowserLoadMng::AddLoadParam(const std::string& key, int options, LOAD_FILE_TYPE type, int elementId)
{
    Absent(__func__);
    return {};
}

LoadParam* CXMLBrowserLoadMng::GetLoadParam(const std::string& key) const
{
    Absent(__func__);
    return {};
}

void CXMLBrowserLoadMng::DeleteLoadParam(const std::string& key)
{
    Absent(__func__);
}

bool CXMLBrowserLoadMng::ReleaseLoadParam()
{
    Absent(__func__);
    return {};
}

void CXMLBrowserLoadMng::FreeParam(LoadParam* param)
{
    Absent(__func__);
}
