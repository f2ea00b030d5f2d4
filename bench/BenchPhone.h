#pragma once

#include "platform/Stage.h"
#include "platform/simulator/Pose.h"

#include <QGuiApplication>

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

    static constexpr QSize size {1080, 1920};
    std::shared_ptr<Stage> stage {};
};
