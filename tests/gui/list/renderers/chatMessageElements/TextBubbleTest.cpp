/*
 * Draws text bubbles and checks their colour, size and words. Colour depends on the sender, on the
 * sign of the id and on the kind of system notice. Messages that a bubble cannot show as they are,
 * such as locked texts and forwarded cards, are expected to appear as a phrase from Lang.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererText.h"

#include "gui/list/renderers/chatMessageElements/MessageElementTest.h"
#include "gui/list/renderers/chatMessageElements/MessageType.h"
#include "langs/Lang.h"
#include "sys/auth/AuthState.h"

class TextBubbleTest : public MessageElementTest {
protected:
    // Makes "me" the signed-in user, so a message from "me" is his own and one from the default
    // sender "anna" is somebody else's.
    TextBubbleTest() { AuthState::get().uid = "me"; }
};

TEST_F(TextBubbleTest, coloursSayWhatTheMessageIs)
{
    const auto notice = [](const char* type, const char* method) {
        return ChatSystemMsgVO::write({{"type", type}, {"method", method}, {"title", "x"}});
    };
    // The first three rows differ in one thing at a time: the negative id alone turns the green
    // paler, and the other sender alone turns the bubble white.
    const std::tuple<Words, Rgb> cases[] {
        {{.text = "Hi", .sender = "me"}, 0x77C043},
        {{.text = "Hi", .id = -5, .sender = "me"}, 0x97CE9C},
        {{.text = "Hi"}, 0xFFFFFF},
        {{.text = notice("ravlo", "satisfy"), .sender = "me"}, 0x0889EC},
        {{.text = notice("Complain", "stop")}, 0xCD3F43},
    };
    for (const auto& [words, colour] : cases)
        EXPECT_EQ(drawn<ChatMessageRendererText>(message(words))->getBackColor(), colour) << words.text.toStdString();
}

TEST_F(TextBubbleTest, oneStampServesAllMessages)
{
    const auto element = drawn<ChatMessageRendererText>(forwarded("Nice"));
    EXPECT_TRUE(sees("Nice"));
    EXPECT_TRUE(sees("Bob 1 min ago")) << texts().join('|').toStdString();
    const int framed = element->getContentHeight();

    // Draws over the forwarded message in the same element, so its caption, height and width must
    // all be worked out anew. The short text has to stay below 200 of the 400 allowed.
    element->draw(message({.text = "Short"}), maxWidth, nullptr);
    frames();
    EXPECT_FALSE(sees("Bob 1 min ago"));
    EXPECT_LT(element->getContentHeight(), framed);
    EXPECT_LT(element->getWidth(), maxWidth / 2) << "as wide as its longest line";
}

TEST_F(TextBubbleTest, whatCannotBeReadSaysWhy)
{
    // Two layers of cipher: the inner one uses "abcdef", the outer one the chat key. Decrypting
    // with the right key but with "----" as the second secret opens only the outer layer, so the
    // bubble has to show the notice instead of the text.
    const auto locked = make<ChatMessageVO>(
        QJsonObject {{"id", 5}, {"text", '!' + Crypter::crypt(Crypter::cryptAES("secret", "abcdef"), key)}});
    locked->decrypt(key, "----");
    drawn<ChatMessageRendererText>(locked);
    EXPECT_TRUE(sees(Lang::cryptedMessage));
}

// Their own elements would draw them from the message around them: an unknown giver of one euro.
TEST_F(TextBubbleTest, forwardedCardsAreNamedNotDrawn)
{
    using Payload = ChatSystemMsgVO;
    for (const auto& [type, words] : {std::pair {Payload::TYPE_GIFT, Lang::giftSent},
             {Payload::TYPE_VOICE, Lang::sentVoiceMessage}, {Payload::TYPE_MONEY, Lang::moneyTransfer}}) {
        const auto message = forwarded(Payload::write({{"type", type}}));
        // The type of the forwarded payload must not choose the element: even a forwarded gift
        // counts as Text.
        EXPECT_EQ(messageTypeOf(*message), MessageType::Text) << type;
        const auto element = drawn<ChatMessageRendererText>(message);
        EXPECT_TRUE(sees(words)) << type;
        // The stage would keep the element, and its words could then be found in the next round.
        element->removeFromParent();
    }
}
