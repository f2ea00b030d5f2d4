#pragma once

#include "platform/simulator/FrameTimes.h"
#include "platform/simulator/SimulatorOptions.h"

#include <QElapsedTimer>
#include <QImage>
#include <QTimer>
#include <memory>

class Driver;
class QGuiApplication;
class QJsonObject;
class Stage;
class TextField;
class Window;

// Plays the phone on a desktop: poses as one, shows the stage in a window or without a screen, and drives its beat.
class Simulator {
public:
    // Ends the program when the command line makes no sense.
    Simulator(int argc, char** argv);
    ~Simulator();

    Stage& stage() { return *m_stage; }
    FrameTimes& frameTimes() { return m_frameTimes; }
    QString settingsFile() const { return m_options.settings.value(0); } // the bank's
    int run();

    // --- what can happen to a phone ---
    void resize(QSize size);
    void rotate();
    void setActive(bool active);
    void openNotification(const QJsonObject& data);
    // The user sends the phone's keyboard away by its own key. The field keeps the focus.
    void closeKeyboard();
    // The stage and what the phone puts over it.
    QImage screen() const;
    void paintKeyboard(QPainter& painter) const;

private:
    bool hasUser() const { return !m_options.headless && m_options.drive.isEmpty(); }
    void fitToDesktop();
    void beat();
    void followFocus();
    bool keepsKeyboard() const;
    void turnDisplay();
    bool changeActive(bool active);

    SimulatorOptions m_options;
    std::unique_ptr<QGuiApplication> m_application {};
    std::shared_ptr<Stage> m_stage {};
    std::unique_ptr<Window> m_window {};
    std::unique_ptr<Driver> m_driver {};
    bool m_active = false;
    bool m_isDisplayTurned = false;
    std::weak_ptr<TextField> m_withoutKeyboard {};
    std::weak_ptr<TextField> m_typedInto {}; // while the keyboard is open
    QTimer m_timer {};
    QElapsedTimer m_clock {};
    FrameTimes m_frameTimes {};
    double m_due = 0;
};
