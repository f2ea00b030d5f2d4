/*
 * Draws a picture that is red at the left and blue at the right through the scaling, turning and
 * clipping functions and then reads single pixels. Where the border between the colours lies tells
 * how the picture was scaled, centred or turned. Resizing may also free its source, so those
 * checks depend on their order.
 */
#include "sys/imageManager/ImageManager.h"

#include "platform/Sprite.h"

#include <numbers>

#include <gtest/gtest.h>

namespace {
constexpr Argb red = 0xFFFF0000;
constexpr Argb blue = 0xFF0000FF;

// Red at the left, blue at the right.
std::shared_ptr<ImageBitmapData> flag(int width, int height)
{
    auto bitmap = make<ImageBitmapData>("flag", width, height, true, red);
    // The rectangle reaches beyond the right edge, and only the part inside the bitmap is
    // coloured.
    bitmap->fill({width / 2, 0, width, height}, blue);
    return bitmap;
}
}

TEST(ImageDrawingTest, sizes)
{
    struct Case {
        ImageManager::Scale scale;
        ImageManager::Size size;
    };
    // 400 x 300 goes into 100 x 100. SCALE_PORPORTIONAL covers the box: 300 shrinks to 100 and 400
    // to 133, so scaleX is 133 / 400 = 0.3325 after rounding, and x is (100 - 133) / 2 = -16
    // without its fraction. SCALE_INNER_PROP stays inside: 100 x 75, with y = 25 / 2 = 12.
    const Case cases[] = {
        {ImageManager::SCALE_PORPORTIONAL, {133, 100, 0.3325, 1 / 3.0, -16, 0}},
        {ImageManager::SCALE_INNER_PROP, {100, 75, 0.25, 0.25, 0, 12}},
        {ImageManager::SCALE_EXACT_FIT, {100, 100, 0.25, 1 / 3.0, 0, 0}},
        {ImageManager::SCALE_NONE, {400, 300, 1, 1, 0, 0}},
    };
    for (const auto& [scale, expected] : cases) {
        const auto size = ImageManager::getSize(400, 300, 100, 100, scale);
        EXPECT_EQ(size.width, expected.width) << scale;
        EXPECT_EQ(size.height, expected.height) << scale;
        EXPECT_DOUBLE_EQ(size.scaleX, expected.scaleX) << scale;
        EXPECT_DOUBLE_EQ(size.scaleY, expected.scaleY) << scale;
        EXPECT_EQ(size.x, expected.x) << scale;
        EXPECT_EQ(size.y, expected.y) << scale;
    }
}

TEST(ImageDrawingTest, resizingGivesBackTheSource)
{
    const auto source = flag(400, 300);
    // With no width there is nothing to draw, and with the size it already has there is nothing to
    // do. Both give back the same object, even where a clone was asked for.
    EXPECT_EQ(ImageManager::resize(source, {.width = 0, .height = 10}), source);
    EXPECT_EQ(ImageManager::resize(source, {.width = 400, .height = 300, .clone = true}), source);

    const ImageManager::Resize square {
        .width = 100, .height = 100, .scale = ImageManager::SCALE_PORPORTIONAL, .crop = true, .clone = true};
    const auto cropped = ImageManager::resize(source, square);
    EXPECT_EQ(cropped->rect(), QRect(0, 0, 100, 100));
    // The covering picture is 133 wide and loses about 16 at each side, so the border between the
    // colours stays in the middle, near 50.
    EXPECT_EQ(cropped->pixel(45, 50), red);
    EXPECT_EQ(cropped->pixel(55, 50), blue);
    EXPECT_FALSE(source->isDisposed());

    // Without clone the source is freed, so this call has to be the last one that uses it.
    EXPECT_EQ(ImageManager::resize(source, {.width = 100, .height = 100})->rect(), QRect(0, 0, 100, 75));
    EXPECT_TRUE(source->isDisposed());
}

TEST(ImageDrawingTest, turning)
{
    const auto quarter = ImageManager::rotate(flag(40, 30), ImageManager::ANGLE_90);
    EXPECT_EQ(quarter->rect(), QRect(0, 0, 30, 40));
    // The turn is clockwise: what was at the left is now at the top.
    EXPECT_EQ(quarter->pixel(15, 2), red);
    EXPECT_EQ(quarter->pixel(15, 37), blue);

    const auto half = ImageManager::rotate(flag(40, 30), ImageManager::ANGLE_180);
    EXPECT_EQ(half->pixel(0, 0), blue);
    EXPECT_EQ(half->pixel(39, 29), red);
}

TEST(ImageDrawingTest, avatarsCoverTheirShape)
{
    const auto target = make<ImageBitmapData>("avatar", 40, 40);
    // To cover 40 x 40 the picture becomes 160 x 40, centred, so the colours meet at x = 20. The
    // corner lies outside the circle and stays transparent.
    ImageManager::drawCircleImageToBitmap(*target, flag(400, 100), 20);
    EXPECT_EQ(target->pixel(0, 0) >> 24, 0u);
    EXPECT_EQ(target->pixel(18, 1), red);
    EXPECT_EQ(target->pixel(22, 38), blue);

    const auto shape = make<Sprite>();
    // The shape starts at y = 10, so the pixels read below lie well inside it and away from its
    // round corners.
    ImageManager::drawGraphicRectangleImage(shape->graphics(), {0, 10, 40, 30}, 5, flag(40, 40));
    target->clear();
    target->draw(*shape);
    EXPECT_EQ(target->pixel(8, 15), red);
    EXPECT_EQ(target->pixel(32, 35), blue);

    const auto freed = flag(10, 10);
    // Nobody has counted a use, so one dispose() frees the picture. Drawing it must leave the
    // target empty instead of reading freed pixels.
    freed->dispose();
    const auto untouched = make<ImageBitmapData>("avatar", 40, 40);
    ImageManager::drawCircleImageToBitmap(*untouched, freed, 20);
    ImageManager::drawImageToBitmap(untouched, *freed, {0, 0, 40, 40}, ImageManager::SCALE_EXACT_FIT);
    EXPECT_TRUE(untouched->visibleBox().isEmpty());
}

TEST(ImageDrawingTest, aCroppedImageShowsItsTopLeft)
{
    const auto sprite = make<Sprite>();
    ImageManager::drawGraphicImage(sprite->graphics(), flag(400, 100), {.box = {10, 10, 50, 50}, .crop = true});
    EXPECT_EQ(sprite->graphics().bounds(), QRectF(10, 10, 50, 50));
    const auto target = make<ImageBitmapData>("target", 70, 70);
    target->draw(*sprite);
    // This is 47 pixels into the box. If the picture were centred, the colours would meet at 25
    // and this pixel would be blue.
    EXPECT_EQ(target->pixel(57, 57), red);
}

TEST(ImageDrawingTest, roundedAndTurned)
{
    const auto rounded = make<ImageBitmapData>("target", 60, 40);
    ImageManager::drawRoundedRectImageToBitmap(*rounded, flag(400, 100), 60, 40, 20);
    EXPECT_EQ(rounded->pixel(0, 0) >> 24, 0u);
    // The colours meet at x = 30, the middle of the 60 pixels, so the picture is centred here.
    EXPECT_EQ(rounded->pixel(25, 20), red);
    EXPECT_EQ(rounded->pixel(35, 20), blue);

    // A quarter turn about the origin brings down what lay above it.
    const auto turned = make<ImageBitmapData>("target", 40, 40);
    // The turn takes (x, y) to (-y, x). The box from y = -40 to 0 lands on x from 0 to 40, and the
    // left side becomes the top, so red lies above blue.
    ImageManager::drawImageToBitmapWithAngle(
        turned, *flag(40, 40), {0, -40, 40, 40}, ImageManager::SCALE_EXACT_FIT, {}, std::numbers::pi / 2);
    EXPECT_EQ(turned->pixel(20, 10), red);
    EXPECT_EQ(turned->pixel(20, 30), blue);
}

TEST(ImageDrawingTest, aTextWrapsIntoItsPlace)
{
    const auto sprite = make<Sprite>();
    const auto text = ImageManager::drawTextFieldToGraphic(
        sprite->graphics(), {10, 20}, "words that need several lines", 80, TextFormat {.size = 20});
    // The bounds have the full width of 80 that was given, however short the lines are, and the
    // height of the returned bitmap.
    EXPECT_EQ(sprite->graphics().bounds(), QRectF(10, 20, 80, text->height()));
    // More than three times the letter size, which a single line would not reach.
    EXPECT_GT(text->height(), 60);
    EXPECT_FALSE(text->visibleBox().isEmpty());
}
