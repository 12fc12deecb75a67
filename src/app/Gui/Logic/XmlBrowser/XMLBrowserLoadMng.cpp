/*
 * Runs downloads, XML parses and image compressions as asynchronous task actions and passes their
 * results to the browser's elements. LoadFile starts one action and then records it in m_loads
 * under the name it was given, and OnTaskActionCallback uses that name to find the record again. A
 * downloaded XML file goes through a second stage: its record is re-keyed from the URL to the
 * local file before the parse reports back. A result whose record is gone is abandoned, and that
 * is how CancelLoad takes effect, since it drops the records and leaves the running actions alone.
 */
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

// The limit itself is still allowed: a file of 1048576 bytes is parsed, one of 1048577 is refused.
constexpr uintmax_t kLargestObject = 1024 * 1024;       // bytes
constexpr unsigned kTipTime = 3000;                     // ms

// Numbers run from 1 to 200 and then start again, so the 201st name equals the first. The caller
// owns the counter, which keeps XML and image numbers independent.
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
    // An existing directory is no error, and the error code overload keeps a failure from
    // throwing.
    fs::create_directory("/tmp/xmlBrowser", ignored);
    return NextName(last, "/tmp/xmlBrowser/image", ".dob");
}

CXMLBrowserLoadMng::CXMLBrowserLoadMng(CXMLBrowserManager& browser) : m_browser(browser) {}
CXMLBrowserLoadMng::~CXMLBrowserLoadMng() { ReleaseLoadParam(); }
CXMLBrowserLoadMng* CXMLBrowserLoadMng::GetInstance() { return &CXMLBrowserManager::GetInstance()->Loads(); }

// The options are tested in the order download, parse, compress, and the first one set decides, so
// download combined with parse only starts the download here.
bool CXMLBrowserLoadMng::LoadFile(const char* name, int options, LOAD_FILE_TYPE type, int elementId,
                                  const CompressImgParam* param)
{
    if (!name) {
        app_log(MODULE_XML_BROWSER, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, __LINE__);
        return false;
    }
    bool isStarted = false;
    if (options & LOAD_OPT_DOWNLOAD) {
        isStarted = Download(name);
        if (!isStarted)
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: download failed !\n");
    } else if (options & LOAD_OPT_PARSE) {
        isStarted = type == LOAD_FILE_XML && ParseXml(name);
        if (type != LOAD_FILE_XML)
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: not support file type to parse !\n");
    } else if (options & LOAD_OPT_COMPRESS) {
        isStarted = type == LOAD_FILE_IMAGE && param && CompressImage(name, *param);
        if (type != LOAD_FILE_IMAGE)
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: not support file type to compress !\n");
    } else {
        app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: not specified load option !\n");
    }
    // The record is added after the start, so the result has to be delivered after this call, or
    // it would find no record and be abandoned.
    return isStarted && AddLoadParam(name, options, type, elementId);
}

bool CXMLBrowserLoadMng::CancelLoad() { return ReleaseLoadParam(); }

// Logins

static std::string ServerOf(const std::string& address)
{
    // Reduces an address to scheme, host and port, so path and query play no part in a comparison.
    // The smart pointer frees the parsed URL on both outcomes.
    const std::unique_ptr<dl_url, decltype(&dl_url_free)> url(
        dl_url_parse(address.c_str(), nullptr, nullptr, nullptr), dl_url_free);
    return url ? std::to_string(url->scheme) + "//" + url->host + ":" + std::to_string(url->port) : "";
}

// The pointer must not be null, because it is turned into a std::string.
void CXMLBrowserLoadMng::SetLoginServer(const char* url) { m_loginServer = ServerOf(url); }

bool CXMLBrowserLoadMng::IsLoginServer(const std::string& url) const
{
    // While no login server is set, no address matches, so no download gets the login.
    return !m_loginServer.empty() && ServerOf(url) == m_loginServer;
}

// The work

// The action lives as long as a worker or its result needs it.
static bool Start(NS_TA::CTaskAction* action, NS_TA::CTaskActionCallbackBase* receiver)
{
    action->SetSync(false);
    // The receiver is set before the action runs, so that a quick result finds it. The outcome is
    // kept in a local because the action may not outlive Release.
    action->SetCallback(receiver);
    const bool isStarted = TaskAction_ExecAction(action);
    action->Release();
    return isStarted;
}

bool CXMLBrowserLoadMng::Download(const std::string& url)
{
    app_log(MODULE_XML_BROWSER, 6, "Download [%s]\n", CommonAPI_PublicUrl(url).c_str());
    NS_TA::CNetworkFileAction* action = TaskAction_CreateNetworkFileAction(xGetUniqueLoadName().c_str(), url.c_str());
    if (!action)
        return false;
    // The login is added only if scheme, host and port all match the server last given to
    // SetLoginServer.
    if (IsLoginServer(url)) {
        action->SetUsername(configParser_GetConfigString("XmlBrowserUser"));
        action->SetPassword(configParser_GetConfigString("XmlBrowserPassword"));
    }
    action->SetRead(true);
    return Start(action, this);
}

bool CXMLBrowserLoadMng::ParseXml(const std::string& file)
{
    return Start(NS_TA::CreateObject<CXMLParseAction>(file.c_str()), this);
}

bool CXMLBrowserLoadMng::CompressImage(const std::string& file, const CompressImgParam& param)
{
    return Start(NS_TA::CreateObject<CImageCompressAction>(file, param), this);
}

void CXMLBrowserLoadMng::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    if (auto* download = dynamic_cast<NS_TA::CNetworkFileAction*>(action))
        OnDownloadDone(download);
    else if (auto* parse = dynamic_cast<CXMLParseAction*>(action))
        OnParseXmlDone(parse);
    else if (auto* scaling = dynamic_cast<CImageCompressAction*>(action))
        OnCompressImageDone(scaling);
}

void CXMLBrowserLoadMng::OnDownloadDone(NS_TA::CNetworkFileAction* action)
{
    app_log(MODULE_XML_BROWSER, 6, "NetworkFile download result id: %d\n", action->GetTaskActionErrorType());
    const std::string url = action->GetFilePathRemote(), file = action->GetFilePath();
    // The record is still filed under the URL at this stage.
    LoadParam* load = GetLoadParam(url);
    if (!load) {
        app_log(MODULE_XML_BROWSER, 6, "abandon download result [%s]\n", CommonAPI_PublicUrl(url).c_str());
        remove(file.c_str());
        return;
    }
    load->localPath = file;
    std::error_code error;
    if (!action->IsOperationSucceed()) {
        // An image element is told of the failure with empty data; for XML the tip is the only
        // reaction.
        if (load->type == LOAD_FILE_IMAGE)
            m_browser.Elements().OnLoadFile(load->options, load->elementId, XBActionData());
        m_browser.ShowMessageBox(XB_TIP_LOADING_ERROR, kTipTime);       // drawing the screen takes tips away
    } else if (load->type == LOAD_FILE_IMAGE) {
        m_browser.Elements().OnLoadFile(load->options, load->elementId, XBActionData(&file));
    } else if (fs::file_size(file, error) > kLargestObject) {
        // A size that cannot be read ends up here too, because file_size then returns the largest
        // uintmax_t.
        m_browser.ShowMessageBox(XB_TIP_FILE_TOO_LARGE, kTipTime);
    } else if (ParseXml(file)) {
        // OnParseXmlDone knows only the file name, so the record must be filed under it from now
        // on. Returning here keeps the record and the file for the parser.
        load->key = file;
        return;
    }
    // Looking the record up again by URL, instead of using the pointer, still works if OnLoadFile
    // has released the records meanwhile.
    DeleteLoadParam(url);
}

void CXMLBrowserLoadMng::OnParseXmlDone(CXMLParseAction* action)
{
    LoadParam* load = GetLoadParam(action->GetFileName());
    if (!load) {
        app_log(MODULE_XML_BROWSER, 6, "abandon parsed task [%s]\n", action->GetFileName().c_str());
    } else if (action->GetErrorCode() != XML_PARSE_OK) {
        app_log(MODULE_XML_BROWSER, 6, "Parse XML Error. [%d]\n", action->GetErrorCode());
        m_browser.ShowMessageBox(XB_TIP_FILE_LAYOUT, kTipTime);
    } else {
        // The object is a local passed by address, so it ends with this block.
        XMLParseData object = action->TakeoutData();
        m_browser.Elements().OnLoadFile(load->options, load->elementId, &object);
    }
    DeleteLoadParam(action->GetFileName());
    // A file given straight to LoadFile has no localPath, so this call is what deletes it. After a
    // download FreeParam has already done so and this does nothing.
    remove(action->GetFileName().c_str());
}

void CXMLBrowserLoadMng::OnCompressImageDone(CImageCompressAction* action)
{
    constexpr int kTooLarge = 3;
    const int error = action->GetErrorCode();
    if (error)
        app_log(MODULE_XML_BROWSER, 6, "Compress error [%d]\n", error);
    const LoadParam* load = GetLoadParam(action->GetImageFile());
    // The element hears of the result even after an error, and a tip follows only if OnLoadFile
    // returned true.
    if (!load)
        app_log(MODULE_XML_BROWSER, 6, "abandon parsed task [%s]\n", action->GetImageFile().c_str());
    else if (m_browser.Elements().OnLoadFile(load->options, load->elementId, XBActionData(&action->GetParam())) &&
             error)
        m_browser.ShowMessageBox(error == kTooLarge ? XB_TIP_IMAGE_TOO_LARGE : XB_TIP_IMAGE_ERROR, kTipTime);
    DeleteLoadParam(action->GetImageFile());
}

// What is under way

bool CXMLBrowserLoadMng::AddLoadParam(const std::string& key, int options, LOAD_FILE_TYPE type, int elementId)
{
    if (!GetLoadParam(key))
        m_loads.push_back(new LoadParam{key, "", options, elementId, type});
    return true;
}

LoadParam* CXMLBrowserLoadMng::GetLoadParam(const std::string& key) const
{
    for (LoadParam* load : m_loads)
        if (load->key == key)
            return load;
    return nullptr;
}

void CXMLBrowserLoadMng::DeleteLoadParam(const std::string& key)
{
    for (auto at = m_loads.begin(); at != m_loads.end(); ++at)
        if ((*at)->key == key) {
            FreeParam(*at);
            m_loads.erase(at);
            // The erase has invalidated the iterator, so the loop must end here.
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

// Only OnDownloadDone sets localPath, so records of waiting downloads, direct parses and
// compressions delete no file. The caller must also take the pointer out of m_loads.
void CXMLBrowserLoadMng::FreeParam(LoadParam* load)
{
    if (!load->localPath.empty())
        remove(load->localPath.c_str());
    delete load;
}
