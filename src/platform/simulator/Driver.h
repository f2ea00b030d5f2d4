#pragma once

#include "platform/simulator/BankConsole.h"

#include <QElapsedTimer>
#include <QJsonObject>
#include <QPointF>
#include <QStringList>
#include <optional>
#include <vector>

class Simulator;
class Stage;

// Plays the user by a script, one line after the other:
//
//     wait "Request code" 20        # seconds; a text on the screen, in any case
//     tap 120 300
//     type 791234567
//     tap "Request code"
//     shot code.png
//     quit
//
// Where a line can't be done the app ends with a message, a picture and code 1.
class Driver {
public:
    // Ends the program when a line makes no sense.
    Driver(Simulator& simulator, const QString& file, bool quitsAtEnd);

    // Once a frame, after the stage's tick.
    void step();

private:
    struct Command;
    struct Line {
        QString file {};
        int number = 0;
        const Command* command = nullptr;
        QStringList words {}; // without the command
    };
    // Each is asked every frame until it says that it is done.
    struct Command {
        const char* name;
        const char* arguments;
        int fewest;
        int most;
        bool (Driver::*run)(const QStringList& words); // null = the lines of another script stand here
    };
    static const Command commands[];

    bool tap(const QStringList& words);
    bool tapTwice(const QStringList& words);
    bool hold(const QStringList& words);
    bool drag(const QStringList& words);
    bool press(const QStringList& words);
    bool move(const QStringList& words);
    bool lift(const QStringList& words);
    bool moveFinger(const QStringList& words, void (*act)(Stage& stage, QPointF point, int number));
    bool take(const QStringList& words);
    bool network(const QStringList& words);
    bool allow(const QStringList& words);
    bool wheel(const QStringList& words);
    bool type(const QStringList& words);
    bool key(const QStringList& words);
    bool hideKeyboard(const QStringList& words);
    bool wait(const QStringList& words);
    bool waitGone(const QStringList& words);
    bool waitUntil(bool isThere, const QStringList& words);
    bool sleep(const QStringList& words);
    bool shot(const QStringList& words);
    bool frames(const QStringList& words);
    bool log(const QStringList& words);
    bool resize(const QStringList& words);
    bool rotate(const QStringList& words);
    bool background(const QStringList& words);
    bool foreground(const QStringList& words);
    bool invoke(const QStringList& words);
    bool sms(const QStringList& words);
    bool notify(const QStringList& words);
    bool push(const QStringList& words);
    bool status(const QStringList& words);
    bool bank(const QStringList& words);
    bool quit(const QStringList& words);

    void read(const QString& file);
    // Sets m_from to two coordinates, or to the text once it is there and stands still.
    bool standsStill();
    bool locate(const QStringList& words);
    bool gesture(QPointF to, double milliseconds);
    double number(const QString& word);
    QJsonObject object(const QString& word);
    double seconds() const { return double(m_clock.elapsed()) / 1000; }
    void fail(const QString& reason);

    Simulator& m_simulator;
    BankConsole m_bank;
    QString m_file;
    bool m_quitsAtEnd;
    std::vector<Line> m_lines {};
    std::size_t m_next = 0;
    bool m_ended = false;

    // The running line.
    QElapsedTimer m_clock {};
    int m_frame = 0;
    std::optional<QPointF> m_from {};
    std::optional<std::pair<QRectF, double>> m_lastSeen {}; // where, and how clearly
    int m_calmFrames = 0; // since the last large change
    qint64 m_pressed = -1;
    int m_taps = 0;
    QElapsedTimer m_released {};
};
