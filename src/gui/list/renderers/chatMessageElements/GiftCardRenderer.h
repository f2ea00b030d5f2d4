#pragma once

#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

class GiftData;
class TextField;

// What a card leaves between its parts, in fingers.
struct GiftCardLook {
    double top = 0; // above the card
    double titleGap = 0;
    double sentenceSize = 0;
    double sentenceGap = 0;
    double buttonGap = 0;
    double buttonGapUnderComment = 0;
    double bottomGap = 0; // under the button
    double bottomGapUnderSentence = 0; // where there is none
    double pictureSide = 0;
    double pictureTurn = 0; // degrees
    double pictureTint = 0.4; // how much of the ground's colour it takes
    double pictureHeightInside = 1; // the part of it that is above the card's lower edge
};

// A rounded card in the two colours of a gift, under confetti and the gift's picture: the amount, a sentence, perhaps
// a comment and a button.
class GiftCardRenderer : public IMessageRenderer {
public:
    explicit GiftCardRenderer(const GiftCardLook& look)
        : m_look(look)
    {
    }

    int getHeight(const Message& message, int maxWidth, ListItem& item) override;
    void draw(const Message& message, int maxWidth, ListItem* item) override;
    int getWidth() const override { return m_width; }
    int getContentHeight() const override { return m_bottom; }
    Rgb getBackColor() const override;
    void updateHitzones(std::vector<HitZoneData>& zones) const override;

protected:
    struct Words {
        QString sentence {};
        QString comment {};
        QString button {}; // none without a label
    };

    void construct() override;

    virtual Words wordsOf(const ChatMessageVO& message, const GiftData& gift) const = 0;
    virtual QString buttonZone() const = 0;
    static QString currencyMark(const GiftData& gift); // "€", or "USD "

private:
    void layOut(const ChatMessageVO& message, int maxWidth);
    double layOutComment(const QString& comment, double top);
    double layOutButton(const QString& label, double top);
    void drawCard();

    const GiftCardLook m_look;
    std::shared_ptr<Sprite> m_button {};
    std::shared_ptr<TextField> m_title {};
    std::shared_ptr<TextField> m_sentence {};
    std::shared_ptr<TextField> m_comment {};
    std::shared_ptr<TextField> m_label {};
    int m_giftType = -1; // of the message laid out last
    int m_width = 0;
    int m_bottom = 0;
};
