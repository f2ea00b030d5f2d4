/*
 * Paints a notification into a bitmap: ground, icon, words and closing cross. draw gives out the
 * same bitmap while the width stays the same, so the next banner overwrites the last; copy has to
 * be taken before that. The other methods work on the bitmap that draw has made and need it to
 * exist.
 */
#include "gui/notifications/BannerPlane.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/assets/makeIcon.h"
#include "sys/notificationManager/NotificationVO.h"

#include <cmath>

namespace {
// The half is rounded up, so the whole is even: a finger of 75 gives 22.5, then 23, then 46.
int iconSize() { return 2 * int(std::ceil(0.3 * Config::FINGER_SIZE())); }
}

int BannerPlane::height() { return iconSize() + 2 * Config::MARGIN() + Config::APPLE_TOP_OFFSET(); }

const std::shared_ptr<ImageBitmapData>& BannerPlane::draw(const NotificationVO& banner, int width)
{
    // A new width disposes of the old bitmap, so whoever kept it must take the one returned now.
    if (!m_picture || m_picture->width() != width) {
        UI::disposeBMD(m_picture);
        m_picture = make<ImageBitmapData>("InnerNotificationManager.plane", width, height(), false);
    }
    // Covers all that the last banner left, with full alpha.
    m_picture->fill(m_picture->rect(), 0xFF000000 | colour);
    // A banner of the default type is only ground and cross.
    if (banner.type != NotificationVO::TYPE_DEFAULT) {
        const int iconY = Config::MARGIN() + Config::APPLE_TOP_OFFSET();
        if (banner.hasIcon)
            drawIcon(banner, iconY);
        drawText(banner, iconY);
    }
    drawCloseIcon();
    return m_picture;
}

std::shared_ptr<ImageBitmapData> BannerPlane::copy() const
{
    const auto bitmap
        = make<ImageBitmapData>("InnerNotificationManager.leaving", m_picture->width(), m_picture->height());
    bitmap->copyPixels(*m_picture, m_picture->rect(), {0, 0});
    return bitmap;
}

void BannerPlane::put(const std::shared_ptr<ImageBitmapData>& part, int x, int y)
{
    m_picture->draw(*part, {.matrix = Matrix::translation(x, y)});
}

void BannerPlane::drawIcon(const NotificationVO& banner, int y)
{
    const int size = iconSize();
    const bool isFile = banner.type == NotificationVO::TYPE_FILE;
    // A file gets the general file icon, whatever iconType says.
    put(isFile ? makeIcon(IconId::FileIconGeneral, size, size) : UI::getIconByFrame(banner.iconType, size, size),
        Config::DOUBLE_MARGIN(), y);
}

void BannerPlane::drawText(const NotificationVO& banner, int iconY)
{
    const int margin = Config::DOUBLE_MARGIN();
    const int x = banner.hasIcon ? iconSize() + 2 * margin : margin;
    // With a picture 400 wide, an icon of 46, a margin of 20 and a cross of 26, the words run from
    // 86 to 354. Where the icon and the cross leave no room, they are dropped.
    const int width = closeIconX() - x;
    if (width <= 0)
        return;
    const auto text = UI::renderText({
        .text = banner.message,
        .width = double(width),
        .align = Align::Left,
        .fontSize = 0.21 * Config::FINGER_SIZE(),
        .wordWrap = true,
        .textColor = banner.NOTIFICATION_TEXT_COLOR,
        .backgroundColor = banner.NOTIFICATION_BG_COLOR,
    });
    if (!text)
        return;
    // Of a text that is too long, the first lines are seen.
    put(text, x, std::max(Config::APPLE_TOP_OFFSET(), int(iconY + (iconSize() - text->height()) / 2.0)));
    // Its pixels are in the plane by now.
    text->dispose();
}

int BannerPlane::closeIconX() const
{
    return m_picture->width() - Config::FINGER_SIZE_DOT_35() - Config::DOUBLE_MARGIN();
}

void BannerPlane::drawCloseIcon()
{
    const int size = Config::FINGER_SIZE_DOT_35();
    // Centred in what is below the top offset: a height of 130, an offset of 20 and a size of 30
    // give 60, with 40 free above the cross and 40 below.
    put(makeIcon(IconId::CloseIconThin, size, size), closeIconX(), (height() - size + Config::APPLE_TOP_OFFSET()) / 2);
}
