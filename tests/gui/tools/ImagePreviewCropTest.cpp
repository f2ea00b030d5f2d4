/*
 * Opens the crop dialog on a stage of fixed size, moves or zooms a picture behind its frame with
 * simulated fingers, and checks the piece that OK cuts out. Pictures are half red and half blue,
 * so the colours in the piece show where it was taken from. Each display ends in one of two
 * callbacks, which either stores the piece or counts a cancel. One dialog object can be displayed
 * again after it has closed, and several tests rely on that.
 */
#include "gui/tools/ImagePreviewCrop.h"

#include "support/StageTest.h"
#include "sys/overlays/Overlays.h"
#include "sys/theme/AppTheme.h"

#include <QImage>

namespace {
// Both colours are opaque, so a pixel value of 0 in a piece can be neither of them and means an
// unpainted spot.
constexpr Argb red = 0xFFFF0000;
constexpr Argb blue = 0xFF0000FF;

class ImagePreviewCropTest : public StageTest {
protected:
    ImagePreviewCropTest()
    {
        // The expected rectangles and touch points in the tests are worked out for this size; x =
        // 540 is its middle.
        pose("android", 320, {1080, 1920});
        ImagePreviewCrop::setStage(&stage());
    }

    // The ratio is height divided by width: 0.4 gives a frame of 888 by 355.
    void open(double ratio, int width, int height)
    {
        crop = make<ImagePreviewCrop>(ratio);
        display(width, height);
    }
    // Red at the left, blue at the right.
    void display(int width, int height)
    {
        const auto picture = make<ImageBitmapData>("picture", width, height, false, red);
        // The blue part takes the remainder, so an odd width is covered too: 3 columns become 1
        // red and 2 blue.
        picture->fill({width / 2, 0, width - width / 2, height}, blue);
        // Forgets the previous piece, so that a non-null one later must come from this display.
        // The cancel count is not reset and runs through the whole test.
        piece.reset();
        crop->display(picture, bound(crop.get(), [this](const std::shared_ptr<ImageBitmapData>& cut) { piece = cut; }),
            bound(crop.get(), [this] { ++cancelled; }));
        frames();
    }
    // The outer box of the frame's lines.
    QRect frame()
    {
        const QImage& image = stage().image();
        // Starts as a null rectangle, which a union ignores, so the box grows from the first
        // matching pixel; without a match it stays null. The alpha byte is masked off before
        // comparing.
        QRect box;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                if ((image.pixel(x, y) & 0xFFFFFF) == AppTheme::RED_MEDIUM)
                    box |= QRect(x, y, 1, 1);
        return box;
    }
    // Two fingers move symmetrically around (540, 900). From 200 to 400 they go from x = 440 and
    // 640 to 340 and 740, which doubles the picture; a smaller second distance shrinks it.
    void pinch(double from, double to)
    {
        const auto both = [this](PointerKind kind, double distance) {
            stage().touch(kind, 1, {540 - distance / 2, 900});
            stage().touch(kind, 2, {540 + distance / 2, 900});
        };
        both(PointerKind::TouchBegin, from);
        both(PointerKind::TouchMove, to);
        both(PointerKind::TouchEnd, to);
    }

    std::shared_ptr<ImagePreviewCrop> crop {};
    std::shared_ptr<ImageBitmapData> piece {};
    int cancelled = 0;
};
}

TEST_F(ImagePreviewCropTest, theFrameHasTheWantedShapeInTheMiddle)
{
    for (const auto& [ratio, wanted] : {
             // The width of 888 is 1080 less 96 on each side. The third shape would need 888 *
             // 1.93 = 1713 rows, so the height stops at 1536 and the width follows as 1536 / 1.93
             // = 795.
             std::pair {1.0, QRect(96, 420, 888, 888)}, {0.4, QRect(96, 686, 888, 355)},
             {1.93, QRect(142, 96, 795, 1536)}, // higher than there is room for: narrower
         }) {
        open(ratio, 3000, 3000);
        EXPECT_EQ(frame(), wanted) << ratio;
        // Takes the old frame off the stage; otherwise the next scan would unite both frames into
        // one box.
        crop->dispose();
    }
}

TEST_F(ImagePreviewCropTest, itTurnsWithThePhone)
{
    open(1, 3000, 3000);
    stage().resize({1920, 1080});
    seconds(1);
    EXPECT_EQ(frame(), QRect(570, 96, 780, 780));
    tap("OK");
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->rect().size(), QSize(3000, 3000)) << "it fills the new frame as it filled the old one";

    // Turned back while it was closed.
    stage().resize({1080, 1920});
    display(3000, 3000);
    tap("OK");
    EXPECT_TRUE(piece);
    EXPECT_EQ(cancelled, 0);
}

TEST_F(ImagePreviewCropTest, whatWasChosenStaysInTheFrameWhenThePhoneIsTurned)
{
    // Counts red pixels along the top row up to the first other colour; without a piece the count
    // is 0.
    const auto redColumns = [&] {
        int count = 0;
        while (piece && count < piece->width() && piece->pixel(count, 0) == red)
            ++count;
        return count;
    };
    open(1, 3000, 1000);
    for (const bool turned : {false, true}) {
        // Red ends at column 1500 of 3000, so about 620 red columns put the left edge of the piece
        // near column 880. The same count is expected with and without the turn.
        drag({900, 900}, {200, 900}, 1000);
        seconds(1);
        if (turned)
            stage().resize({1920, 1080});
        seconds(1);
        tap("OK");
        EXPECT_NEAR(redColumns(), 620, 20) << turned;
        display(3000, 1000);
    }
}

TEST_F(ImagePreviewCropTest, okCutsOutWhatLiesInTheFrame)
{
    open(1, 2000, 1000);
    tap("OK");
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->rect().size(), QSize(1000, 1000));
    EXPECT_FALSE(ImagePreviewCrop::isShowing());

    // Dragged to its right end, and on another piece of it.
    display(2000, 1000);
    // Longer than the picture can follow, so it comes to rest at its end. The piece is then
    // columns 1000 to 1999, and blue starts at exactly 1000: one column short would make pixel (0,
    // 0) red.
    drag({1060, 900}, {10, 900});
    seconds(0.45);
    tap("OK");
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->pixel(0, 0), blue);
    EXPECT_EQ(piece->pixel(999, 999), blue);

    display(2000, 1000);
    // Zoomed to double size, the frame holds half of the 1000 rows, hence 500 by 500.
    pinch(200, 400);
    seconds(0.45);
    tap("OK");
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->rect().size(), QSize(500, 500));
    EXPECT_EQ(cancelled, 0);
}

TEST_F(ImagePreviewCropTest, thePieceHasNoEmptyEdges)
{
    // A failed ASSERT leaves just this lambda, which is enough to keep the checks below off a null
    // piece.
    const auto expectFull = [this] {
        ASSERT_TRUE(piece);
        EXPECT_EQ(piece->rect().size(), QSize(400, 400));
        for (const QPoint corner : {QPoint(0, 0), {399, 0}, {0, 399}, {399, 399}})
            EXPECT_NE(piece->pixel(corner.x(), corner.y()), 0u) << corner.x() << ", " << corner.y();
    };
    open(1, 400, 400);
    pinch(600, 200); // on its way back when OK comes
    tap("OK");
    expectFull();

    display(400, 400);
    tap(540, 900);
    tap(540, 900); // a small picture has no larger natural size to zoom to
    seconds(0.4);
    tap("OK");
    expectFull();
}

TEST_F(ImagePreviewCropTest, theBackKeyCancelsAndItCanBeShownAgain)
{
    open(1, 1000, 1000);
    EXPECT_TRUE(Overlays::closeTopmost());
    EXPECT_EQ(cancelled, 1);
    EXPECT_FALSE(ImagePreviewCrop::isShowing());
    // Nothing is left to close, so the first call took the dialog off the overlays as well as
    // cancelling it.
    EXPECT_FALSE(Overlays::closeTopmost());

    display(600, 600);
    tap("OK");
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->width(), 600);
    EXPECT_EQ(cancelled, 1);
}

TEST_F(ImagePreviewCropTest, okWithoutAPictureCancels)
{
    open(1, 1000, 1000);
    pressKey("escape"); // throws the picture out
    seconds(0.4);
    tap("OK");
    EXPECT_FALSE(piece);
    // One cancel for both steps together: throwing the picture out does not count as one by
    // itself.
    EXPECT_EQ(cancelled, 1);
    EXPECT_FALSE(ImagePreviewCrop::isShowing());
}
