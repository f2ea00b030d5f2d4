#pragma once

#include "platform/simulator/Pose.h"

#include <QStringList>

// What the command line asks of the simulator.
struct SimulatorOptions {
    QStringList settings {}; // files with the deployment; what several name the last one says
    QString storage {}; // folder for all that the app keeps
    Pose pose {};
    bool headless = false;
    QString drive {}; // script to run

    QString problem {}; // why the command line makes no sense; "" = it does
    bool help = false;

    static SimulatorOptions parse(const QStringList& arguments);
    static QString usage();
};
