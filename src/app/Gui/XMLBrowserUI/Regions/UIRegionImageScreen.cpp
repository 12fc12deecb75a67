#include "UIRegionImageScreen.h"
#include <QLabel>
#include <QPixmap>
#include "InputHook.h"
#include "UIKernel.h"
#include "screenscript.h"
#include "screenscriptui.h"
#include "trace.h"

CUIRegionImageScreen::CUIRegionImageScreen() : m_image(new QLabel(this)) {}

void CUIRegionImageScreen::Update(const XBData* data)
{
    const auto* screen = dynamic_cast<const XBImageScreenData*>(data);
    if (!screen)
        return;
    SetImageMode(screen->attr.mode);
    m_image->setGeometry(rect());
    DrawImage(m_mode, screen->images.At(0));
    SetScreen(screen->attr, screen->softkeys);
}

void CUIRegionImageScreen::DrawImage(IMAGE_MODE mode, const ImageItem* image)
{
    app_log(MODULE_XML_SCREENS, 6, "CUIRegionImageScreen::DrawImage\n");
    if (!image)
        return;
    app_log(MODULE_XML_SCREENS, 6, "Image load status [%d]\n", image->state);
    if (image->state == IMAGE_DOWNLOADING || image->state == IMAGE_SCALING) {
        OnDelayMessageBox();
        return;
    }
    const QPixmap picture(image->state == IMAGE_READY ? toQString(image->localFile) : QString());
    if (picture.isNull()) {
        app_log(MODULE_XML_SCREENS, 6, "Image load fail.\n");
    } else if (mode == IMAGE_FULLSCREEN) {
        m_image->setPixmap(picture.scaled(size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    } else {
        m_image->setGeometry(ImageLabGeometry(picture.size(), image));
        m_image->setPixmap(picture);
    }
}

static int Place(int room, int length, IMAGE_ALIGN align)
{
    const int free = std::max(0, room - length);
    return align == IMAGE_ALIGN_START ? 0 : align == IMAGE_ALIGN_END ? free : free / 2;
}

QRect CUIRegionImageScreen::ImageLabGeometry(const QSize& size, const ImageItem* image) const
{
    if (!image)
        return {};
    return {QPoint(Place(width(), size.width(), image->horizontalAlign),
                   Place(height(), size.height(), image->verticalAlign)),
            size};
}

void CUIRegionImageScreen::OnDelayMessageBox() { XmlBrowserUI_ShowMessage(XB_TIP_LOADING_IMAGE, 0); }

bool CUIRegionImageScreen::OnRegionKey(int key)
{
    if ((key >= '0' && key <= '9') || key == '*' || key == '#')
        xmlbrowser_OnAction(GetElementID(), XB_ACTION_DIGITKEY, &key);
    else if (key == PHONE_KEY_OK)
        emit RegionAction(REGION_ITEM_CHOSEN);
    else if (key == PHONE_KEY_DOWN && !IsLocked())
        xmlbrowser_OnAction(GetElementID(), XB_ACTION_EXIT_ALL, nullptr);
    else
        return false;
    return true;
}
