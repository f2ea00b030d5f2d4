#include "platform/Background.h"

#include "platform/Application.h"
#include "support/StageTest.h"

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
    EXPECT_EQ(answers, (QList<int> {0, 7}));
    EXPECT_EQ(messages, QStringList {"no disk"});
}
