#include "sys/assets/makeIcon.h"

#include "platform/PictureFile.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <map>
#include <tuple>

namespace {
std::shared_ptr<ImageBitmapData> drawn(IconId id, int width, int height, int colour)
{
    const auto picture = PictureFile::draw(iconFile(id), QSize(width, height).expandedTo({1, 1}));
    if (!picture)
        ApplicationErrors::add(QStringLiteral("makeIcon: no picture ") + iconName(id));
    const QSize size = picture ? picture->rect().size() : QSize(1, 1);
    auto icon
        = make<ImageBitmapData>(QStringLiteral("makeIcon.") + iconName(id), size.width(), size.height(), true, 0, true);
    if (!picture)
        return icon;
    if (isRoundIcon(id)) {
        const auto disc = make<Sprite>();
        disc->graphics().beginBitmapFill(picture, {}, false, true);
        disc->graphics().drawEllipse(0, 0, size.width(), size.height());
        icon->draw(*disc, {.quality = Quality::High});
    } else {
        icon->copyPixels(*picture, picture->rect(), {0, 0});
    }
    if (colour >= 0)
        icon->transform(icon->rect(), ColourTransform::tint(Rgb(colour)));
    return icon;
}
}

std::shared_ptr<ImageBitmapData> makeIcon(IconId id, int width, int height, std::optional<Rgb> colour)
{
    static auto* icons = new std::map<std::tuple<IconId, int, int, int>, std::shared_ptr<ImageBitmapData>>;
    const int tint = colour ? int(*colour & 0xFFFFFF) : iconColour(id);
    auto& icon = (*icons)[{id, width, height, tint}];
    if (!icon || icon->isDisposed())
        icon = drawn(id, width, height, tint);
    return icon;
}
