/*
 * Runs the server program as a child process and talks with it over its standard streams. The
 * constructor waits for the line that names the port, then loads the settings from the data folder
 * and sets the clock to the present. tell() and ask() both go through order(), which writes one
 * line and looks for the answer in the output that follows. log() does all the reading and keeps
 * everything, so that the destructor can still search it for refusals.
 */
#include "support/LocalServer.h"

#include "platform/Clock.h"
#include "platform/Settings.h"
#include "programs.h"

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QRegularExpression>

#include <gtest/gtest.h>

namespace {
constexpr int startTime = 20000;
}

LocalServer::LocalServer(const QStringList& arguments, const QString& dataFolder)
    : m_dataFolder(dataFolder.isEmpty() ? m_ownFolder.path() : dataFolder)
{
    m_process.setProcessChannelMode(QProcess::MergedChannels);
    m_process.start(SERVER_PROGRAM, QStringList {"--port", "0", "--code", code, "--data", m_dataFolder} + arguments);
    static const QRegularExpression ready("^ready (\\d+)", QRegularExpression::MultilineOption);
    QElapsedTimer timer;
    timer.start();
    // Without a match captured(1) is empty and toInt() gives 0, so the loop goes on until a port
    // appears, the process ends or 20 seconds are over.
    while (m_port == 0 && m_process.state() != QProcess::NotRunning && timer.elapsed() < startTime) {
        m_process.waitForReadyRead(100);
        m_port = ready.match(log()).captured(1).toInt();
    }
    EXPECT_NE(m_port, 0) << "the local server did not start: " << m_log.toStdString();
    EXPECT_TRUE(Settings::load(m_dataFolder + "/app.json"));
    Clock::setManual(QDateTime::currentMSecsSinceEpoch()); // the phone beside it is not years behind
}

LocalServer::~LocalServer()
{
    // Ended before log() is searched, so that its last output is included.
    m_process.kill();
    m_process.waitForFinished();
    static const QRegularExpression refusal("REFUSED .*");
    QStringList refused;
    for (const auto& found : refusal.globalMatch(log()))
        refused += found.captured();
    refused.removeDuplicates();
    EXPECT_TRUE(refused.isEmpty()) << refused.join('\n').toStdString();
}

void LocalServer::tell(const QString& lines)
{
    for (const QString& line : lines.split('\n')) {
        const QString answer = order(line);
        EXPECT_FALSE(answer.startsWith("error")) << line.toStdString() << ": " << answer.toStdString();
    }
}

// For "count x" and the word "count ", the answer "count 3" gives "3".
QString LocalServer::ask(const QString& line, const QString& word)
{
    const QString answer = order(line);
    EXPECT_TRUE(answer.startsWith(word)) << line.toStdString() << ": " << answer.toStdString();
    return answer.mid(word.size());
}

QString LocalServer::order(const QString& line)
{
    // Takes in what has already arrived, so that an older answer can't pass for the one to this
    // line.
    const auto before = log().size();
    m_process.write(line.toUtf8() + '\n');
    // Lines of its log begin with a time, login codes with their word.
    static const QRegularExpression answer("^((?!code )[a-z]+( .*)?)\\n", QRegularExpression::MultilineOption);
    // The pattern includes the line break, so an answer that has come only in part waits for the
    // next round.
    for (QDeadlineTimer deadline(startTime); !deadline.hasExpired(); m_process.waitForReadyRead(10))
        if (const auto found = answer.match(log().mid(before)); found.hasMatch())
            return found.captured(1);
    ADD_FAILURE() << "the local server does not answer " << line.toStdString();
    return {};
}

QString LocalServer::log()
{
    m_log += QString::fromUtf8(m_process.readAll());
    return m_log;
}
