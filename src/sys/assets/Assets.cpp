#include "sys/assets/Assets.h"

#include "platform/Application.h"
#include "platform/PictureFile.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <algorithm>
#include <vector>

namespace {
struct Kept {
    IconId picture = IconId::None;
    int tint = -1;
    std::shared_ptr<ImageBitmapData> bitmap {};
};

struct State {
    std::vector<Kept> icons {};
    std::vector<Kept> backgrounds {};
    std::shared_ptr<ImageBitmapData> keyboardSnapshot {};
};

void dropUnused();

State& state()
{
    static auto* state = [] {
        Application::onMemoryWarning().add(&dropUnused);
        return new State;
    }();
    return *state;
}

void dropUnused()
{
    for (std::vector<Kept>* list : {&state().icons, &state().backgrounds})
        std::erase_if(*list, [](const Kept& kept) { return kept.bitmap.use_count() == 1; });
}

std::shared_ptr<ImageBitmapData> load(IconId picture, int tint, bool isAsset)
{
    const auto pixels = PictureFile::load(iconFile(picture));
    if (!pixels)
        ApplicationErrors::add(QStringLiteral("Assets: no picture ") + iconName(picture));
    else if (tint > -1)
        pixels->transform(pixels->rect(), ColourTransform::tint(Rgb(tint)));
    auto bitmap = make<ImageBitmapData>(QStringLiteral("Asset.") + iconName(picture), pixels ? pixels->width() : 1,
        pixels ? pixels->height() : 1, true, 0, isAsset);
    bitmap->copyBitmapData(pixels);
    return bitmap;
}

std::shared_ptr<ImageBitmapData> keep(std::vector<Kept>& list, IconId picture, int tint, bool isAsset)
{
    std::erase_if(list, [](const Kept& kept) { return kept.bitmap->isDisposed(); });
    for (const Kept& kept : list)
        if (kept.picture == picture && kept.tint == tint)
            return kept.bitmap;
    list.push_back({picture, tint, load(picture, tint, isAsset)});
    return list.back().bitmap;
}
}

std::shared_ptr<ImageBitmapData> Assets::getAsset(IconId picture, int tint)
{
    return keep(state().icons, picture, tint, true);
}

void Assets::removeAsset(IconId picture)
{
    auto& icons = state().icons;
    const auto first
        = std::find_if(icons.begin(), icons.end(), [picture](const Kept& kept) { return kept.picture == picture; });
    if (first != icons.end())
        icons.erase(first);
}

std::shared_ptr<ImageBitmapData> Assets::getBackground(IconId picture)
{
    echo("Assets", "getBackground", " _------------------- ACCESS TO BG! -----------");
    return keep(state().backgrounds, picture, -1, false);
}

void Assets::removeBackground(const std::shared_ptr<ImageBitmapData>& bitmap)
{
    auto& backgrounds = state().backgrounds;
    const auto found
        = std::find_if(backgrounds.begin(), backgrounds.end(), [&](const Kept& kept) { return kept.bitmap == bitmap; });
    if (found == backgrounds.end())
        return;
    found->bitmap->dispose();
    backgrounds.erase(found);
}

void Assets::clearBackgrounds()
{
    for (const Kept& kept : std::exchange(state().backgrounds, {}))
        kept.bitmap->dispose();
}

std::shared_ptr<ImageBitmapData>& Assets::keyboardSnapshot() { return state().keyboardSnapshot; }

std::shared_ptr<ImageBitmapData> Assets::getKeyboardSnapshot()
{
    const auto& snapshot = state().keyboardSnapshot;
    if (!snapshot || snapshot->isDisposed())
        return nullptr;
    auto copy = make<ImageBitmapData>(QStringLiteral("Assets.keyboardSnapshot"), snapshot->width(), snapshot->height());
    copy->copyPixels(*snapshot, snapshot->rect(), {0, 0});
    return copy;
}
