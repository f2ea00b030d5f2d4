#include "support/LocalServer.h"

#include "platform/Settings.h"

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
    while (m_port == 0 && m_process.state() != QProcess::NotRunning && timer.elapsed() < startTime) {
        m_process.waitForReadyRead(100);
        m_port = ready.match(log()).captured(1).toInt();
    }
    EXPECT_NE(m_port, 0) << "the local server did not start: " << m_log.toStdString();
    EXPECT_TRUE(Settings::load(m_dataFolder + "/app.json"));
}

LocalServer::~LocalServer()
{
    m_process.kill();
    m_process.waitForFinished();
}

void LocalServer::tell(const QString& line)
{
    m_process.write(line.toUtf8() + '\n');
    m_process.waitForBytesWritten();
}

QString LocalServer::ask(const QString& line, const QString& answer)
{
    const auto before = log().size();
    tell(line);
    QElapsedTimer timer;
    timer.start();
    while (timer.elapsed() < startTime) {
        m_process.waitForReadyRead(10);
        // The last line may be half of one.
        const QStringList lines = log().mid(before).split('\n');
        for (const QString& each : lines.first(lines.size() - 1))
            if (each.startsWith(answer))
                return each.mid(answer.size());
    }
    ADD_FAILURE() << "the local server does not answer " << line.toStdString();
    return {};
}

QString LocalServer::log()
{
    m_log += QString::fromUtf8(m_process.readAll());
    return m_log;
}
