/*
 * Checks the text bubble: its colour by kind of message, its size, and what it shows when a text
 * cannot be read. The bubble is asked directly for colour and size, while the words are looked for
 * on the stage.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererText.h"

#include "gui/list/chatMessageElements/MessageElementTest.h"
#include "langs/Lang.h"
#include "sys/auth/AuthState.h"

class TextBubbleTest : public MessageElementTest {
protected:
    TextBubbleTest() { AuthState::get().uid = "me"; }
};

TEST_F(TextBubbleTest, coloursSayWhatTheMessageIs)
{
    // Makes the text of a system message, which travels as the text of an ordinary one.
    const auto notice = [](const char* type, const char* method) {
        return ChatSystemMsgVO::write({{"type", type}, {"method", method}, {"title", "x"}});
    };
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
    const auto forwarded = message(QJsonObject {{"type", "forwarded"}, {"title", "forwardedMessage"}, {"text", "fwd"},
        {"additionalData",
            QJsonObject {{"text", Crypter::crypt("Nice", key)}, {"created", 1700000000}, {"user_name", "Bob"},
                {"user_uid", "bob"}}}});
    // The forwarded text is encrypted by itself, so it needs its own decrypt() before it can be
    // drawn.
    forwarded->systemMessageVO()->forwardVO()->decrypt(key);
    const auto element = drawn<ChatMessageRendererText>(forwarded);
    EXPECT_TRUE(sees("Nice"));
    EXPECT_TRUE(sees("Bob 1 min ago")) << texts().join('|').toStdString();
    const int framed = element->getContentHeight();

    // The same element again: neither the line with the name nor the height of the frame may stay
    // behind.
    element->draw(message({.text = "Short"}), maxWidth, nullptr);
    frames();
    EXPECT_FALSE(sees("Bob 1 min ago"));
    EXPECT_LT(element->getContentHeight(), framed);
    EXPECT_LT(element->getWidth(), maxWidth / 2) << "as wide as its longest line";
}

TEST_F(TextBubbleTest, whatCannotBeReadSaysWhy)
{
    // Encrypted twice, inside with "abcdef" and outside with the common key. decrypt() gets the
    // right key but "----" for the inner layer, so a notice is shown in place of the text.
    const auto locked = make<ChatMessageVO>(
        QJsonObject {{"id", 5}, {"text", '!' + Crypter::crypt(Crypter::cryptAES("secret", "abcdef"), key)}});
    locked->decrypt(key, "----");
    drawn<ChatMessageRendererText>(locked);
    EXPECT_TRUE(sees(Lang::cryptedMessage));
}
