/*
 * Checks how much room a sticker takes when it is known, unknown or forwarded. Each test draws one
 * element several times with different messages, so leftovers of the earlier message would show up
 * as a wrong width or a stale caption.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererSticker.h"

#include "gui/list/renderers/chatMessageElements/MessageElementTest.h"

#include "Config.h"

class StickerElementTest : public MessageElementTest {
protected:
    static QJsonObject sticker(const char* idAndVersion)
    {
        return {{"type", "sticker"}, {"method", "stickerSent"}, {"title", "Sticker sent"},
            {"additionalData", idAndVersion}};
    }
};

TEST_F(StickerElementTest, stickersThatAreUnknownLeaveTheirPlaceEmpty)
{
    const int side = 3 * Config::FINGER_SIZE();
    const auto element = drawn<ChatMessageRendererSticker>(message(sticker("164,1")));
    EXPECT_EQ(element->getWidth(), side);
    // The element is still three finger sizes wide from the known sticker, so a width of 0 shows
    // that draw() takes the old size back.
    for (const char* unknown : {"9999,1", "../../flags/gb,1", ""}) {
        element->draw(message(sticker(unknown)), maxWidth, nullptr);
        EXPECT_EQ(element->getWidth(), 0) << unknown;
    }
}

TEST_F(StickerElementTest, aForwardedStickerStandsInItsFrame)
{
    const auto element = drawn<ChatMessageRendererSticker>(forwarded(ChatSystemMsgVO::write(sticker("164,1"))));
    EXPECT_TRUE(sees("Bob 1 min ago"));
    EXPECT_GT(element->getWidth(), element->getContentHeight()) << "between quotation marks";
    // The limit is 3.13 finger sizes rounded up: a finger size of 50 gives 156.5, so 157.
    EXPECT_LE(element->getContentHeight(), std::ceil(3.13 * Config::FINGER_SIZE())) << "the row cuts the rest off";
    // The same sticker without its forwarder must lose the caption with name and time.
    element->draw(message(sticker("164,1")), maxWidth, nullptr);
    frames();
    EXPECT_FALSE(sees("Bob 1 min ago"));
}
