/*
 * Checks that named frames share one place: toFrame makes one visible, and a frame added under a
 * used name replaces the old one.
 */
#include "gui/image/ImageFrames.h"

#include "platform/Pixels.h"

#include <gtest/gtest.h>

TEST(ImageFramesTest, oneFrameShowsAtATime)
{
    const auto frames = make<ImageFrames>();
    frames->addFrame(make<Picture>(make<Pixels>(10, 30)), "locked");
    frames->addFrame(make<Picture>(make<Pixels>(20, 10)), "open");
    const auto shown = [&frames] {
        std::vector<double> widths;
        for (const auto& child : frames->children())
            if (child->visible())
                widths.push_back(child->width());
        return widths;
    };
    EXPECT_EQ(shown(), std::vector<double>());
    frames->toFrame("locked");
    frames->toFrame("open");
    EXPECT_EQ(shown(), std::vector<double>({20}));
    // The size spans both frames: width 20 comes from "open", height 30 from "locked", though only
    // "open" is visible.
    EXPECT_EQ(frames->getWidth(), 20);
    EXPECT_EQ(frames->getHeight(), 30);

    frames->addFrame(make<Picture>(make<Pixels>(15, 10)), "open");
    // The replaced frame was the visible one, so nothing shows until toFrame is called again.
    EXPECT_EQ(frames->childCount(), 2);
    EXPECT_EQ(shown(), std::vector<double>()) << "a new frame waits for its turn";
    frames->toFrame("none");
    frames->toFrame("open");
    EXPECT_EQ(shown(), std::vector<double>({15}));
    EXPECT_EQ(frames->getBitmapByName("none"), nullptr);
}
