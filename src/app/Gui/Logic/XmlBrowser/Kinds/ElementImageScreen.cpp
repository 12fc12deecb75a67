#include <pugixml.hpp>
#include <filesystem>
#include "ElementKinds.h"
#include "Elements.h"
#include "LoadActions.h"
#include "Manager/ElementManager.h"
#include "Manager/XMLBrowserLoadMng.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "URIProcesser.h"
#include "jobrunner.h"
#include "trace.h"

static IMAGE_ALIGN ReadAlign(const pugi::xml_node& image, const char* name, const char* start, const char* end)
{
    return NS_XB::ReadWord<IMAGE_ALIGN>(
        image, name, {{start, IMAGE_ALIGN_START}, {end, IMAGE_ALIGN_END}, {"center", IMAGE_ALIGN_CENTER}},
        IMAGE_ALIGN_CENTER);
}

static ImageItem ReadImage(const pugi::xml_node& node)
{
    ImageItem image;
    image.toDownload = NS_XB::ReadAttribute(node, "type") != "bin";
    image.verticalAlign = ReadAlign(node, "verticalAlign", "top", "bottom");
    image.horizontalAlign = ReadAlign(node, "horizontalAlign", "left", "right");
    image.height = std::max(0, NS_XB::ReadNumber(node, "height", 0));
    image.width = std::max(0, NS_XB::ReadNumber(node, "width", 0));
    image.url = NS_XB::ReadText(node);
    return image;
}

static void ReadKeys(const pugi::xml_node& list, XURIList& keys)
{
    keys.base = NS_XB::ReadAttribute(list, "base");
    std::string free = "0123456789*#";
    for (const pugi::xml_node& node : list.children("URI")) {
        const std::string key = NS_XB::ReadAttribute(node, "key");
        if (key.size() != 1 || free.find(key) == std::string::npos)
            continue;
        free.erase(free.find(key), 1);
        keys.items.Add({NS_XB::ReadText(node), key[0]});
    }
}

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    if (!object.child("Image"))
        return nullptr;
    auto screen = std::make_unique<XBImageScreenData>();
    NS_XB::ReadAttr(object, screen->attr);
    screen->attr.doneAction = NS_XB::ReadAttribute(object, "doneAction");
    screen->attr.mode = NS_XB::ReadWord<IMAGE_MODE>(
        object, "mode", {{"fullscreen", IMAGE_FULLSCREEN}, {"regular", IMAGE_REGULAR}}, IMAGE_REGULAR);
    screen->images.Add(ReadImage(object.child("Image")));
    ReadKeys(object.child("URIList"), screen->keys);
    NS_XB::ReadSoftkeys(object, screen->softkeys);
    return screen;
}

const ElementKind kImageMenuKind{XML_IMAGE_MENU, "ImageMenu", Parse, newElement<CElementImageScreen>};
const ElementKind kImageScreenKind{XML_IMAGE_SCREEN, "ImageScreen", Parse, newElement<CElementImageScreen>};

bool CElementImageScreen::AfterCreate()
{
    DownloadImage();
    return CElementHaveUIBase::AfterCreate();
}

void CElementImageScreen::BeforeDestroy()
{
    for (const ImageItem& image : GetXData().images)
        if (!image.localFile.empty() && remove(image.localFile.c_str()) == 0)
            app_log(MODULE_XML_BROWSER, 6, "delete image (%s)\n", image.localFile.c_str());
}

bool CElementImageScreen::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    switch (action) {
        case XB_ACTION_DOWNLOAD_DONE: {
            const auto* file = data.As<std::string>();
            OnDownloadDone(file ? file->c_str() : nullptr);
            refresh = true;
            return true;
        }
        case XB_ACTION_COMPRESS_IMAGE:
            refresh = CompressImage(data.As<CompressImgParam>());
            return true;
        case XB_ACTION_COMPRESS_DONE:
            refresh = OnCompressDone(data.As<CompressImgParam>());
            return true;
        case XB_ACTION_DIGITKEY: {
            const int* key = data.As<int>();
            if (!key) {
                app_log(MODULE_XML_BROWSER, 6, "error! no digit key data.\n");
                return false;
            }
            const XURIList& keys = GetXData().keys;
            for (const XURIItem& item : keys.items)
                if (item.key == *key) {
                    Browser().URIs().ProcessURI(TaskAction_WholeUrl(item.uri, keys.base));
                    break;
                }
            return true;
        }
        case XB_ACTION_OK:
            ProcessLegalURL(GetXData().attr.doneAction);
            return true;
        default:
            return CElementHaveUIBase::OnAction(action, data, reserved, refresh);
    }
}

bool CElementImageScreen::DownloadImage()
{
    ImageItem* image = GetImageItem();
    if (!image || !image->toDownload)
        return false;
    const bool isStarted = Browser().Elements().LoadImage(GetID(), image->url.c_str(), LOAD_OPT_DOWNLOAD, nullptr);
    image->state = isStarted ? IMAGE_DOWNLOADING : IMAGE_NOT_LOADED;
    return true;
}

bool CElementImageScreen::OnDownloadDone(const char* file)
{
    ImageItem* image = GetImageItem();
    if (!image)
        return false;
    if (!file) {
        image->state = IMAGE_NOT_LOADED;
        return true;
    }
    if (image->localFile.empty())
        image->localFile = GetImageFileName();
    std::error_code error;
    std::filesystem::copy_file(file, image->localFile, std::filesystem::copy_options::overwrite_existing, error);
    const int height = GetXData().attr.mode == IMAGE_FULLSCREEN ? 272 : 232;       // above the soft keys
    const CompressImgParam param = {image->localFile, 480, height, kLargestPicture, false};
    if (error || !CompressImage(&param))
        image->state = IMAGE_NOT_SCALED;
    return true;
}

bool CElementImageScreen::CompressImage(const CompressImgParam* param)
{
    ImageItem* image = GetImageItem();
    if (!image || !param)
        return false;
    const bool isStarted =
        Browser().Elements().LoadImage(GetID(), image->localFile.c_str(), LOAD_OPT_COMPRESS, param);
    image->state = isStarted ? IMAGE_SCALING : IMAGE_NOT_SCALED;
    return true;
}

bool CElementImageScreen::OnCompressDone(const CompressImgParam* param)
{
    ImageItem* image = GetImageItem();
    if (!image)
        return false;
    image->state = param && param->result ? IMAGE_READY : IMAGE_NOT_SCALED;
    return true;
}
