#pragma once

#include "Measure.h"
#include "gui/list/List.h"
#include "platform/Stage.h"
#include "platform/simulator/Pose.h"

#include <QGuiApplication>
#include <QImage>

#include <cstring>

// The stage of a large phone, without a window.
class BenchPhone {
    QGuiApplication m_application;

public:
    BenchPhone(int& argc, char** argv)
        : m_application((qputenv("QT_QPA_PLATFORM", "offscreen"), argc), argv)
    {
        Pose pose {.platform = "android", .density = 420, .size = size};
        pose.take();
        stage = make<Stage>(size);
        stage->tick();
    }

    // Over the whole screen.
    std::shared_ptr<List> makeList() const
    {
        auto list = make<List>("Bench");
        list->setBackground(true);
        list->setMask();
        list->setWidthAndHeight(size.width(), size.height());
        stage->addChild(list->view());
        return list;
    }

    // The least that a new frame can cost: copying its pixels.
    double copying() const
    {
        const QImage image = stage->image();
        std::vector<uchar> target(std::size_t(image.sizeInBytes()));
        return middleMilliseconds(frames, [&](int) { std::memcpy(target.data(), image.constBits(), target.size()); });
    }

    // A frame in which something goes on; `move` gets how many pixels it has gone by then.
    template <class Move> double moving(Move move) const
    {
        return middleMilliseconds(frames, [&](int frame) {
            move(frame * step);
            stage->tick();
        });
    }

    static constexpr QSize size {1080, 1920};
    static constexpr int frames = 101;
    static constexpr int step = 37; // pixels a frame
    std::shared_ptr<Stage> stage {};
};
