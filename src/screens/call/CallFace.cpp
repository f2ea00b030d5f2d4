#include "screens/call/CallFace.h"

#include "gui/lightbox/UI.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageManager.h"

void CallFace::load(const QString& url, int diameter)
{
    dispose();
    m_url = url;
    m_diameter = diameter;
    if (url.isEmpty() || diameter < 1)
        showIcon(IconId::EmptyAvatar, diameter);
    else
        ImageManager::loadImage(url, bind<&CallFace::onLoaded>(this));
}

void CallFace::onLoaded(const QString& url, ImageUse& image, bool success)
{
    if (!success || url != m_url || !image)
        return;
    const auto face = make<ImageBitmapData>("CallFace", m_diameter, m_diameter);
    ImageManager::drawCircleImageToBitmap(*face, image.bitmap(), m_diameter / 2.0);
    UI::replaceBitmap(*this, face);
}

void CallFace::showIcon(IconId icon, int diameter)
{
    UI::replaceBitmap(*this, diameter < 1 ? nullptr : drawIcon(icon, diameter, diameter));
}

void CallFace::dispose()
{
    ImageManager::cancelLoad(m_url, bind<&CallFace::onLoaded>(this));
    m_url = QString();
}
