/*
 * Builds small trees of sprites on the test stage, lets frames pass, and then compares single
 * pixels, the painted region or the order in which listeners were called. A change to the tree
 * reaches the image in frames(), so the colours are read after it. Sizes, parents and counters are
 * known at once and need no frame.
 */
#include "support/StageTest.h"

#include "platform/Picture.h"
#include "platform/Pixels.h"

#include <QImage>

class DisplayTreeTest : public StageTest {
protected:
    static std::shared_ptr<Sprite> box(
        double x, double y, double width, double height, Rgb colour = 0xFF0000, double alpha = 1)
    {
        const auto sprite = make<Sprite>();
        sprite->graphics().beginFill(colour, alpha);
        sprite->graphics().drawRect(0, 0, width, height);
        sprite->graphics().endFill();
        sprite->setPosition(x, y);
        return sprite;
    }
    // The alpha byte is masked off, so that a pixel compares with a plain RGB number.
    Rgb colourAt(int x, int y) { return stage().image().pixel(x, y) & 0xFFFFFF; }
};

TEST_F(DisplayTreeTest, paintsOnlyWhatChanged)
{
    const auto a = box(10, 10, 20, 20);
    const auto b = box(100, 100, 20, 20, 0x00FF00);
    stage().addChild(a);
    stage().addChild(b);
    frames();
    EXPECT_EQ(colourAt(15, 15), 0xFF0000u);
    // Nothing has changed since the frame before, so painted() has to be empty: it tells of the
    // latest painting and does not add up.
    frames();
    EXPECT_TRUE(stage().painted().isEmpty());
    // The box covered 100 to 120 and now covers 130 to 150. Both places must be painted, the old
    // one with white ground, while the box at 10 stays out of the region.
    b->setX(130);
    frames();
    EXPECT_EQ(colourAt(105, 105), 0xFFFFFFu);
    EXPECT_EQ(colourAt(135, 105), 0x00FF00u);
    EXPECT_FALSE(stage().painted().intersects(QRect(10, 10, 20, 20)));
    a->removeFromParent();
    frames();
    EXPECT_EQ(colourAt(15, 15), 0xFFFFFFu);
}

TEST_F(DisplayTreeTest, aWholeRepaintLeavesNothingOld)
{
    const auto old = box(10, 10, 20, 20);
    stage().addChild(old);
    stage().addChild(box(100, 100, 20, 20, 0x00FF00));
    frames();
    old->removeFromParent();
    stage().repaintAll();
    frames();
    EXPECT_EQ(colourAt(15, 15), 0xFFFFFFu);
    EXPECT_EQ(colourAt(105, 105), 0x00FF00u);
    EXPECT_EQ(stage().painted(), QRegion(QRect({}, stage().size()))) << "the window must show all of it anew";
}

TEST_F(DisplayTreeTest, aPartOfAPictureIsRepaintedAsItWas)
{
    const auto bitmap = make<Pixels>(64, 64, false);
    // Neighbouring pixels differ, so a repainted part that samples the bitmap a little differently
    // shows up in the comparison.
    for (int i = 0; i < 64 * 64; ++i)
        bitmap->setPixel(i % 64, i / 64, Argb(i * 977));
    for (const double scale : {0.3, 1.0, 2.5}) {
        const auto shape = make<Sprite>();
        shape->graphics().beginBitmapFill(bitmap, {scale, 0, 0, scale, 10.5, 20}, false, true);
        shape->graphics().drawRect(0, 0, 200, 200);
        stage().addChild(shape);
        frames();
        const QImage whole = stage().image().copy();
        // The visitor covers 15 to 28 by 25 to 38, inside the shape. Taking it away repaints that
        // part alone, and it must equal the first painting bit for bit, also where the offset of
        // 10.5 and the scale put the bitmap between pixels.
        const auto visitor = box(15, 25, 13, 13);
        stage().addChild(visitor);
        frames();
        EXPECT_EQ(colourAt(20, 30), 0xFF0000u);
        visitor->removeFromParent();
        frames();
        EXPECT_EQ(stage().image(), whole) << scale;
        shape->removeFromParent();
    }
}

TEST_F(DisplayTreeTest, transformsAndClipsAreInherited)
{
    const auto outer = make<Sprite>();
    outer->setPosition(100, 100);
    outer->setScale(2);
    outer->setColour(ColourTransform::tint(0x0000FF));
    outer->setClip(QRectF(0, 0, 10, 10));
    outer->addChild(box(0, 0, 50, 50));
    stage().addChild(outer);
    frames();
    // The clip counts in the coordinates of outer: 10 units at scale 2 from 100 on end at 120. So
    // 119 is tinted and 121 is bare ground, though the box itself would reach 200.
    EXPECT_EQ(colourAt(119, 119), 0x0000FFu);
    EXPECT_EQ(colourAt(121, 119), 0xFFFFFFu);
    // The width is 50 times 2 and ignores the clip. Asking for 50 therefore brings the scale back
    // to 1.
    EXPECT_EQ(outer->width(), 100);
    outer->setWidth(50);
    EXPECT_EQ(outer->scaleX(), 1);
}

TEST_F(DisplayTreeTest, aPressGoesToTheTopmostAndUp)
{
    const auto parent = box(0, 0, 100, 100);
    const auto child = box(10, 10, 50, 50, 0, 0); // invisible fills count
    const auto hidden = box(0, 0, 100, 100);
    hidden->setVisible(false);
    parent->addChild(child);
    parent->addChild(hidden);
    stage().addChild(parent);
    QString heard;
    bool stops = false;
    const auto listen = [&](Node& node, char name, bool capture = false) {
        // The name is copied because it is a parameter of listen and is gone when a press comes.
        // The other two are shared, so that the test can change them between presses.
        node.addPointer(PointerKind::Down,
            bound(&node,
                [&, name](PointerEvent& event) {
                    heard += QLatin1Char(name);
                    if (stops && name == 'c')
                        event.stop();
                }),
            capture);
    };
    listen(stage(), 'S', true);
    listen(stage(), 's');
    listen(*parent, 'p');
    listen(*child, 'c');
    listen(*child, 'd');
    press(20, 20);
    // The stage's capturing listener comes first, then both listeners of the child in the order
    // they were added, then the parent and the stage. A stop in 'c' also silences 'd' on the same
    // node.
    EXPECT_EQ(heard, "Scdps");
    heard.clear();
    stops = true;
    press(20, 20);
    EXPECT_EQ(heard, "Sc");
    heard.clear();
    // The child ends at 60, so the parent is hit here.
    press(80, 80);
    EXPECT_EQ(heard, "Sps");
    heard.clear();
    press(500, 500);
    EXPECT_EQ(heard, "s") << "empty ground is the stage itself";
}

TEST_F(DisplayTreeTest, aFreedBitmapDrawsNothing)
{
    const auto bitmap = make<Pixels>(10, 10, false, 0xFFFF0000);
    const auto picture = make<Picture>(bitmap);
    picture->setWidth(40);
    stage().addChild(picture);
    frames();
    // The bitmap of 10 pixels is stretched to 40, so 35 lies within it. After the move by 1 it
    // still would, which leaves the missing bitmap as the reason for white.
    EXPECT_EQ(colourAt(35, 5), 0xFF0000u);
    bitmap->dispose();
    picture->setX(1);
    frames();
    EXPECT_EQ(colourAt(35, 5), 0xFFFFFFu);
}

TEST_F(DisplayTreeTest, addingAndRemovingIsTold)
{
    const auto parent = make<Sprite>();
    const auto child = make<Sprite>();
    parent->addChild(child);
    int added = 0;
    int removed = 0;
    child->onAddedToStage().add(bound(child.get(), [&] { ++added; }));
    child->onRemovedFromStage().add(bound(child.get(), [&] { ++removed; }));
    stage().addChild(parent);
    // Adding a node where it already is counts as no new arrival, so the child hears of one only.
    stage().addChild(parent);
    parent->removeFromParent();
    EXPECT_EQ(added, 1);
    EXPECT_EQ(removed, 1);
    child->addChild(parent);
    EXPECT_FALSE(parent->parent()) << "nobody lies within his own child";
}
