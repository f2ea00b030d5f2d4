#include "sys/assets/makeIcon.h"

#include "platform/Application.h"
#include "platform/PictureFile.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <map>
#include <tuple>

namespace {
// Icon, width, height and colour.
using IconKey = std::tuple<IconId, int, int, int>;
std::map<IconKey, std::shared_ptr<ImageBitmapData>>* icons = nullptr;

void dropUnused()
{
    std::erase_if(*icons, [](const auto& entry) { return entry.second.use_count() == 1; });
}

QSize boxOf(int width, int height) { return QSize(width, height).expandedTo({1, 1}); }

std::shared_ptr<Pixels> checked(IconId id, std::shared_ptr<Pixels> picture)
{
    if (!picture)
        ApplicationErrors::add(QStringLiteral("makeIcon: no picture ") + iconName(id));
    return picture ? picture : make<Pixels>(1, 1);
}

std::shared_ptr<ImageBitmapData> ownBitmap(IconId id, std::shared_ptr<Pixels> picture)
{
    return make<ImageBitmapData>(QStringLiteral("drawIcon.") + iconName(id), checked(id, std::move(picture)));
}

std::shared_ptr<ImageBitmapData> drawn(IconId id, int width, int height, int colour)
{
    const auto picture = checked(id, PictureFile::draw(iconFile(id), boxOf(width, height)));
    const QSize size = picture->rect().size();
    auto icon
        = make<ImageBitmapData>(QStringLiteral("makeIcon.") + iconName(id), size.width(), size.height(), true, 0, true);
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
    if (!icons) {
        icons = new std::map<IconKey, std::shared_ptr<ImageBitmapData>>;
        Application::onMemoryWarning().add(&dropUnused);
    }
    const int tint = colour ? int(*colour & 0xFFFFFF) : iconColour(id);
    auto& icon = (*icons)[{id, width, height, tint}];
    if (!icon || icon->isDisposed())
        icon = drawn(id, width, height, tint);
    return icon;
}

std::shared_ptr<ImageBitmapData> drawIcon(IconId id, int width, int height, bool covers)
{
    return ownBitmap(id, PictureFile::draw(iconFile(id), boxOf(width, height), covers));
}

std::function<std::shared_ptr<ImageBitmapData>()> beginIcon(IconId id, QSize box, bool covers)
{
    return [id, picture = PictureFile::begin(iconFile(id), box.expandedTo({1, 1}), covers)] {
        return ownBitmap(id, picture());
    };
}
