/*
 * Draws into sprites and bitmaps, then probes single points or pixels to check dashes, arcs,
 * boxes, bands, borders, colours and a pulsing animation. Ink turns a row of probes into a string,
 * so a whole dash pattern can be compared at once. Path stands in for a drawing and keeps just the
 * pen's last position and the number of curves.
 */
#include "platform/Pixels.h"
#include "platform/Tween.h"
#include "support/StageTest.h"
#include "utils/Animator.h"
#include "utils/BaseGraphicsUtils.h"
#include "utils/ColorUtils.h"
#include "utils/DashedLine.h"
#include "utils/FastUtils.h"

#include <cmath>
#include <numbers>

namespace {
// Whether there is ink at a point of a drawing of thin lines.
class Ink {
public:
    explicit Ink(Graphics& graphics)
        : m_graphics(graphics)
    {
    }
    std::string along(QPointF from, QPointF step, int count) const
    {
        std::string marks;
        // Probes lie in the middle of each step, at 0.5, 1.5 and so on, away from the edges where
        // dashes begin and end.
        for (int i = 0; i < count; ++i)
            marks += m_graphics.contains(from + step * (i + 0.5)) ? '#' : '.';
        return marks;
    }

private:
    Graphics& m_graphics;
};

struct Path : PathPen {
    void moveTo(double x, double y) override { at = {x, y}; }
    void lineTo(double x, double y) override { at = {x, y}; }
    void curveTo(double, double, double x, double y) override
    {
        at = {x, y};
        ++curves;
    }
    QPointF at {};
    int curves = 0;
};
}

TEST(DashedLineTest, patternRunsAroundCorners)
{
    const auto sprite = make<Sprite>();
    DashedLine pen(sprite, 5, 5);
    pen.lineStyle(0.01, 0);
    pen.moveTo(0, 0);
    pen.lineTo(3, 0);
    pen.lineTo(3, 10);
    pen.moveTo(20, 20);
    pen.lineTo(20, 30);
    const Ink ink(sprite->graphics());
    // Three units of the first dash are spent before the corner, so two remain, followed by a gap
    // of five and three units of the next dash.
    EXPECT_EQ(ink.along({3, 0}, {0, 1}, 10), "##.....###");
    // Moving the pen does not restart the pattern: 13 units are drawn, 3 of them in the second
    // dash, so again two remain.
    EXPECT_EQ(ink.along({20, 20}, {0, 1}, 10), "##.....###");
}

TEST(DashedLineTest, aNewPatternBeginsWhereTheOldOneEnds)
{
    const auto sprite = make<Sprite>();
    DashedLine pen(sprite, 5, 5);
    pen.lineStyle(0.01, 0);
    pen.lineTo(3, 0);
    // The dash under way keeps its old length of 5; the gap of 3 and the dash of 1 come after it.
    pen.setDash(1, 3);
    pen.lineTo(13, 0);
    EXPECT_EQ(Ink(sprite->graphics()).along({0, 0}, {1, 0}, 13), "#####...#...#");
}

TEST(DashedLineTest, curvesAreDashedAlongTheirLength)
{
    const auto sprite = make<Sprite>();
    DashedLine pen(sprite, 10, 10);
    pen.lineStyle(1, 0);
    pen.moveTo(0, 0);
    // The control point lies midway on the line, so the curve is a straight stretch 100 long.
    pen.curveTo(50, 0, 100, 0);
    EXPECT_EQ(Ink(sprite->graphics()).along({0, 0}, {10, 0}, 10), "#.#.#.#.#.");
    // The last dash ends at 90, and half the line's thickness is added.
    EXPECT_EQ(sprite->graphics().bounds().right(), 90.5);
}

TEST(DashedLineTest, patternWithoutLengthEnds)
{
    // A pattern of length zero makes no progress along the line, so it has to end in some other
    // way; both lines must still show ink at their middle.
    const auto sprite = make<Sprite>();
    DashedLine pen(sprite, 0, 0);
    pen.lineStyle(1, 0);
    pen.lineTo(10, 0);
    BaseGraphicsUtils::drawDash(sprite->graphics(), {0, 10}, {10, 10}, 0, 0);
    EXPECT_TRUE(sprite->graphics().contains({5, 0}));
    EXPECT_TRUE(sprite->graphics().contains({5, 10}));
}

TEST(BaseGraphicsUtilsTest, dashEndsAtTheEnd)
{
    const auto sprite = make<Sprite>();
    sprite->graphics().lineStyle(1, 0);
    BaseGraphicsUtils::drawDash(sprite->graphics(), {0, 0}, {120, 0}, 50, 50);
    // The second dash is cut off at 120, and the last probe, at 125, lies beyond the end.
    EXPECT_EQ(Ink(sprite->graphics()).along({0, 0}, {10, 0}, 13), "#####.....##.");
}

TEST(BaseGraphicsUtilsTest, arcsAndBoxesReturnToTheirStart)
{
    Path path;
    // A full turn comes back to the centre plus the radius, x = 70. The vertical ratio doesn't
    // show there, as that point is level with the centre.
    BaseGraphicsUtils::drawCircleSegment(
        path, {.centre = {50, 50}, .endAngle = 2 * std::numbers::pi, .radius = 20, .verticalRatio = 2});
    EXPECT_EQ(path.curves, 8);
    EXPECT_NEAR(path.at.x(), 70, 1e-9);
    EXPECT_NEAR(path.at.y(), 50, 1e-9);

    const auto sprite = make<Sprite>();
    sprite->graphics().beginFill(0);
    BaseGraphicsUtils::curvedBox(sprite->graphics(), 0, 0, 100, 60, 20);
    EXPECT_EQ(sprite->graphics().bounds(), QRectF(0, 0, 100, 60));
    // The corner's centre is (20, 20) with radius 20: (5, 5) is 21.2 away and outside, (7, 7) is
    // 18.4 away and inside.
    EXPECT_FALSE(sprite->graphics().contains({5, 5}));
    EXPECT_TRUE(sprite->graphics().contains({7, 7}));
}

TEST(BaseGraphicsUtilsTest, bandEndsInStraightCuts)
{
    const auto gauge = make<Sprite>();
    gauge->graphics().beginFill(0);
    // The last argument is the inner radius, not a thickness: the ink lies between 40 and 50 from
    // the centre, which is the first ten units of each ray. The rays run one unit to either side
    // of the two cuts.
    BaseGraphicsUtils::drawBand(gauge->graphics(),
        {.centre = {50, 50}, .startAngle = std::numbers::pi, .endAngle = 1.5 * std::numbers::pi, .radius = 50}, 40);
    const Ink ink(gauge->graphics());
    EXPECT_EQ(ink.along({0, 49}, {10, 0}, 10), "#.........");
    EXPECT_EQ(ink.along({49, 0}, {0, 10}, 10), "#.........");
    EXPECT_EQ(ink.along({0, 51}, {10, 0}, 10), "..........");
    EXPECT_EQ(ink.along({51, 0}, {0, 10}, 10), "..........");
}

TEST(FastUtilsTest, numbers)
{
    EXPECT_EQ(FastUtils::abs(-7.9), 7);
    // The lowest int has no positive counterpart and stays itself. It is written as a difference
    // because 2147483648 does not fit an int.
    EXPECT_EQ(FastUtils::abs(-2147483648.0), -2147483647 - 1);
    // Rounds down, where the division operator would give -1.
    EXPECT_EQ(FastUtils::divTwo(-3), -2);
    EXPECT_EQ(FastUtils::mulTwo(1073741824), -2147483647 - 1);
    EXPECT_FALSE(FastUtils::isPow2(0));
    EXPECT_TRUE(FastUtils::isPow2(64));
    // The remainder of -3 by 2 is -1 in C++, so a comparison with 1 would miss it.
    EXPECT_TRUE(FastUtils::isOdd(-3));
}

TEST(FastUtilsTest, texts)
{
    // A blank key is left out, and values are cut after ten characters.
    EXPECT_EQ(FastUtils::getProperties({{"a", "abcdefghijkl"}, {" ", "x"}, {"b", "1"}}), "a:abcdefghij..., b:1");
    // For "59" the 5 doubles to 10, whose digits add up to 1; with 9 that makes 10, a multiple of
    // ten. An empty text sums to zero and passes.
    for (const auto& [number, passes] :
        {std::pair {"59", true}, {"58", false}, {"", true}, {"5a9", false}, {"4111111111111111", true}})
        EXPECT_EQ(FastUtils::checkLuhn(number), passes) << number;
}

TEST(FastUtilsTest, bitmapsAndHitTest)
{
    const auto ring = FastUtils::drawCircleBitmap(0xFF0000, 20, 10);
    EXPECT_EQ(ring->rect().size(), QSize(40, 40));
    EXPECT_EQ(ring->pixel(20, 20), 0);
    EXPECT_EQ(ring->pixel(5, 20), 0xFFFF0000);

    const auto box = make<Sprite>();
    // Fractions are dropped from both size and position, so the box covers 5 up to but not
    // including 15.
    FastUtils::drawBoxToGraphics(box->graphics(), {.width = 10.9, .height = 10});
    box->setPosition(5.7, 5);
    EXPECT_TRUE(FastUtils::hitTest(*box, 5, 5));
    EXPECT_FALSE(FastUtils::hitTest(*box, 15, 5));
}

TEST(FastUtilsTest, aBorderGrowsInwardsOrOutwards)
{
    const BoxDrawing box {.colour = 0xFFFFFF, .width = 12, .height = 12, .x = 2, .y = 2};
    for (const bool inner : {true, false}) {
        // The box starts at 2 and the border is 2 wide: inwards it covers columns 2 and 3,
        // outwards 0 and 1.
        const auto bitmap = FastUtils::drawBorderBoxToBitmap(box, 0xFF0000, 2, inner);
        EXPECT_EQ(bitmap->pixel(0, 6), inner ? 0u : 0xFFFF0000);
        EXPECT_EQ(bitmap->pixel(3, 6), inner ? 0xFFFF0000 : 0xFFFFFFFF);
    }
}

TEST(ColorUtilsTest, brightness)
{
    EXPECT_DOUBLE_EQ(ColorUtils::getColorBrightness(0xFFFFFF), 1);
    EXPECT_NEAR(ColorUtils::getColorBrightness(0xFF0000), 0.49, 0.005);
    const auto box = make<Sprite>();
    FastUtils::drawBoxToGraphics(box->graphics(), {.colour = 0xFFFF00, .width = 10, .height = 10, .alpha = 0.5});
    EXPECT_NEAR(ColorUtils::getAverageColorBrightness(*box), 0.667, 0.005);
    // With nothing drawn there is nothing to average. NaN equals nothing, not even itself, hence
    // isnan.
    EXPECT_TRUE(std::isnan(ColorUtils::getAverageColorBrightness(*make<Sprite>())));
}

class AnimatorTest : public StageTest {};

TEST_F(AnimatorTest, pulsesUntilDisposed)
{
    const auto target = make<Sprite>();
    const auto animator = make<Animator>(target);
    animator->start();
    seconds(1);
    EXPECT_NEAR(target->colour().redOffset, 204, 3);
    seconds(0.7);
    EXPECT_NEAR(target->colour().redOffset, 0, 3);
    seconds(0.5);
    // Taken while the colour is rising again, so a pulse that went on would change it within the
    // next half second.
    const ColourTransform last = target->colour();
    animator->dispose();
    seconds(0.5);
    EXPECT_EQ(target->colour(), last);
    EXPECT_GT(last.redOffset, 100);
}
