/*
 * Draws a row of dots, one for each page, with a highlight dot above them. To change the page, the
 * highlight fades out, jumps while unseen and fades in again. setData comes before select, which
 * ignores pages it does not know.
 */
#include "gui/components/PageSelector.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"

namespace {
constexpr Rgb selectedYellow = 0xFFDE00;
constexpr Rgb lightGrey = 0xE3E7EA;
constexpr double fadeTime = 0.1;

int itemWidth() { return Config::fingers(0.36); }
int circleRadius() { return Config::fingers(0.08); }

std::shared_ptr<Picture> dots(const QString& name, int count, Rgb colour, double radius)
{
    const auto bitmap = make<ImageBitmapData>(name, count * itemWidth(), itemWidth());
    const auto drawing = make<Sprite>();
    drawing->graphics().beginFill(colour);
    // Each dot sits in the middle of its cell: cells 36 wide give centres at 18, 54 and 90.
    for (int i = 0; i < count; ++i)
        drawing->graphics().drawCircle(int(itemWidth() * (i + 0.5)), itemWidth() / 2, radius);
    bitmap->draw(*drawing, {.quality = Quality::High});
    return make<Picture>(bitmap);
}
}

PageSelector::PageSelector(std::optional<Rgb> selectedColor, std::optional<Rgb> backColor, double selectedSize)
    : m_selectedColor(selectedColor.value_or(selectedYellow))
    , m_color(backColor.value_or(lightGrey))
    , m_selectedSize(selectedSize)
{
}

void PageSelector::setData(const QStringList& pages)
{
    dispose();
    m_pages = pages;
    if (pages.isEmpty())
        return;
    addChild(dots(QStringLiteral("PageSelector.items"), int(pages.size()), m_color, circleRadius()));
    m_highlight
        = dots(QStringLiteral("PageSelector.selectedItem"), 1, m_selectedColor, circleRadius() * m_selectedSize);
    addChild(m_highlight);
    select(pages.first());
}

void PageSelector::select(const QString& page)
{
    // If a page is listed twice, the last one is marked.
    const int index = int(m_pages.lastIndexOf(page));
    if (index < 0)
        return;
    m_selectedIndex = index;
    Tween::stop(m_highlight.get());
    Tween::to(m_highlight, {.time = fadeTime, .alpha = 0, .onEnd = bind<&PageSelector::onFaded>(this)});
    // The delay equals the first fade's time, so this one starts when the highlight is gone and
    // onFaded moves it. With cells of 36, index 2 puts it at 72.
    Tween::to(m_highlight, {.time = fadeTime, .delay = fadeTime, .alpha = 1});
}

void PageSelector::onFaded()
{
    if (m_highlight)
        m_highlight->setX(itemWidth() * m_selectedIndex);
}

void PageSelector::dispose()
{
    // The fades must stop while m_highlight still points to their target.
    Tween::stop(m_highlight.get());
    m_highlight = nullptr;
    m_pages.clear();
    // The loop relies on destroy taking the child out of this sprite.
    while (childCount() > 0)
        UI::destroy(childAt(0));
}
