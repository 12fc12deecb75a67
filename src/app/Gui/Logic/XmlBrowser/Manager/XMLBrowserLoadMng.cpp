#include "XMLBrowserLoadMng.h"
#include <filesystem>
#include "CommonAPI.h"
#include "ElementManager.h"
#include "Kinds/ElementKinds.h"
#include "LoadActions.h"
#include "XMLBrowserManager.h"
#include "configParser.h"
#include "fetch.h"
#include "jobrunner.h"
#include "screenscriptui.h"
#include "trace.h"

namespace fs = std::filesystem;

constexpr unsigned kTipTime = 3000;                     // ms

static std::string NextName(int& last, const char* stem, const char* ending)
{
    last = last >= 200 ? 1 : last + 1;
    const std::string name = stem + std::to_string(last) + ending;
    app_log(MODULE_XML_BROWSER, 6, "GetFileName(%s)\n", name.c_str());
    return name;
}

std::string xGetUniqueLoadName()
{
    static int last = 0;
    return NextName(last, "/tmp/XmlBrowserFile", ".xml");
}

std::string GetImageFileName()
{
    static int last = 0;
    std::error_code ignored;
    fs::create_directory("/tmp/xmlBrowser", ignored);
    return NextName(last, "/tmp/xmlBrowser/image", ".dob");
}

CXMLBrowserLoadMng::CXMLBrowserLoadMng(CXMLBrowserManager& browser) : m_browser(browser) {}
CXMLBrowserLoadMng::~CXMLBrowserLoadMng() { ReleaseLoadParam(); }
CXMLBrowserLoadMng* CXMLBrowserLoadMng::GetInstance() { return &CXMLBrowserManager::GetInstance()->Loads(); }

bool CXMLBrowserLoadMng::LoadFile(const char* name, int options, LOAD_FILE_TYPE type, int elementId,
                                  const CompressImgParam* param)
{
    if (!name) {
        app_log(MODULE_XML_BROWSER, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, __LINE__);
        return false;
    }
    LoadStep step;
    if (options & LOAD_OPT_DOWNLOAD) {
        step = Download(name, type);
        if (!step)
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: download failed !\n");
    } else if (options & LOAD_OPT_PARSE) {
        if (type == LOAD_FILE_XML)
            step = ParseXml(name);
        else
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: not support file type to parse !\n");
    } else if (options & LOAD_OPT_COMPRESS) {
        if (type == LOAD_FILE_IMAGE && param)
            step = CompressImage(name, *param);
        else
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: not support file type to compress !\n");
    } else {
        app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: not specified load option !\n");
    }
    return step && AddLoadParam(std::move(step), options, type, elementId);
}

bool CXMLBrowserLoadMng::CancelLoad()
{
    std::vector<std::pair<int, int>> pictures;
    for (const LoadParam* load : m_loads)
        if (load->type == LOAD_FILE_IMAGE)
            pictures.emplace_back(load->options, load->elementId);
    ReleaseLoadParam();
    for (const auto& [options, elementId] : pictures)
        m_browser.Elements().OnLoadFile(options, elementId, XBActionData());
    return true;
}

// Logins

static std::string ServerOf(const std::string& address)
{
    const std::unique_ptr<dl_url, decltype(&dl_url_free)> url(
        dl_url_parse(address.c_str(), nullptr, nullptr, nullptr), dl_url_free);
    return url ? std::to_string(url->scheme) + "//" + url->host + ":" + std::to_string(url->port) : "";
}

void CXMLBrowserLoadMng::SetLoginServer(const char* url) { m_loginServer = ServerOf(url); }

bool CXMLBrowserLoadMng::IsLoginServer(const std::string& url) const
{
    return !m_loginServer.empty() && ServerOf(url) == m_loginServer;
}

// The work

LoadStep CXMLBrowserLoadMng::Download(const std::string& url, LOAD_FILE_TYPE type)
{
    app_log(MODULE_XML_BROWSER, 6, "Download [%s]\n", CommonAPI_PublicUrl(url).c_str());
    NS_TA::CNetworkFileAction* action = TaskAction_CreateNetworkFileAction(xGetUniqueLoadName().c_str(), url.c_str());
    if (!action)
        return nullptr;
    if (IsLoginServer(url)) {
        action->SetUsername(configParser_GetConfigString("XmlBrowserUser"));
        action->SetPassword(configParser_GetConfigString("XmlBrowserPassword"));
    }
    action->SetRead(true);
    action->SetTemporary(true);
    action->SetLargestFile(type == LOAD_FILE_IMAGE ? kLargestPicture : kLargestObject);
    return StartAction(action, this);
}

LoadStep CXMLBrowserLoadMng::ParseXml(const std::string& file)
{
    return StartAction(NS_TA::CreateObject<CXMLParseAction>(file.c_str()), this);
}

LoadStep CXMLBrowserLoadMng::CompressImage(const std::string& file, const CompressImgParam& param)
{
    return StartAction(NS_TA::CreateObject<CImageCompressAction>(file, param), this);
}

void CXMLBrowserLoadMng::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    LoadParam* load = GetLoadParam(action);
    if (!load)
        return;
    if (auto* download = dynamic_cast<NS_TA::CNetworkFileAction*>(action))
        OnDownloadDone(download, *load);
    else if (auto* parse = dynamic_cast<CXMLParseAction*>(action))
        OnParseXmlDone(parse, *load);
    else if (auto* scaling = dynamic_cast<CImageCompressAction*>(action))
        OnCompressImageDone(scaling, *load);
    DeleteLoadParam(action);                    // no effect if the load has begun its next step
}

void CXMLBrowserLoadMng::OnDownloadDone(NS_TA::CNetworkFileAction* action, LoadParam& load)
{
    app_log(MODULE_XML_BROWSER, 6, "NetworkFile download result id: %d\n", action->GetTaskActionErrorType());
    const std::string file = action->GetFilePath();
    const bool isPicture = load.type == LOAD_FILE_IMAGE, isDone = action->IsOperationSucceed();
    if (isPicture) {
        const bool isWanted = m_browser.Elements().OnLoadFile(load.options, load.elementId,
                                                              isDone ? XBActionData(&file) : XBActionData());
        if (isDone || !isWanted)
            return;
    } else if (isDone) {
        action->SetTemporary(false);            // the action that reads the file deletes it
        load.step = ParseXml(file);
        return;
    }
    const bool isTooLarge = action->GetTaskActionErrorType() == NS_TA::TA_TOO_LARGE;
    m_browser.ShowMessageBox(!isTooLarge ? XB_TIP_LOADING_ERROR :
                             isPicture   ? XB_TIP_IMAGE_TOO_LARGE : XB_TIP_FILE_TOO_LARGE, kTipTime);
}

void CXMLBrowserLoadMng::OnParseXmlDone(CXMLParseAction* action, const LoadParam& load)
{
    if (action->GetErrorCode() != XML_PARSE_OK) {
        app_log(MODULE_XML_BROWSER, 6, "Parse XML Error. [%d]\n", action->GetErrorCode());
        m_browser.ShowMessageBox(XB_TIP_FILE_LAYOUT, kTipTime);
        return;
    }
    XMLParseData object = action->TakeoutData();
    m_browser.Elements().OnLoadFile(load.options, load.elementId, &object);
}

void CXMLBrowserLoadMng::OnCompressImageDone(CImageCompressAction* action, const LoadParam& load)
{
    constexpr int kTooLarge = 3;
    const int error = action->GetErrorCode();
    if (error)
        app_log(MODULE_XML_BROWSER, 6, "Compress error [%d]\n", error);
    if (m_browser.Elements().OnLoadFile(load.options, load.elementId, XBActionData(&action->GetParam())) && error)
        m_browser.ShowMessageBox(error == kTooLarge ? XB_TIP_IMAGE_TOO_LARGE : XB_TIP_IMAGE_ERROR, kTipTime);
}

// Loads in progress

bool CXMLBrowserLoadMng::AddLoadParam(LoadStep step, int options, LOAD_FILE_TYPE type, int elementId)
{
    m_loads.push_back(new LoadParam{std::move(step), options, elementId, type});
    return true;
}

LoadParam* CXMLBrowserLoadMng::GetLoadParam(const NS_TA::CTaskAction* step) const
{
    for (LoadParam* load : m_loads)
        if (load->step.get() == step)
            return load;
    return nullptr;
}

void CXMLBrowserLoadMng::DeleteLoadParam(const NS_TA::CTaskAction* step)
{
    for (auto at = m_loads.begin(); at != m_loads.end(); ++at)
        if ((*at)->step.get() == step) {
            FreeParam(*at);
            m_loads.erase(at);
            return;
        }
}

bool CXMLBrowserLoadMng::ReleaseLoadParam()
{
    for (LoadParam* load : m_loads)
        FreeParam(load);
    m_loads.clear();
    return true;
}
