/*
 * Drives the emoji and sticker panels by taps and drags on a stage and checks what they send out.
 * The fixture puts a ScreenManager four fingers high at the bottom of the stage and adds two
 * callbacks to the static signals of the chat input and the sticker screen. Both write into one
 * list, which `heard` hands over and empties, so a test compares what came since it last asked.
 * Positions are derived from the finger size, and the gestures let the stage run on for a moment.
 */
#include "support/StageTest.h"

#include "Config.h"
#include "gui/megaText/RichTextSmilesCodes.h"
#include "platform/Settings.h"
#include "screens/base/ScreenManager.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "screens/keyboardScreens/StickersScreen.h"
#include "sys/auth/SessionEnd.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/PictureServer.h"
#include "sys/stickerManager/StickerManager.h"
#include "sys/swiper/Swiper.h"
#include "type/Screens.h"

#include <QImage>
#include <QJsonDocument>
#include <QJsonObject>

// The panels as the chat's keyboard shows them: at the bottom of the stage, in a manager of their own.
class CellsPanelTest : public StageTest {
protected:
    CellsPanelTest()
    {
        Swiper::init(&stage());
        keyboard->view()->setY(top);
        stage().addChild(keyboard->view());
        keyboard->setSize(int(stage().width()), height);
        ChatInputAndroid::S_SMILE_SELECTED.add(typed);
        StickersScreen::S_STICKER_PRESSED.add(sent);
    }
    ~CellsPanelTest() override
    {
        keyboard->dispose();
        ChatInputAndroid::S_SMILE_SELECTED.remove(typed);
        StickersScreen::S_STICKER_PRESSED.remove(sent);
    }

    void show(const ScreenClass& panel)
    {
        keyboard->show(&panel);
        seconds(2);
    }
    void tapTab(int index) { tap((index + 0.5) * finger, top + 0.4 * finger), seconds(0.5); }
    // Cells begin one finger under the panel's top, below the tabs. Column 1, row 0 with a side of
    // 0.8 fingers is tapped 1.36 fingers from the left and 1.4 fingers under `top`.
    void tapCell(int column, int row, double side)
    {
        tap((column + 0.7) * side, top + finger + (row + 0.5) * side);
        seconds(0.2);
    }
    void swipe(double fingers)
    {
        drag({stage().width() / 2, top + 2.0 * finger}, {stage().width() / 2 + fingers * finger, top + 2.0 * finger});
        seconds(0.5);
    }
    QStringList heard() { return std::exchange(told, {}); }

    const int finger = Config::FINGER_SIZE();
    const int height = 4 * finger;
    const int top = int(stage().height()) - height;
    const double smile = 0.8 * finger;
    const double sticker = 1.8 * finger;
    std::shared_ptr<ScreenManager> keyboard = make<ScreenManager>("MediaKeyboard");
    QStringList told {};
    std::shared_ptr<Object> listener = make<Object>();
    // The callbacks are members because the destructor must remove from the static signals the
    // same ones that the constructor added. Members are initialised in the order of their
    // declaration, so `listener` has to stay above them, and `finger` above the sizes made from
    // it.
    Callback<std::shared_ptr<Smile>> typed = bound(
        listener.get(), [this](const std::shared_ptr<Smile>& smile) { told += smile ? smile->text : "delete"; });
    Callback<QString> sent = bound(listener.get(), [this](const QString& message) { told += message; });
};

TEST_F(CellsPanelTest, anIconThatWasLateComesIntoItsTab)
{
    constexpr int cat = 4;
    constexpr Argb red = 0xFFFF0000;
    PictureServer server;
    server.files["api"] = "nonsense";
    Settings::set("URL_PHP_CORE_SERVER", server.url("api"));
    show(Screens::StickersScreen);
    // No loader is at work before the first request either, so both halves are needed to know that
    // the icons were asked for and have failed.
    ASSERT_TRUE(untilTrue([&] { return !server.requests.isEmpty() && ImageManager::imageLoadersCount() == 0; }));
    server.files["api"] = Pixels(96, 96, false, red).toPng();
    seconds(3);
    EXPECT_TRUE(untilTrue([&] {
        return stage().image().pixel({int((cat + 0.5) * finger), top + int(0.4 * finger)}) == red;
    }));
    ImageManager::disposeNowAllImages();
}

TEST_F(CellsPanelTest, emojiGoIntoTheTextAndComeFirstTheNextTime)
{
    const auto& categories = RichTextSmilesCodes::emojiCategories();
    show(Screens::SmilesScreen);
    tapCell(1, 0, smile); // nothing is recent yet: the first category is open
    const QString first = categories[0][1]->text;
    EXPECT_EQ(heard(), QStringList(first));
    tap(stage().width() - 0.5 * finger, top + 1.4 * finger);
    EXPECT_EQ(heard(), QStringList("delete"));

    swipe(-1.5);
    tapCell(0, 0, smile);
    EXPECT_EQ(heard(), QStringList(categories[1][0]->text));
    tapTab(0);
    tapCell(0, 0, smile);
    tapCell(1, 0, smile);
    EXPECT_EQ(heard().size(), 2);
    // Tab 0 holds the recent ones, so tab n shows categories[n - 1]. From tab 3 one step back is
    // tab 2, which is categories[1].
    tapTab(3);
    swipe(1.5);
    tapCell(2, 0, smile);
    EXPECT_EQ(heard(), QStringList(categories[1][2]->text)) << "a swipe to the right goes back by one";

    keyboard->currentScreen()->showRecent();
    frames(3);
    tapCell(0, 0, smile);
    EXPECT_EQ(heard(), QStringList(RichTextSmilesCodes::recentSmiles()[0]->text)) << "at once, without a slide";
}

TEST_F(CellsPanelTest, aStickerLeavesOnceASecond)
{
    show(Screens::StickersScreen);
    const auto& first = StickerManager::getAllStickers()[0].stickers;
    // The taps are 0.2 seconds apart. The second one on the same sticker is dropped, while another
    // sticker may go out at once, which makes two messages of three taps.
    tapCell(0, 0, sticker);
    tapCell(0, 0, sticker);
    tapCell(1, 0, sticker);
    const QStringList messages = heard();
    ASSERT_EQ(messages.size(), 2);
    ASSERT_TRUE(messages[0].startsWith(".&70o}.?F"));
    // The prefix has nine characters, hence mid(9). Parsed objects are compared, so the order of
    // the keys in the text does not matter.
    EXPECT_EQ(QJsonDocument::fromJson(messages[0].mid(9).toUtf8()).object(),
        (QJsonObject {{"type", "sticker"}, {"method", "stickerSent"}, {"title", "Sticker sent"},
            {"additionalData", QStringLiteral("%1,%2").arg(first[0]->id).arg(first[0]->version)}}));
    seconds(1);
    tapCell(0, 0, sticker);
    EXPECT_EQ(heard(), QStringList(messages[0]));
}

TEST_F(CellsPanelTest, theEndOfTheSessionLeavesNoRecentOnes)
{
    show(Screens::SmilesScreen);
    for (int column = 0; column < 3; ++column)
        tapCell(column, 0, smile);
    tapTab(0);
    heard();
    SessionEnd::come();
    // The tap comes after both the end of the session and a new width, so neither may leave or
    // bring back a cell that still sends.
    keyboard->setSize(int(stage().width()) - finger, height); // its screen still slides away
    tapCell(0, 0, smile);
    EXPECT_EQ(heard(), QStringList());
}
