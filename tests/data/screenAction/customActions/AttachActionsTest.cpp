/*
 * Checks two actions of the chat's attach menu against a running app. The gifts action is judged
 * by which screen or panel it asks for, the puzzle action by the message that ends up in the chat
 * and by the pixels of its two pictures. Listeners on the app's signals write into variables of
 * this namespace, which the tests then read, so a listener must be added before the action runs.
 */
#include "data/screenAction/customActions/CreatePuzzleAction.h"
#include "screens/actions/OpenGiftsAction.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "support/AppTest.h"
#include "sys/Gifts.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "type/Screens.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/PuzzleMessageVO.h"

namespace {
// Shared by both listeners, so it holds whichever came last, a panel or a screen.
QString opened;
void notePanel(const QString& panel) { opened = panel; }
void noteScreen(const ScreenClass* screen) { opened = screen->name(); }

std::shared_ptr<PuzzleDialogData> composer;
void noteDialog(const ScreenClass*, const std::shared_ptr<ScreenData>& data)
{
    // Null when the dialog carries other data, which the test then reports.
    composer = std::dynamic_pointer_cast<PuzzleDialogData>(data);
}

ImageUse loaded;
void keepLoaded(const QString&, ImageUse& picture) { loaded = std::move(picture); }

class OpenGiftsActionTest : public StageTest {
protected:
    QString tapped()
    {
        opened = "";
        make<OpenGiftsAction>()->execute();
        // Waits half a second at most, so an empty answer means that nothing was opened.
        untilTrue([] { return !opened.isEmpty(); }, 0.5);
        return opened;
    }
};

class CreatePuzzleActionTest : public AppTest {
protected:
    // From black on the left to white on the right, as it lies at the server.
    int greyAt(const QString& url, double part)
    {
        // Without this the wait below would end at once on the picture of the previous call.
        loaded.release();
        ImageManager::loadImage(url, &keepLoaded);
        EXPECT_TRUE(untilTrue([] { return bool(loaded); }));
        const auto picture = loaded.bitmap();
        // In a grey pixel the channels are equal, so the lowest byte is enough. Without a picture
        // it is -1.
        return picture ? int(picture->pixel(int(picture->width() * part), 50) & 0xFF) : -1;
    }
};
}

TEST_F(OpenGiftsActionTest, theTutorialComesOnce)
{
    ChatInputAndroid::S_ATTACH.add(&notePanel);
    // What nobody can show does not count as seen.
    EXPECT_EQ(tapped(), "");
    ServiceScreenManager::S_SHOW.add(&noteScreen);
    EXPECT_EQ(tapped(), "GiftsTutorialScreen");
    EXPECT_EQ(tapped(), "attachGift");
    // Clearing the flag in memory does not bring the tutorial back, so this needs a mark that
    // outlasts the flag.
    Gifts::tuturialShown = false; // as in the next run
    EXPECT_EQ(tapped(), "attachGift");
}

TEST_F(CreatePuzzleActionTest, onlyTheThumbIsBlurred)
{
    start();
    signIn();
    ChatManager::openChatByUserUIDs({"u2000"});
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    const auto chat = ChatManager::getCurrentChat();
    DialogManager::S_SHOW.add(&noteDialog);
    make<CreatePuzzleAction>()->execute();
    ASSERT_TRUE(composer);
    composer->amount = "5.50";
    composer->currency = "EUR";
    composer->chatUID = chat->uid();
    composer->image = make<ImageBitmapData>("PuzzleImage", 400, 400, false, 0xFFFFFFFF);
    // Columns 0 to 199 turn black and the rest stay white, which puts one sharp edge in the
    // middle.
    composer->image->fill({0, 0, 200, 400}, 0xFF000000);
    composer->onSend(*composer);

    std::shared_ptr<PuzzleMessageVO> price;
    ASSERT_TRUE(untilTrue([&] {
        chat->message(); // deciphers it
        const auto payload = chat->messageVO() ? chat->messageVO()->systemMessageVO() : nullptr;
        // Reset on each pass, so a price from an earlier pass cannot end the wait.
        price = payload ? payload->puzzleVO() : nullptr;
        return price && chat->messageID() > 0;
    }));
    EXPECT_EQ(price->amount, 5.5);
    EXPECT_EQ(price->currency, "EUR");
    EXPECT_FALSE(price->isPaid);
    // Both at once: an update by the server leaves the message enciphered until somebody reads it.
    const QString thumb = chat->messageVO()->imageThumbURLWithKey();
    const QString picture = chat->messageVO()->imageURLWithKey();
    // At 0.48 of 400 columns the pixel is number 192, 8 left of the edge. It stays near 0 in a
    // sharp picture, while blurring mixes in white from the right.
    EXPECT_GT(greyAt(thumb, 0.48), 50);
    EXPECT_LT(greyAt(picture, 0.48), 10);
}
