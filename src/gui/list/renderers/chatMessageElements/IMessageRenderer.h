#pragma once

#include "data/HitZoneData.h"
#include "platform/Sprite.h"
#include "vo/AnimatedZoneVO.h"

#include <optional>
#include <vector>

class ChatMessageVO;
class ListItem;

// Draws the body of one kind of message: its bubble and what is in it. The row owns one of each kind and uses it as
// a stamp for all messages of that kind, so each drawing sets everything anew, and rows may be measured between the
// measuring and the drawing of another.
class IMessageRenderer : public Sprite {
public:
    using Message = std::shared_ptr<ChatMessageVO>;

    // Lays out by numbers alone: a list measures thousands before it shows one. No picture, no bitmap.
    virtual int getHeight(const Message& message, int maxWidth, ListItem& item) = 0;
    // `item` is null where the element is drawn outside a list.
    virtual void draw(const Message& message, int maxWidth, ListItem* item) = 0;

    // --- Of the message drawn last ---
    virtual int getWidth() const = 0;
    virtual int getContentHeight() const = 0; // tail, avatar and delivery mark stand at its bottom
    virtual int getCustomContentHeight() const { return 0; } // above 0: where avatar and tail stand instead
    virtual Rgb getBackColor() const = 0; // of the bubble, and so of its tail
    virtual std::optional<AnimatedZoneVO> animatedZone() const { return {}; }
    virtual bool isReadyToDisplay() const { return true; } // without it the row draws no tail
    // Into the row's own list, in row coordinates; called once the row has placed the element.
    virtual void updateHitzones(std::vector<HitZoneData>&) const {}

    // The unit of the gaps around the row; 0 glues it to the one above.
    virtual int getSmallGap(const ListItem* item) const;

    // For words on the ground of the row's list, else on the open chat's background; none while nobody knows how bright
    // that is.
    static std::optional<Rgb> colourOnBackground(const ListItem* item);

    static constexpr int tallest = 8000; // what is below that is never seen

protected:
    // More than the highest row can show. Senders set no limit, and a million letters take a minute to lay out.
    static constexpr int longestText = 40000;
    static constexpr int longestCurrency = 8;
};
