/*
 * Starts the built program as a process of its own, without a window, and lets a script work it. A
 * test judges by the exit code, the error output and the pictures left in a temporary folder.
 */
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

// The whole program, driven by scripts.
class SimulatorTest : public testing::Test {
protected:
    int run(const QByteArray& script, const QStringList& arguments = {})
    {
        QFile file(m_folder.filePath("script"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(script);
        file.close();
        QProcess app;
        // The storage, the script and the pictures have relative names, so they all land in the
        // temporary folder. It lasts for the whole test, over several runs.
        app.setWorkingDirectory(m_folder.path());
        app.start(APP_PROGRAM, QStringList {"--headless", "--storage", "phone", "--drive", "script"} + arguments);
        EXPECT_TRUE(app.waitForFinished());
        errors = QString::fromUtf8(app.readAllStandardError());
        // A crash gives -1, which no test expects.
        return app.exitStatus() == QProcess::NormalExit ? app.exitCode() : -1;
    }

    bool hasMade(const QString& file) { return QFile::exists(m_folder.filePath(file)); }

    QString errors {};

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

TEST_F(SimulatorTest, aScriptThatFailsSaysWhere)
{
    EXPECT_EQ(run("\nwait \"no such text\" 0.1\nquit"), 1);
    EXPECT_TRUE(errors.contains("script:2: wait no such text")) << errors.toStdString();
    EXPECT_TRUE(hasMade("script.failed.png"));

    EXPECT_EQ(run("tap\n"), 2);
    EXPECT_TRUE(errors.contains("script:1: tap takes:")) << errors.toStdString();
    EXPECT_EQ(run("quit", {"--size", "big"}), 2);
}
