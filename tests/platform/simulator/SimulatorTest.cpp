/*
 * Starts the built programs as processes of their own in a temporary folder, hands them a script
 * and judges them by exit code, printed text and the files they leave behind. A script that runs
 * through gives 0, a step that fails gives 1, and a script or argument that can't be understood
 * gives 2. All runs of one test share the folder, so a later run finds what an earlier one or the
 * bank wrote there.
 */
#include "programs.h"

#include <QFile>
#include <QImage>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include <gtest/gtest.h>

// The whole program, driven by scripts.
class SimulatorTest : public testing::Test {
protected:
    // Relative names, in the script too, end up in m_folder, because that is the working
    // directory. Both outputs are replaced by each run, so they must be checked before the next
    // one. A crash gives -1, which no expected code equals.
    int run(const QByteArray& script, const QStringList& arguments = {}, const char* program = APP_PROGRAM)
    {
        QFile file(m_folder.filePath("script"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(script);
        file.close();
        QProcess app;
        app.setWorkingDirectory(m_folder.path());
        app.start(program, QStringList {"--headless", "--storage", "phone", "--drive", "script"} + arguments);
        EXPECT_TRUE(app.waitForFinished());
        errors = QString::fromUtf8(app.readAllStandardError());
        output = QString::fromUtf8(app.readAllStandardOutput());
        return app.exitStatus() == QProcess::NormalExit ? app.exitCode() : -1;
    }

    // As ./run starts it.
    std::unique_ptr<QProcess> startBank()
    {
        auto bank = std::make_unique<QProcess>();
        bank->setWorkingDirectory(m_folder.path());
        // Descriptor 8 holds the pipe open for reading and writing; without it the server's start
        // would block until somebody writes to the console. The last exec puts the server in the
        // place of bash, so that kill() hits the server itself.
        bank->start("bash",
            {"-c",
                "mkdir server; mkfifo console; exec 8<>console; exec " SERVER_PROGRAM
                " --port 0 --data server --code 1 <console >server.log 2>&1"});
        // At most 400 * 50 ms = 20 s. waitForFinished() serves as the pause here and ends early if
        // the server dies.
        for (int i = 0; i < 400 && !hasMade("server/app.json"); ++i)
            bank->waitForFinished(50);
        return bank;
    }

    bool hasMade(const QString& file) { return QFile::exists(m_folder.filePath(file)); }
    // One pixel, in the middle and 5 above the lower edge, stands for the whole keyboard.
    bool hasKeyboard(const QString& picture)
    {
        const QImage screen(m_folder.filePath(picture));
        return screen.pixel(screen.width() / 2, screen.height() - 5) == 0xFFD1D5DB;
    }

    QString errors {};
    QString output {};

private:
    QTemporaryDir m_folder {};
};

TEST_F(SimulatorTest, playsEveryPhone)
{
    for (const char* platform : {"android", "ios", "desktop"}) {
        EXPECT_EQ(
            run("sleep 0.3 # seconds\nrotate\nbackground\nforeground\nshot home.png\nquit\n", {"--platform", platform}),
            0)
            << errors.toStdString();
        EXPECT_TRUE(hasMade("home.png"));
    }
}

TEST_F(SimulatorTest, anIphoneKeepsItsKeyboardBelowAFingerThatScrolls)
{
    // Finger 1 is still down in the first picture and lifted in the second. There is no quit: the
    // end of the script counts as success too.
    const QByteArray script = "tap Habsburg\nsleep 0.5\npress 1 20 20\nsleep 0.2\nshot held.png\nlift 1 20 20\n"
                              "sleep 0.2\nshot left.png";
    for (const char* platform : {"ios", "android"}) {
        ASSERT_EQ(run(script, {"--page", "inputs", "--platform", platform}, GALLERY_PROGRAM), 0)
            << errors.toStdString();
        EXPECT_EQ(hasKeyboard("held.png"), platform == QByteArray("ios"));
        EXPECT_FALSE(hasKeyboard("left.png")) << platform;
    }
}

TEST_F(SimulatorTest, aScriptThatFailsSaysWhere)
{
    EXPECT_EQ(run("\nwait \"no such text\" 0.1\nquit"), 1);
    EXPECT_TRUE(errors.contains("script:2: wait no such text")) << errors.toStdString();
    EXPECT_TRUE(hasMade("script.failed.png"));

    EXPECT_EQ(run("tap\n"), 2);
    EXPECT_TRUE(errors.contains("script:1: tap takes:")) << errors.toStdString();
    EXPECT_EQ(run("quit", {"--size", "big"}), 2);
}

TEST_F(SimulatorTest, scriptsMeasureFrames)
{
    // How many frames pass depends on the machine, so just one painted frame is demanded of the
    // sleep.
    ASSERT_EQ(run("sleep 0.3\nframes start\nframes since\nquit"), 0) << errors.toStdString();
    EXPECT_TRUE(output.contains(QRegularExpression("start: \\d+ frames, [1-9]\\d* painted"))) << output.toStdString();
    EXPECT_TRUE(output.contains("since: 1 frames")) << output.toStdString();
}

TEST_F(SimulatorTest, scriptsGiveTheBankOrders)
{
    const auto bank = startBank();
    const QStringList settings {"--settings", "server/app.json"};
    // The second word of a bank step is the answer it expects; another answer fails the step and
    // is quoted in the errors.
    EXPECT_EQ(run("bank \"slow 0\"\nbank \"count profile.set\" \"count 0\"", settings), 0) << errors.toStdString();
    EXPECT_EQ(run("bank \"count profile.set\" \"count 1\"", settings), 1);
    EXPECT_TRUE(errors.contains("the bank answers: count 0")) << errors.toStdString();
    EXPECT_EQ(run("bank nonsense", settings), 1);
    bank->kill();
    // The server must be gone before the next run, while its app.json still names it.
    bank->waitForFinished();
    EXPECT_EQ(run("bank help", settings), 1);
    EXPECT_TRUE(errors.contains("there is no bank")) << errors.toStdString();
}

TEST_F(SimulatorTest, scriptsFillInPagesOfTheWeb)
{
    if (!QFile::exists(WEB_PROGRAM))
        GTEST_SKIP() << "there is no Qt WebEngine";
    const char* const script = "tap \"Card number\"\ntype 4111 1111\nwait \"4111 1111\"\nshot page.png\n"
                               "tap Add\nwait \"Added 4111 1111\"\nwaitgone \"New card\"";
    EXPECT_EQ(run(script, {"--page", "web", "--platform", "android"}, GALLERY_PROGRAM), 0) << errors.toStdString();
    EXPECT_TRUE(hasMade("page.png"));
}
