/*
 * Draws shapes and pictures into small bitmaps and compares pixels, or asks Graphics itself what
 * it contains and how far it reaches. The fixture keeps one shape, and at() paints it into a fresh
 * bitmap at each call, so a pixel shows the drawing as it stands at that moment. The canvas tests
 * draw a holder with the picture inside, so that the picture's own colour settings take part.
 */
#include "platform/Graphics.h"

#include "platform/Application.h"
#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"

#include <gtest/gtest.h>

#include <malloc.h>

class GraphicsTest : public testing::Test {
protected:
    Graphics& graphics() { return m_shape->graphics(); }

    Argb at(int x, int y)
    {
        Pixels pixels(40, 40);
        pixels.draw(*m_shape, {.quality = Quality::High});
        return pixels.pixel(x, y);
    }

private:
    std::shared_ptr<Sprite> m_shape = make<Sprite>();
};

TEST_F(GraphicsTest, outlinesOfOneFillCutHoles)
{
    graphics().beginFill(0xFF0000);
    graphics().drawRect(0, 0, 30, 30);
    graphics().drawRect(10, 10, 10, 10);
    graphics().endFill();
    // Where two outlines of one fill overlap, nothing is filled and nothing is hit. A new
    // beginFill() starts afresh, so the same inner rectangle is blue below, even without
    // endFill().
    EXPECT_EQ(at(5, 5), 0xFFFF0000);
    EXPECT_EQ(at(15, 15), 0);
    EXPECT_TRUE(graphics().contains({5, 5}));
    EXPECT_FALSE(graphics().contains({15, 15}));

    graphics().beginFill(0x0000FF);
    graphics().drawRect(10, 10, 10, 10);
    EXPECT_EQ(at(15, 15), 0xFF0000FF);
}

TEST_F(GraphicsTest, openOutlinesClose)
{
    graphics().beginFill(0xFF0000);
    graphics().moveTo(0, 0);
    graphics().lineTo(30, 0);
    graphics().lineTo(30, 30);
    // A second triangle begins where the first one ended.
    graphics().moveTo(30, 30);
    graphics().lineTo(0, 30);
    graphics().lineTo(0, 20);
    // The first triangle closes along the diagonal, and 28, 14 lies to its right. The second
    // closes from 0, 20 to 30, 30. The point 4, 12 is left of the diagonal and above that line, so
    // it belongs to neither.
    EXPECT_EQ(at(28, 14), 0xFFFF0000);
    EXPECT_EQ(at(4, 12), 0);
    EXPECT_EQ(at(1, 27), 0xFFFF0000);
}

TEST_F(GraphicsTest, cornerValueShowsHalfOfIt)
{
    for (const auto& [corner, x, isFilled] :
        {std::tuple {0, 0, true}, {-4, 0, true}, {20, 2, false}, {20, 3, true}, {90, 4, false}}) {
        graphics().clear();
        graphics().beginFill(0xFF0000);
        graphics().drawRoundRect(0, 0, 30, 30, corner);
        // A corner of 20 means a radius of 10. The point 2.1, 2.1 is 11.2 away from the centre at
        // 10, 10 and falls outside, 3.1, 3.1 is 9.8 away and inside. A corner of 90 is held to a
        // radius of 15, half the side, which leaves 4.1, 4.1 outside at 15.4.
        EXPECT_EQ(graphics().contains({x + 0.1, x + 0.1}), isFilled) << corner << ' ' << x;
    }
}

TEST_F(GraphicsTest, boundsHoldLinesAndWhatCannotBeSeen)
{
    graphics().beginFill(0, 0);
    graphics().drawRect(-5, 0, 10, 10);
    graphics().endFill();
    EXPECT_EQ(graphics().bounds(), QRectF(-5, 0, 10, 10));
    EXPECT_TRUE(graphics().contains({0, 5}));
    graphics().lineStyle(4, 0);
    graphics().moveTo(0, 20);
    graphics().lineTo(20, 20);
    // Half of the line's width, 2, is added around it: right and bottom reach 22, and from -5 that
    // makes a width of 27.
    EXPECT_EQ(graphics().bounds(), QRectF(-5, 0, 27, 22));
    graphics().clear();
    graphics().lineTo(20, 20);
    EXPECT_TRUE(graphics().isEmpty());
}

TEST_F(GraphicsTest, bitmapFillRepeatsOrGoesOn)
{
    const auto bitmap = make<Pixels>(10, 10, false, 0xFF0000);
    bitmap->fill({5, 0, 5, 10}, 0x0000FF);
    graphics().beginBitmapFill(bitmap);
    graphics().drawRect(0, 0, 30, 30);
    // Column 12 is column 2 of the second tile, in the red half.
    EXPECT_EQ(at(12, 2), 0xFFFF0000);
    graphics().clear();
    graphics().beginBitmapFill(bitmap, Matrix::translation(5, 0), false);
    graphics().drawRect(0, 0, 30, 30);
    // Without repeating, the colours at the bitmap's edges go on: red to the left of 5, blue
    // beyond 15.
    EXPECT_EQ(at(2, 2), 0xFFFF0000);
    EXPECT_EQ(at(25, 25), 0xFF0000FF);
    bitmap->dispose();
    EXPECT_EQ(at(25, 25), 0);
}

TEST(CanvasTest, coloursAreChangedWithoutTouchingTheBitmap)
{
    const auto bitmap = make<Pixels>(4, 4, false, 0xFF0000);
    const auto holder = make<Sprite>();
    const auto picture = make<Picture>(bitmap);
    holder->addChild(picture);
    const auto shown = [&] {
        Pixels pixels(4, 4);
        pixels.draw(*holder);
        return pixels.pixel(1, 1);
    };
    picture->setColour(ColourTransform::tint(0x0000FF, 0.5));
    // Half of 255 red and half of 255 blue give 128 each, 0x80.
    EXPECT_EQ(shown(), 0xFF800080);
    picture->setColour({});
    picture->setSaturation(0);
    EXPECT_EQ(shown(), 0xFF4C4C4C);
    picture->setSaturation(1);
    picture->setAlpha(0.5);
    EXPECT_NEAR(shown() >> 24, 0x80, 1);
    EXPECT_EQ(bitmap->pixel(1, 1), 0xFFFF0000);
}

TEST(CanvasTest, recolouredPicturesAreForgottenWithTheAppInTheBackground)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the checks have a memory of their own";
#endif
    const auto held = [] {
        const auto memory = mallinfo2();
        // Large blocks are mapped on their own and are missing from the first number, so both are
        // added.
        return memory.uordblks + memory.hblkhd;
    };
    constexpr std::size_t size = 2000 * 2000 * 4;
    const auto picture = make<Picture>(make<Pixels>(2000, 2000, false, 0xFF0000));
    picture->setColour(ColourTransform::tint(0x0000FF, 0.5));
    const auto holder = make<Sprite>();
    holder->addChild(picture);
    const auto before = held();
    make<Pixels>(4, 4)->draw(*holder);
    // The recoloured copy, 16,000,000 bytes, is kept after drawing until the app is deactivated.
    EXPECT_GE(held(), before + size);
    Application::onDeactivate().call();
    EXPECT_LT(held(), before + size);
}
