#pragma once

#include "platform/Sprite.h"
#include "platform/Stage.h"

#include <gtest/gtest.h>

#include <functional>
#include <ostream>

// So that failures show texts, not their bytes.
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }

// A phone without a screen, and its user. Time passes only in frames(), seconds(), until() and what the user does.
//
//     class LoginTest : public StageTest {};
//     TEST_F(LoginTest, ...)
//     {
//         stage().addChild(...);
//         tap("Request code");
//         EXPECT_TRUE(sees("Verify code"));
//     }
class StageTest : public testing::Test {
protected:
    StageTest();
    ~StageTest() override;

    Stage& stage() { return *m_stage; }
    // "android", "ios" or "desktop" (the default); 0 and {} mean what is usual there. Call it before the code
    // under test has read the sizes.
    void pose(const QString& platform, double dotsPerInch = 0, QSize size = {});

    void frames(int count = 1);
    void seconds(double seconds);

    // A text on the screen, in any case; the test fails when it can't be seen.
    void tap(const QString& text);
    void tap(double x, double y);
    void press(double x, double y, int finger = 1);
    void move(double x, double y, int finger = 1);
    void release(double x, double y, int finger = 1);
    // The system takes all fingers away, for a gesture of its own.
    void takeFingers();
    void drag(QPointF from, QPointF to, int milliseconds = 200);
    // On a real keyboard: the focused field or the open keypad gets it.
    void type(const QString& text);
    // "back", "enter", "backspace", "escape", "left" ...
    void pressKey(const QString& name);

    bool sees(const QString& text);
    // Of a text on the screen; the origin without it.
    QPointF centre(const QString& text);
    // All texts on the screen, for messages.
    QStringList texts();
    // A picture of the screen, to look at.
    void shot(const QString& file);

    // With a real server or real files: lets events come in, on the wall clock. False when the time is over.
    bool until(const QString& text, double seconds = 10);
    bool untilTrue(const std::function<bool()>& condition, double seconds = 10);

    // An exception that nobody caught fails the test, unless it is what the test is about.
    bool errorsExpected = false;

private:
    void frame(qint64 milliseconds);
    void onError(const QString& message, int id);

    std::shared_ptr<Stage> m_stage;
    std::shared_ptr<Object> m_errors;
    double m_time = 0; // what frames have taken so far, fractions included
};
