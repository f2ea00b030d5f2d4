#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererBase.h"
#include "platform/TextField.h"
#include "sys/assets/IconId.h"
#include "sys/theme/AppTheme.h"

#include <QSize>

// An element made of boxes, icons and lines, which one function lays out from top to bottom: for measuring it only
// counts, for drawing the same calls put the parts there.
class ChatMessageRendererCard : public ChatMessageRendererBase {
public:
    int getHeight(const Message& message, int maxWidth, ListItem& item) final;
    void draw(const Message& message, int maxWidth, ListItem* item) final;
    int getWidth() const override { return m_size.width(); }
    int getContentHeight() const override { return m_size.height(); }
    void updateHitzones(std::vector<HitZoneData>& zones) const override;

protected:
    // Gives the size. `item` is null outside a list.
    virtual QSize layOut(const Message& message, int maxWidth, ListItem* item) = 0;
    bool paints() const { return m_paints; } // false while only the size is wanted

    void construct() override;
    void add(const std::shared_ptr<Node>& part, QPointF place);
    void addBelow(const std::shared_ptr<Node>& part); // all the others, at the origin

    void moveParts(QPointF place); // all of them, with their zones

    struct Icon {
        IconId id = IconId::None;
        int side = 0; // it fits the square, and stands in its middle
        std::optional<Rgb> colour {};
        double alpha = 1;
    };
    void addIcon(const Icon& icon, QPointF place);

    struct Box {
        QRectF place {};
        Rgb colour = AppTheme::WHITE;
        double corner = 0; // the whole ellipse, as for Graphics::drawRoundRect
        double alpha = 1;
        std::optional<Rgb> outline {};
    };
    void addBox(const Box& box);

    // Of one text; apps write a tenth of it. Emoji take a hundred times as long to lay out as letters.
    static constexpr int longestWords = 2000;
    struct Line {
        QString text {};
        double size = 0.26; // fingers
        Rgb colour = AppTheme::WHITE;
        int wrapWidth = 0; // 0: one line
        Align align = Align::Left;
    };
    static std::shared_ptr<TextField> makeLine(const Line& line);
    // No more than so many of a wrapped text; `dots`: the last one then says that there is more.
    static void keepLines(TextField& field, int lines, bool dots);
    // Gives its height.
    int addLine(const Line& line, QPointF place);

    // In the element. The first that holds the tap counts.
    void addZone(const HitZoneData& zone) { m_zones.push_back(zone); }
    static HitZoneData zone(const QString& type, const QRectF& box);

private:
    void run(const Message& message, int maxWidth, ListItem* item, bool paints);

    std::shared_ptr<Sprite> m_parts {};
    std::vector<HitZoneData> m_zones {};
    QSize m_size {};
    bool m_paints = false;
};
