/*
 * Draws the cards for gifts, tips and money transfers and checks their texts, sizes and touch
 * zones. Messages are built from JSON by the helpers, and one element is often drawn again with
 * another message, so that anything left from the former one shows up.
 */
#include "gui/list/chatMessageElements/MessageElementTest.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererGift.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererMoney.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererTipsWinner.h"

#include "Config.h"
#include "sys/auth/AuthState.h"
#include "type/HitZoneType.h"

class CardsTest : public MessageElementTest {
protected:
    // A message sent by "me" is the reader's own. The gift card chooses its words by this.
    CardsTest() { AuthState::get().uid = "me"; }

    static std::shared_ptr<ChatMessageVO> gift(const QJsonObject& data, const QString& sender)
    {
        return message(QJsonObject {{"type", "gift"}, {"method", "giftSent"}, {"additionalData", data}}, sender);
    }
    static std::shared_ptr<ChatMessageVO> money(const QJsonObject& data)
    {
        return message(QJsonObject {{"type", "money"}, {"method", "moneyTransfer"}, {"additionalData", data}});
    }

    static std::vector<HitZoneData> zonesOf(IMessageRenderer& element)
    {
        // Zones are told in the coordinates of whatever holds the element, so the place must be
        // part of them. The zone put in first must survive: elements add to the list and do not
        // replace it.
        element.setPosition(30, 40);
        std::vector<HitZoneData> zones {{.type = "av"}};
        element.updateHitzones(zones);
        return zones;
    }
};

TEST_F(CardsTest, aGiftSpeaksToGiverAndReceiver)
{
    const QJsonObject data {
        {"type", 5}, {"customValue", 12.5}, {"currency", "USD"}, {"comment", "Thank you"}, {"recieverSecret", true}};
    const auto element = drawn<ChatMessageRendererGift>(gift(data, "anna"));
    // Sent by "anna", so the reader is the one who receives.
    EXPECT_TRUE(sees("USD 12.5") && sees("Secret sent you praise with USD 12.5")) << texts().join('|').toStdString();
    EXPECT_TRUE(sees("Thank you") && sees("Open Payments"));
    EXPECT_EQ(element->getBackColor(), 0x8E2029u);
    const auto zones = zonesOf(*element);
    ASSERT_EQ(zones.size(), 2u);
    EXPECT_EQ(zones[1].type, HitZoneType::SHOW_GIFT_INFO);
    // The button is centred on the card, whose middle is 30 to the right of maxWidth / 2. One
    // pixel is left for rounding.
    EXPECT_NEAR(zones[1].x + zones[1].width / 2, 30 + maxWidth / 2, 1);

    element->draw(gift(data, "me"), maxWidth, nullptr);
    frames();
    EXPECT_TRUE(sees("You praised Secret with USD 12.5 from your account in Morvane Payment"));
    EXPECT_TRUE(sees("Info"));
    // The giver's card has no comment, though the data still holds it and this element showed it
    // before.
    EXPECT_FALSE(sees("Thank you"));

    element->draw(gift({{"type", 3}, {"customValue", 1}, {"currency", "EUR"}}, "anna"), maxWidth, nullptr);
    frames();
    // For type 3 the sum does not come from customValue, which is 1 here. Type 5 above did show
    // its 12.5.
    EXPECT_TRUE(sees("€25"));
}

TEST_F(CardsTest, tipsNameTheWinnerAndThePrize)
{
    // The name is itself a placeholder. Filling the text in a second pass would put the prize
    // where the name stands.
    const auto element = drawn<ChatMessageRendererTipsWinner>(
        message(QJsonObject {{"type", "chatSystem"}, {"method", "methodTipsPaid"},
            {"additionalData",
                QJsonObject {{"type", 7}, {"customValue", 10}, {"currency", "USD"},
                    {"user", QJsonObject {{"uid", "u2001"}, {"avatar", ""}, {"name", "%@"}}}}}}));
    EXPECT_TRUE(sees("USD 10"));
    EXPECT_TRUE(sees("%@ is the winner in this contest!")) << "a name is never taken for the place of the prize";
    EXPECT_TRUE(sees("Show results"));
    const auto zones = zonesOf(*element);
    ASSERT_EQ(zones.size(), 2u);
    EXPECT_EQ(zones[1].type, HitZoneType::SHOW_REACTIONS);
}

TEST_F(CardsTest, moneyKeepsToItsPlaceWhateverTheSenderWrote)
{
    // The least height of the card, reached with two short lines as well as with no content at
    // all.
    const int lowest = int(1.2 * Config::FINGER_SIZE());
    const auto element = drawn<ChatMessageRendererMoney>(money({{"amount", 12.5}, {"currency", "EUR"}}));
    EXPECT_TRUE(sees("Money transfer") && sees("12.5 EUR"));
    EXPECT_EQ(element->getContentHeight(), lowest);
    const int narrow = element->getWidth();

    // A huge sum and a comment of 50000 characters. The card may grow, but not past maxWidth in
    // width or 6 fingers in height.
    element->draw(money({{"amount", 1e300}, {"currency", "EUR"}, {"comment", QString("For lunch ").repeated(5000)}}),
        maxWidth, nullptr);
    EXPECT_GT(element->getWidth(), narrow);
    EXPECT_LE(element->getWidth(), maxWidth);
    EXPECT_LT(element->getContentHeight(), 6 * Config::FINGER_SIZE());

    element->draw(message(QJsonObject {{"type", "money"}, {"method", "other"}}), maxWidth, nullptr);
    frames();
    EXPECT_EQ(element->getContentHeight(), lowest);
    // A method it does not know leaves the card empty, without the texts of the transfer drawn
    // before.
    EXPECT_FALSE(sees("Money transfer"));
}
