/*
 * Passes a picture through a feed from the media thread and checks that the video shows it inside
 * its box at five angles. The test points are given in the box's coordinates and taken to the
 * stage by toStage(), so the same four hold for each angle.
 */
#include "platform/LiveVideo.h"

#include "platform/media/MediaThread.h"
#include "platform/media/PictureFeed.h"
#include "support/StageTest.h"

#include <QImage>

class LiveVideoTest : public StageTest {};

// The first picture comes as it is, the later ones as large and as turned as they are drawn.
TEST_F(LiveVideoTest, standsWhereItsBoxIsHoweverItIsTurned)
{
    LivePicture picture({64, 32});
    // Only the upper left quarter is light, so a wrong turn or a mirrored picture is noticed.
    for (int line = 0; line < 32; ++line)
        for (int x = 0; x < 64; ++x)
            picture.plane(0)[line * picture.bytesPerLine(0) + x] = x < 32 && line < 16 ? 230 : 20;
    // The value 128 is neutral in both colour planes, which leaves a grey picture.
    for (const int colour : {1, 2})
        std::fill_n(picture.plane(colour), picture.bytesPerLine(colour) * picture.lines(colour), 128);

    const auto video = make<LiveVideo>(QSizeF(200, 100));
    video->setPosition(230, 300);
    stage().addChild(video);
    for (const double angle : {0, 90, 180, -90, 30}) {
        const auto feed = std::make_shared<PictureFeed>();
        video->setRotation(angle);
        video->show(feed);
        for (int count = 1; count <= 3; ++count) {
            MediaThread::pictures().run([feed, picture] { feed->pass(picture); });
            ASSERT_TRUE(untilTrue([&] { return !video->pictureSize().isEmpty(); }));
            // From the second picture on the size is already known and the wait above ends at
            // once, so this pause lets the new one arrive.
            untilTrue([] { return false; }, 0.05);
            const auto light = [&](double x, double y) {
                return stage().image().pixelColor(video->toStage({x, y}).toPoint()).lightness();
            };
            EXPECT_GT(light(20, 10), 200) << angle << ", picture " << count;
            EXPECT_LT(light(180, 10), 60) << angle << ", picture " << count;
            EXPECT_LT(light(20, 90), 60) << angle << ", picture " << count;
            EXPECT_EQ(light(-10, -10), 255) << angle << ", picture " << count;
        }
    }
}
