/*
 * Checks that a quick tap following the removal of a button is not taken by the one beneath it.
 * Both lie at the same place, "Ok" on top because it is added last.
 */
#include "gui/button/BitmapButton.h"
#include "support/StageTest.h"
#include "sys/imageManager/ImageBitmapData.h"

TEST_F(StageTest, theSecondTapDoesNotReachWhatCameInTheButtonsPlace)
{
    const auto owner = make<Sprite>();
    QStringList taps;
    const auto add = [&](const QString& name) {
        const auto button = make<BitmapButton>();
        button->setBitmapData(make<ImageBitmapData>(name, 50, 20, false, 0xFF00FF00));
        button->tapCallback = bound(owner.get(), [&taps, name] { taps += name; });
        button->activate();
        stage().addChild(button);
        return button;
    };
    // Two frames per tap keep successive taps close together in time.
    const auto tapQuickly = [&] {
        press(20, 10);
        frames();
        release(20, 10);
        frames();
    };
    add("Delete");
    const auto above = add("Ok");
    tapQuickly();
    tapQuickly();
    EXPECT_EQ(taps, QStringList({"Ok", "Ok"})) << "a button that stays hears each tap";
    above->dispose();
    tapQuickly();
    // Still two: the tap right after the disposal was dropped. After 0.4 seconds "Delete" hears
    // taps again.
    EXPECT_EQ(taps.size(), 2);
    seconds(0.4);
    tapQuickly();
    EXPECT_EQ(taps.last(), "Delete");
}
