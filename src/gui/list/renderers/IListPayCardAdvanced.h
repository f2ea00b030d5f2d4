#pragma once

#include "gui/list/renderers/IListRenderer.h"
#include "sys/assets/IconId.h"

class PayRecord;
class Picture;
class Sprite;

// The base of rows that look like a bank card: a pattern with a glare, the number, and what else is known of the card.
class IListPayCardAdvanced : public IListRenderer {
public:
    int getHeight(ListItem& item, int width) override;
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return true; }
    void dispose() override;

    // Outside a list: the card alone, as wide as that, without the gaps around a row.
    std::shared_ptr<Node> fillWithData(const PayRecord& card, int width);

protected:
    struct Face {
        QString number {}; // as it stands; shown in groups of four
        QString title {};
        QString caption {}; // beside the date, in two lines
        QString date {};
        QString balance {};
        QString currency {};
        Rgb textColour = 0x000000;
        Rgb shadowColour = 0xE1E1E1;
        IconId pattern = IconId::BG_CARD_LIGHT;
        IconId logo = IconId::None;
        double glare = 0; // its opacity
    };

    void construct() override;
    virtual Face faceOf(const PayRecord& card) const = 0;

private:
    struct Frame {
        int width = 0;
        int gap = 0; // around the card
    };
    void draw(const Face& face, const Frame& frame);
    void addTexts(const Face& face, double left, double room);
    void addMark(const Face& face, int width);

    std::shared_ptr<Sprite> m_view {};
};
