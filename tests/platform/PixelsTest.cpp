/*
 * Tries out the bitmap on pictures of a few pixels, whose results can be worked out by hand as
 * 0xAARRGGBB values. Copying, scrolling, recolouring, cutting out, encoding and drawing are
 * covered, and so is how texts drawn into a picture travel on with its pixels. Each test builds
 * its own pictures, so none depends on another.
 */
#include "platform/Pixels.h"

#include "platform/Sprite.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

#include <gtest/gtest.h>

TEST(PixelsTest, copyReplacesAndClips)
{
    Pixels target(4, 4, true, 0xFF112233);
    Pixels source(4, 4, true, 0x80FF0000);
    // Moved up by three, the source has just its row 3 on row 0 here, at columns 2 and 3. The
    // half-clear red replaces what was there, alpha included, instead of being blended.
    target.copyPixels(source, {0, 0, 4, 4}, {2, -3});
    EXPECT_EQ(target.pixel(3, 0), 0x80FF0000);
    EXPECT_EQ(target.pixel(1, 0), 0xFF112233);
    EXPECT_EQ(target.pixel(3, 1), 0xFF112233);

    Pixels opaque(2, 2, false);
    opaque.copyPixels(source, source.rect(), {0, 0});
    EXPECT_EQ(opaque.pixel(0, 0) >> 24, 0xFF);
}

TEST(PixelsTest, scrollKeepsWhatIsUncovered)
{
    Pixels pixels(1, 4);
    for (int y = 0; y < 4; ++y)
        pixels.setPixel(0, y, 0xFF000000 + Argb(y));
    // Row 3 gets the old 2 and row 1 the old 0. Nothing moves into row 0, so it keeps its content.
    pixels.scroll(0, 1);
    EXPECT_EQ(pixels.pixel(0, 0), 0xFF000000);
    EXPECT_EQ(pixels.pixel(0, 1), 0xFF000000);
    EXPECT_EQ(pixels.pixel(0, 3), 0xFF000002);
}

TEST(PixelsTest, tintKeepsAlpha)
{
    Pixels pixels(2, 1);
    pixels.setPixel(0, 0, 0x80FFFFFF);
    pixels.transform(pixels.rect(), ColourTransform::tint(0xFF0000));
    EXPECT_EQ(pixels.pixel(0, 0), 0x80FF0000);
    EXPECT_EQ(pixels.pixel(1, 0), 0);

    Pixels white(1, 1, false, 0xFFFFFF);
    // Black at 0.4 leaves 0.6 of the white: 255 * 0.6 = 153 = 0x99.
    white.transform(white.rect(), ColourTransform::tint(0, 0.4));
    EXPECT_EQ(white.pixel(0, 0), 0xFF999999);
}

TEST(PixelsTest, cutOutKeepsTheShape)
{
    // A photo has no alpha at first and must gain it here. The shape lies on columns 1 and 2 and
    // passes on its alpha, FF and 80, but not its colour.
    for (const bool isPhoto : {false, true}) {
        Pixels picture(4, 1, !isPhoto, 0xFF0000FF);
        Pixels shape(2, 1);
        shape.setPixel(0, 0, 0xFF123456);
        shape.setPixel(1, 0, 0x80123456);
        picture.cutOut(shape, {1, 0});
        EXPECT_EQ(picture.pixel(0, 0), 0);
        EXPECT_EQ(picture.pixel(1, 0), 0xFF0000FF);
        EXPECT_EQ(picture.pixel(2, 0), 0x800000FF);
        EXPECT_EQ(picture.pixel(3, 0), 0);
    }
}

TEST(PixelsTest, visibleBox)
{
    Pixels pixels(10, 8);
    EXPECT_TRUE(pixels.visibleBox().isEmpty());
    pixels.setPixel(2, 5, 0x01000000);
    pixels.setPixel(7, 3, 0xFF000000);
    // Columns 2 to 7 and rows 3 to 5, both ends counted; an alpha of 1 is enough.
    EXPECT_EQ(pixels.visibleBox(), QRect(2, 3, 6, 3));
}

TEST(PixelsTest, decodesPicturesOnly)
{
    Pixels pixels(3, 2, true, 0x80FF0000);
    const auto png = Pixels::decode(pixels.toPng());
    ASSERT_TRUE(png);
    EXPECT_EQ(png->pixel(1, 1), 0x80FF0000);
    const auto jpeg = Pixels::decode(Pixels(8, 8).toJpeg(87));
    ASSERT_TRUE(jpeg);
    EXPECT_EQ(jpeg->pixel(0, 0), 0xFFFFFFFF);
    EXPECT_FALSE(Pixels::decode("<svg xmlns='http://www.w3.org/2000/svg'/>"));
    EXPECT_FALSE(Pixels::decode(pixels.toPng().left(30)));
}

TEST(PixelsTest, freedOneIsIgnored)
{
    Pixels freed(4, 4, true, 0xFF000000);
    freed.dispose();
    freed.dispose();
    freed.clear();
    freed.scroll(1, 1);
    freed.draw(Pixels(2, 2));
    EXPECT_EQ(freed.pixel(0, 0), 0);
    EXPECT_TRUE(freed.visibleBox().isEmpty());

    Pixels target(4, 4, true, 0xFF112233);
    target.copyPixels(freed, freed.rect(), {0, 0});
    target.draw(freed);
    EXPECT_EQ(target.pixel(0, 0), 0xFF112233);
}

TEST(PixelsTest, drawsWithoutTheObjectsOwnPlace)
{
    const auto square = make<Sprite>();
    square->graphics().beginFill(0x00FF00);
    square->graphics().drawRect(0, 0, 2, 2);
    square->setPosition(50, 50);
    square->setScale(3);
    square->setAlpha(0.1);

    Pixels pixels(4, 4);
    // This matrix alone places the square: its own position, scale and alpha are left out.
    pixels.draw(*square, {.matrix = Matrix::translation(1, 1)});
    EXPECT_EQ(pixels.pixel(1, 1), 0xFF00FF00);
    EXPECT_EQ(pixels.visibleBox(), QRect(1, 1, 2, 2));
}

TEST(PixelsTest, textsTravelWithThePixels)
{
    const auto label = make<TextField>();
    label->setText("Chats");
    label->setAutoSize(AutoSize::Left);
    Pixels first(100, 30);
    first.draw(*label, {.matrix = Matrix::translation(10, 5)});
    Pixels second(200, 60);
    second.copyPixels(first, first.rect(), {100, 30});
    Pixels third(400, 120);
    third.draw(second, {.matrix = Matrix::scale(2, 2)});
    ASSERT_EQ(third.texts().size(), 1u);
    EXPECT_EQ(third.texts()[0].text, "Chats");
    // The text starts 2 inside its field, at (12, 7); the copy moves it to (112, 37) and the scale
    // doubles that.
    EXPECT_EQ(third.texts()[0].box.topLeft(), QPointF(224, 74));
    EXPECT_EQ(third.texts()[0].whole, third.texts()[0].box);
    Pixels narrow(20, 30);
    narrow.draw(first, {.matrix = Matrix::translation(-10, 0)});
    Pixels wide(200, 60);
    wide.draw(narrow);
    // The box stays cut at the narrow picture's edge, 20, even in a wider one.
    EXPECT_EQ(wide.texts()[0].box.right(), 20);
    EXPECT_EQ(wide.texts()[0].whole.size(), first.texts()[0].box.size()) << "what cuts it is known further on";
    third.clear();
    EXPECT_TRUE(third.texts().empty());
}
