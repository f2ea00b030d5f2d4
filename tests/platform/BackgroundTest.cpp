/*
 * Checks that background work delivers its answers even when a job throws, and that slow jobs
 * block neither other work nor the shutdown.
 */
#include "platform/Background.h"

#include "platform/Application.h"
#include "support/StageTest.h"

#include <atomic>
#include <chrono>
#include <thread>

class BackgroundTest : public StageTest {};

TEST_F(BackgroundTest, workThatFailsIsReportedAndAnswered)
{
    errorsExpected = true;
    QStringList messages;
    Application::onUncaughtError().add(
        bound(&stage(), [&messages](UncaughtError& error) { messages += error.message; }));
    QList<int> answers;
    Background::run(
        "file", []() -> int { throw std::runtime_error("no disk"); }, [&answers](int answer) { answers += answer; });
    Background::run(
        "file", [] { return 7; }, [&answers](int answer) { answers += answer; });
    EXPECT_TRUE(untilTrue([&answers] { return answers.size() == 2; }));
    // The job that threw is answered too, with 0, the default value of its type.
    EXPECT_EQ(answers, (QList<int> {0, 7}));
    EXPECT_EQ(messages, QStringList {"no disk"});
}

TEST_F(BackgroundTest, whatIsSlowHoldsUpNeitherOthersNorTheEnd)
{
    constexpr int jobs = 100;
    std::atomic<int> begun = 0;
    std::atomic<bool> isSlow = true;
    const auto work = [&] {
        ++begun;
        // Sleeps at least once, so even a job begun after the flag is cleared takes 100
        // milliseconds.
        do
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        while (isSlow);
        return 0;
    };
    for (int i = 0; i < jobs; ++i)
        Background::runAside(work);
    bool isStored = false;
    Background::run(
        "file", [] { return true; }, [&isStored](bool stored) { isStored = stored; });
    EXPECT_TRUE(untilTrue([&] { return isStored; }));
    // Has to come before finish(), since jobs already begun loop until it is cleared. They use
    // these local variables by reference, so they must end before the test does.
    isSlow = false;
    Background::finish();
    // Jobs still waiting are dropped at the end, so fewer than 100 have begun.
    EXPECT_LT(begun, jobs);
}
