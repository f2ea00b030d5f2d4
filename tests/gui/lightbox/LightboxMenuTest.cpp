/*
 * Checks the strip of CANCEL and OK at the bottom of the lightbox: which buttons are there, what a
 * tap runs and when taps count. The callbacks are plain functions, so they report through the
 * shared string heard, which the fixture clears for every test and the first test also before each
 * tap.
 */
#include "gui/lightbox/LightboxMenu.h"

#include "platform/Picture.h"
#include "support/StageTest.h"

namespace {
QString heard;
void onOk() { heard = "ok"; }
void onCancel() { heard = "cancel"; }

class LightboxMenuTest : public StageTest {
protected:
    LightboxMenuTest()
    {
        pose("android", 420, {1080, 1920});
        heard.clear();
        strip = make<LightboxMenu>();
        strip->setSize(1080, 1920);
        stage().addChild(strip);
    }

    std::shared_ptr<LightboxMenu> strip {};
};
}

TEST_F(LightboxMenuTest, asksWithOneButtonOrTwo)
{
    struct Case {
        Callback<> cancel;
        Callback<> ok;
        QString left;
        QString right;
    };
    strip->show();
    for (const Case& one : {
             Case {&onCancel, &onOk, "cancel", "ok"},
             Case {&onCancel, nullptr, "cancel", "cancel"},
             Case {nullptr, &onOk, "ok", "ok"},
             Case {nullptr, nullptr, "", ""},
         }) {
        strip->setCallbacks(one.cancel, one.ok);
        frames();
        EXPECT_EQ(sees("CANCEL"), bool(one.cancel));
        EXPECT_EQ(sees("OK"), bool(one.ok));
        // 539 is the last pixel of the left half and 540 the first of the right, so a lone button
        // has to answer on both.
        for (const auto& [x, wanted] : {std::pair {539, one.left}, {540, one.right}}) {
            heard.clear();
            tap(x, 1800);
            EXPECT_EQ(heard, wanted) << x;
        }
    }
}

TEST_F(LightboxMenuTest, slidesAwayAndTakesTapsOnlyWhileShown)
{
    strip->setCallbacks(&onCancel, &onOk);
    tap(100, 1800);
    EXPECT_EQ(heard, "");
    strip->show();
    // 1920 - 192 = 1728; a hide offset of 96 pushes the strip down to 1824.
    EXPECT_EQ(strip->measure(), QRectF(0, 1728, 1080, 192));
    strip->setHideOffset(96);
    EXPECT_EQ(strip->measure().y(), 1824);
    strip->setHideOffset(0);
    strip->hide();
    tap(100, 1800);
    EXPECT_EQ(heard, "");
}
