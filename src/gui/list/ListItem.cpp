/*
 * Draws one row and loads its pictures. The record, height and place last as long as the row; the
 * sprite, bitmap and pictures live in one Drawn between show and hide. Both show and draw go
 * through render, which asks for pictures, paints the renderer's view into the bitmap, then asks
 * again for fields the painting added. A picture that comes later repaints the row through
 * onPicture. Parts that fade in are cut out of the bitmap into overlays and copied back when their
 * tween ends.
 */
#include "gui/list/ListItem.h"

#include "gui/list/List.h"
#include "gui/list/RecordFields.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/imageManager/ImageManager.h"

namespace {
constexpr double fadingTime = 0.6;

// What a renderer throws costs its row, not the list.
template <class Work> void withRenderer(Work work)
{
    // What the work had set before it threw stays set; measure and paint count on this for a row
    // whose renderer fails.
    try {
        work();
    } catch (const std::exception& error) {
        ApplicationErrors::add(QStringLiteral("ListItem: ") + QString::fromUtf8(error.what()));
    }
}
}

struct ListItem::Drawn {
    // A picture that was asked for; it stays empty when the load fails.
    struct Loaded {
        QString url {};
        bool wasSeen = false; // the drawing had it from the memory cache
        ImageUse image {};
    };
    // A part that comes in slowly lies above the row, cut out of it.
    struct Fading {
        QString name {};
        QRect zone {};
        std::shared_ptr<Picture> picture {};
    };

    std::shared_ptr<Sprite> view = make<Sprite>();
    std::shared_ptr<Picture> picture = make<Picture>();
    std::shared_ptr<ImageBitmapData> bitmap {};
    bool isHighlighted = false;
    // Keeps pictures that answer while the row is first being shown from painting it a second
    // time.
    bool isNew = true;
    bool isOutdated = false;
    std::vector<Loaded> pictures {};
    QHash<QString, QRect> zones {}; // that wait for a field's picture
    std::vector<Fading> fadings {};
    // Names stay here after their fade has ended, so that animateImage, called again by each
    // repaint, does not start over.
    QStringList faded {};
};

ListItem::ListItem(const std::shared_ptr<List>& list, std::shared_ptr<Object> data)
    : m_data(std::move(data))
    , m_list(list)
{
}

ListItem::~ListItem() = default;

void ListItem::dispose()
{
    // Hiding comes first, so that m_drawn is null once the list is let go: paint and imageFields
    // use the list without a check.
    hide();
    m_list.reset();
}

std::shared_ptr<Sprite> ListItem::liView() const { return m_drawn ? m_drawn->view : nullptr; }

// --- Drawing ---

void ListItem::measure(int width, Measure measure)
{
    const bool isSameWidth = std::exchange(m_width, width) == width;
    withRenderer([&] {
        IListRenderer& renderer = *list()->m_renderer;
        const auto key = renderer.heightKey(*this);
        // A renderer that gives no key has its row measured each time. With a key, the same width
        // and an equal key keep the old height and the drawing.
        if (measure == Measure::IfChanged && isSameWidth && key && key == m_heightKey)
            return;
        // Zeroed before the renderer is asked: if getHeight throws, the row takes no space and,
        // its key being stored already, is not asked again until the key or width changes or Anew
        // is given.
        m_height = 0;
        m_heightKey = key;
        outdate();
        m_height = std::max(0, renderer.getHeight(*this, m_width));
    });
}

void ListItem::outdate()
{
    if (m_drawn)
        m_drawn->isOutdated = true;
}

bool ListItem::isOutdated() const { return m_drawn && m_drawn->isOutdated; }

void ListItem::show(Sprite& box)
{
    m_drawn = std::make_unique<Drawn>();
    m_drawn->view->setY(m_y);
    m_drawn->view->addChild(m_drawn->picture);
    box.addChild(m_drawn->view);
    render(false);
}

void ListItem::hide()
{
    if (!m_drawn)
        return;
    // Moved out first, so that a late onPicture or endFading finds no drawing and returns. The
    // pointer is a shared one because the delayed lambda below does nothing but hold the pictures
    // a little longer.
    const std::shared_ptr<Drawn> drawn = std::move(m_drawn);
    for (const auto& loaded : drawn->pictures)
        if (!loaded.image)
            ImageManager::cancelLoad(loaded.url, bind<&ListItem::onPicture>(this));
    drawn->view->removeFromParent();
    if (drawn->bitmap)
        drawn->bitmap->dispose();
    // A list that is filled anew shows most of the pictures again.
    Delayed::answer(1, [drawn] {});
    m_zones = {};
    drawnWidth = -1; // so that renderers make the zones anew
    drawnHeight = -1;
}

void ListItem::draw(int width, bool highlight)
{
    if (!m_drawn || !list())
        return;
    m_width = width;
    render(highlight);
}

void ListItem::render(bool highlight)
{
    m_drawn->isOutdated = false;
    loadPictures();
    paint(highlight);
    // Cleared between the two rounds: a picture that answers at once in the second came after the
    // painting and has to repaint, unless the cache already had it.
    m_drawn->isNew = false;
    loadPictures(); // of fields that the drawing named
}

void ListItem::paint(bool highlight)
{
    const auto list = m_list.lock();
    Drawn& drawn = *m_drawn;
    drawn.isHighlighted = highlight;
    drawn.zones.clear();
    std::shared_ptr<Node> view;
    // When getView throws, view stays null and the row shows only its ground.
    withRenderer([&] { view = list->m_renderer->getView(*this, m_height, m_width, highlight); });

    const bool transparent = list->m_renderer->isTransparent();
    // The | binds tighter than the ?:, so only opaque rows get full alpha: a background of
    // 0x112233 gives 0xFF112233.
    const Argb ground = transparent ? 0 : 0xFF000000 | list->backgroundColor();
    const int width = std::max(1, m_width);
    const int height = std::max(1, m_height);
    const auto old = drawn.bitmap;
    // A repaint of the same size reuses the bitmap. Otherwise the picture gets the new one before
    // the old is disposed of.
    if (old && old->width() == width && old->height() == height && old->isTransparent() == transparent) {
        old->fill(old->rect(), ground);
    } else {
        drawn.bitmap = make<ImageBitmapData>(list->m_name + ".row", width, height, transparent, ground);
        drawn.picture->setBitmap(drawn.bitmap);
        if (old)
            old->dispose();
    }
    if (view)
        drawn.bitmap->draw(*view, {.quality = Quality::High}); // the stage itself is painted coarsely
    cutFading();
}

// --- Pictures ---

QStringList ListItem::imageFields() const
{
    QStringList fields = m_list.lock()->m_imageFields;
    if (m_ownFields)
        fields += *m_ownFields;
    return fields;
}

QString ListItem::addressIn(const QString& field) const { return m_data ? recordField(*m_data, field) : QString(); }

void ListItem::addImageFieldForLoading(const QString& field)
{
    const auto list = m_list.lock();
    // An empty address that is not null still adds the field; loadPictures passes over it until
    // the record has one.
    if (!list || addressIn(field).isNull() || imageFields().contains(field))
        return;
    if (!m_ownFields)
        m_ownFields = std::make_unique<QStringList>();
    m_ownFields->append(field);
}

std::shared_ptr<ImageBitmapData> ListItem::getLoadedImage(const QString& field) const
{
    const QString url = addressIn(field);
    if (url.isEmpty())
        return nullptr;
    if (m_drawn) {
        for (const auto& loaded : m_drawn->pictures)
            if (loaded.url == url && loaded.image)
                return loaded.image.bitmap();
    }
    return ImageManager::getImageFromCache(url);
}

void ListItem::loadPictures()
{
    QStringList wanted;
    for (const QString& field : imageFields())
        if (const QString url = addressIn(field); !url.isEmpty() && !wanted.contains(url))
            wanted.append(url);

    auto& pictures = m_drawn->pictures;
    // Compares by address. With a and b held and b and c wanted, b stays and leaves the wanted
    // list, a is dropped and its load cancelled if unfinished, and c remains to be asked for.
    for (auto it = pictures.begin(); it != pictures.end();) {
        if (wanted.removeOne(it->url)) {
            ++it;
            continue;
        }
        if (!it->image)
            ImageManager::cancelLoad(it->url, bind<&ListItem::onPicture>(this));
        it = pictures.erase(it);
    }
    // All entries must exist before the first request, as onPicture may run inside loadImage and
    // looks its entry up by address.
    for (const QString& url : wanted)
        pictures.push_back({url, ImageManager::getImageFromCache(url) != nullptr, {}});
    for (const QString& url : wanted)
        ImageManager::loadImage(url, bind<&ListItem::onPicture>(this)); // may answer at once
}

void ListItem::onPicture(const QString& url, ImageUse& picture, bool success)
{
    // A failed load keeps its empty entry, so the address is not asked for again while the row
    // stays drawn and wants it.
    if (!m_drawn || !success)
        return;
    auto& pictures = m_drawn->pictures;
    const auto loaded = std::ranges::find(pictures, url, &Drawn::Loaded::url);
    if (loaded == pictures.end())
        return;
    loaded->image = std::move(picture);
    // The first drawing is still to come, or had the picture.
    if (m_drawn->isNew || loaded->wasSeen)
        return;
    QStringList fields;
    for (const QString& field : imageFields())
        if (addressIn(field) == url)
            fields.append(field);
    if (fields.isEmpty())
        return; // the record has another picture by now; the next drawing asks for it
    const auto list = m_list.lock();
    const auto zones = m_drawn->zones;
    // Begun before the painting, which clears the zones and whose cutFading fills the new
    // overlays.
    for (const QString& field : fields)
        if (zones.contains(field) && list->m_fadingFields.contains(field))
            beginFading(field, zones[field]);
    paint(m_drawn->isHighlighted);
}

// --- Fading in ---

void ListItem::setAnimatedZone(const QString& field, const QRect& zone)
{
    if (m_drawn)
        m_drawn->zones.insert(field, zone);
}

void ListItem::animateImage(const QString& name, const QRect& zone)
{
    if (m_drawn && !m_drawn->faded.contains(name))
        beginFading(name, zone);
}

void ListItem::beginFading(const QString& name, const QRect& zone)
{
    m_drawn->faded.append(name);
    const auto picture = make<Picture>();
    picture->setAlpha(0);
    m_drawn->view->addChild(picture);
    m_drawn->fadings.push_back({name, zone, picture});
    Tween::to(picture, {.time = fadingTime, .alpha = 1, .onEnd = bound(this, [this, name] { endFading(name); })});
}

void ListItem::cutFading()
{
    ImageBitmapData& bitmap = *m_drawn->bitmap;
    for (auto& fading : m_drawn->fadings) {
        // Clipped to the row: a zone at x 280, 40 wide, in a row 300 wide gives a part 20 wide.
        const QRect zone = fading.zone & bitmap.rect();
        if (zone.isEmpty())
            continue;
        const auto part = make<Pixels>(zone.width(), zone.height(), bitmap.isTransparent());
        part->copyPixels(bitmap, zone, {0, 0});
        fading.picture->setBitmap(part);
        fading.picture->setPosition(zone.x(), zone.y());
        // Emptied after the copy, so that the part fades in over the plain ground and not over
        // itself.
        bitmap.fill(zone, bitmap.isTransparent() ? 0 : 0xFF000000 | m_list.lock()->backgroundColor());
    }
}

void ListItem::endFading(const QString& name)
{
    if (!m_drawn)
        return;
    auto& fadings = m_drawn->fadings;
    const auto fading = std::ranges::find(fadings, name, &Drawn::Fading::name);
    if (fading == fadings.end())
        return;
    // Without this copy the ground would show where the overlay was. There is no part if the zone
    // never lay within the row.
    if (const auto& part = fading->picture->bitmap())
        m_drawn->bitmap->copyPixels(*part, part->rect(), {int(fading->picture->x()), int(fading->picture->y())});
    fading->picture->removeFromParent();
    fadings.erase(fading);
}

// --- What lasts ---

void ListItem::setLastHitZone(const std::optional<HitZoneData>& zone)
{
    m_lastZone = zone ? std::make_unique<HitZoneData>(*zone) : nullptr;
}

std::optional<HitZoneData> ListItem::getLastHitZoneObject()
{
    // Both ways of reading empty the same field, so whichever comes first gets the zone and the
    // next gets nothing.
    const auto zone = std::exchange(m_lastZone, nullptr);
    return zone ? std::optional(*zone) : std::nullopt;
}

QString ListItem::getLastHitZone()
{
    const auto zone = getLastHitZoneObject();
    return zone ? zone->type : QString();
}
