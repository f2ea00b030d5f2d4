#pragma once

#include "data/HitZoneData.h"
#include "platform/Sprite.h"

#include <QStringList>
#include <any>
#include <optional>
#include <vector>

class ImageBitmapData;
class ImageUse;
class List;

// A row of a list. It has pixels, tap zones and pictures only while it is on show or near.
class ListItem : public Object {
public:
    ListItem(const std::shared_ptr<List>& list, std::shared_ptr<Object> data);
    ~ListItem() override;

    const std::shared_ptr<Object>& data() const { return m_data; }
    // Null when the record is of another kind.
    template <class Record> std::shared_ptr<Record> dataAs() const { return std::dynamic_pointer_cast<Record>(m_data); }
    int num() const { return m_num; }
    std::shared_ptr<List> list() const { return m_list.lock(); } // null once another row has taken its place
    int y() const { return m_y; }
    int width() const { return m_width; }
    int height() const { return m_height; }
    // Null while the row is not drawn; visible while it is on show.
    std::shared_ptr<Sprite> liView() const;

    // --- For renderers ---
    // In the order in which they are tried. They last as long as the drawing.
    std::vector<HitZoneData>& getHitZones() { return m_zones; }
    void setHitZones(std::vector<HitZoneData> zones) { m_zones = std::move(zones); }
    // The row loads the picture whose address is in this field of its record, and is drawn again when it comes.
    void addImageFieldForLoading(const QString& field);
    // Null until it has come.
    std::shared_ptr<ImageBitmapData> getLoadedImage(const QString& field) const;
    // Fades that part of the row in when the field's picture comes, if the list was told to fade this field.
    void setAnimatedZone(const QString& field, const QRect& zone);
    // Fades it in with the next drawing; once for each name while the row is on show.
    void animateImage(const QString& name, const QRect& zone);
    // A record of the renderer's own, made by the first call. It lasts as long as the row, as do the four below, and
    // stays with a row that keeps its height.
    template <class Record> Record& getCustomData()
    {
        if (!std::any_cast<Record>(&m_custom))
            m_custom.emplace<Record>();
        return *std::any_cast<Record>(&m_custom);
    }

    bool drawTime = false; // the row is to show its time
    int drawnWidth = -1; // of the last drawing; -1: measure anew
    int drawnHeight = -1;
    int elementYPosition = 0; // the gap at the top, where a renderer wants to keep it

    // --- For who hears of a tap: reading forgets it ---
    QString getLastHitZone(); // its type; null when the tap hit no zone
    std::optional<HitZoneData> getLastHitZoneObject();
    void setLastHitZone(const std::optional<HitZoneData>& zone);

    // Draws the row now, if it is on show.
    void draw(int width, bool highlight = false);
    void dispose();

private:
    friend class List;

    struct Drawn;

    // For the list
    void place(int y) { m_y = y; }
    enum class Measure { IfChanged, Anew };
    void measure(int width, Measure measure = Measure::IfChanged);
    bool isMeasuredFor(int width) const { return m_heightKey && m_width == width; }
    void outdate(); // is drawn anew when it is seen next
    bool isOutdated() const;
    void show(Sprite& box);
    void hide(); // lets go of all that only a row on show needs

    void render(bool highlight);
    void paint(bool highlight);
    QStringList imageFields() const;
    QString addressIn(const QString& field) const;
    void loadPictures();
    void onPicture(const QString& url, ImageUse& picture, bool success);
    void beginFading(const QString& name, const QRect& zone);
    void cutFading();
    void endFading(const QString& name);

    std::shared_ptr<Object> m_data;
    std::weak_ptr<List> m_list;
    int m_num = 0;
    int m_y = 0;
    int m_width = 0;
    int m_height = 0;
    std::optional<std::size_t> m_heightKey {}; // of the last measuring
    std::vector<HitZoneData> m_zones {};
    std::unique_ptr<HitZoneData> m_lastZone {};
    std::any m_custom {};
    std::unique_ptr<QStringList> m_ownFields {}; // that the renderer added
    std::unique_ptr<Drawn> m_drawn {};
};
