/*
 * Draws shapes into a small bitmap and checks single pixels, bounds and hit areas, mostly at
 * points just beside an edge. Shapes are resized or given new properties after they are made, so
 * the checks cover the redrawing as well as the first drawing.
 */
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "shapes/BlikBox.h"
#include "shapes/BorderBox.h"
#include "shapes/Box3D.h"
#include "shapes/PatternShapeBox.h"
#include "shapes/RoundedFill.h"

#include <gtest/gtest.h>

namespace {
Argb pixelOf(const Node& shape, int x, int y)
{
    Pixels pixels(120, 60);
    pixels.draw(shape, {.quality = Quality::High});
    return pixels.pixel(x, y);
}
}

TEST(ShapesTest, sizeRedrawsInsteadOfStretching)
{
    const auto box = make<Box>(0xFF0000, 100, 20);
    box->setRadius(10);
    box->setWidth(200);
    // Scale is told against the first width of 100: 200 reads as 2, and 0.5 then gives 50, not
    // half of 200.
    EXPECT_EQ(box->scaleX(), 2);
    box->setScaleX(0.5);
    EXPECT_EQ(box->width(), 50);
    EXPECT_EQ(box->matrix(), Matrix());
    EXPECT_EQ(box->graphics().bounds(), QRectF(0, 0, 50, 20));
    // An arc of radius 5 fits both checks: (1, 1) is about 5.7 from its centre (5, 5) and (2, 2)
    // about 4.2. With radius 10, (2, 2) would be outside too.
    EXPECT_FALSE(box->graphics().contains({1, 1}));
    EXPECT_TRUE(box->graphics().contains({2, 2}));
}

TEST(ShapesTest, translucentBorderLeavesTheInsideAlone)
{
    const auto box = make<BorderBox>(0xFFFFFF, BorderBox::Border {0x000000, 1, true}, 20, 20);
    box->setBorderTransparency(0.5);
    EXPECT_EQ(pixelOf(*box, 10, 10), 0xFFFFFFFF);
    EXPECT_EQ(pixelOf(*box, 0, 10), 0x80000000);

    const auto outer = make<BorderBox>(0xFFFFFF, BorderBox::Border {0x000000, 2, false}, 10, 10);
    // An outer border of 2 adds 2 on both sides, so 10 becomes 14 from -2 on, while width() leaves
    // the border out.
    EXPECT_EQ(outer->graphics().bounds(), QRectF(-2, -2, 14, 14));
    EXPECT_EQ(outer->width(), 10);
    outer->setSize(3, 3);
    outer->setThickness(20);
    EXPECT_EQ(pixelOf(*outer, 1, 1), 0xFFFFFFFF);
}

TEST(ShapesTest, raisedBoxWaitsForItsPermission)
{
    const auto box = make<Box3D>(0xFF0000, 0x0000FF, 40, 20);
    box->setWidth(100);
    EXPECT_TRUE(box->graphics().isEmpty());
    box->setAllowRedraw(true);
    // x = 90 lies beyond the first width of 40, so the width set before the permission must have
    // been kept.
    EXPECT_EQ(pixelOf(*box, 90, 15), 0xFFFF0000);
    EXPECT_EQ(pixelOf(*box, 90, 16), 0xFF0000FF);
}

TEST(ShapesTest, patternAndHighlight)
{
    const auto pattern = make<PatternShapeBox>(nullptr, 100, 20);
    EXPECT_TRUE(pattern->graphics().isEmpty());
    const auto bitmap = make<Pixels>(4, 4, false, 0xFF0000);
    bitmap->fill({2, 0, 2, 4}, 0x0000FF);
    pattern->setBitmapData(bitmap);
    // The tile is 4 wide with red in columns 0 and 1, and 41 falls on column 1. Enlarged ten times
    // it is 40 wide, and 70 falls on column 3, which is blue.
    EXPECT_EQ(pixelOf(*pattern, 41, 10), 0xFFFF0000);
    pattern->setPatternScaleFactor(10);
    EXPECT_EQ(pixelOf(*pattern, 70, 10), 0xFF0000FF);

    const auto highlight = make<BlikBox>(0xFFFFFF, 100, 50);
    EXPECT_TRUE(highlight->graphics().contains({98, 17}));
    EXPECT_FALSE(highlight->graphics().contains({98, 20}));
    EXPECT_TRUE(highlight->graphics().contains({1, 48}));
}

TEST(ShapesTest, picturesAndProgressKeepToRoundedCorners)
{
    const auto photo = make<Pixels>(10, 20, false, 0x0000FF);
    photo->fill({0, 0, 10, 5}, 0xFFFFFFFF);
    const auto progress = make<Sprite>();
    progress->graphics().fillRect(10, 10, 25, 40, 0xFF0000);

    const auto card = make<Sprite>();
    RoundedFill::picture(card->graphics(), photo, {60, 10, 40, 40}, 40);
    RoundedFill::content(card->graphics(), *progress, {10, 10, 40, 40}, 20);
    EXPECT_EQ(pixelOf(*card, 61, 11), 0);
    // Filling a width of 40, the photo is 80 tall. Cropped about its middle it would begin at row
    // 5, which is blue, so white here means that its top is kept.
    EXPECT_EQ(pixelOf(*card, 80, 12), 0xFFFFFFFF);
    EXPECT_EQ(pixelOf(*card, 80, 45), 0xFF0000FF);
    EXPECT_EQ(pixelOf(*card, 11, 11), 0);
    EXPECT_EQ(pixelOf(*card, 12, 30), 0xFFFF0000);
    // Within the rounded area, but the progress ends at x = 35.
    EXPECT_EQ(pixelOf(*card, 45, 30), 0);
}
