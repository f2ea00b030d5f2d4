#include "support/LocalServer.h"

#include "platform/Settings.h"

#include <QElapsedTimer>
#include <QRegularExpression>

#include <gtest/gtest.h>

namespace {
constexpr int startTime = 20000;

void pointSettingsAt(const QString& host, const QString& certificate)
{
    const QString https = QStringLiteral("https://") + host + QLatin1Char('/');
    Settings::set("CA_FILE", certificate);
    Settings::set("URL_WS_HOST", QStringLiteral("wss://") + host);
    for (const auto& [name, path] : std::initializer_list<std::pair<const char*, const char*>> {
             {"URL_PHP_CORE_SERVER", ""},
             {"URL_PHP_CORE_SERVER_FILE", ""},
             {"URL_PHP_LOG_SERVER", "mvx/"},
             {"URL_PHP_STAT_SERVER", "save"},
             {"URL_VI_STAT", "vidid"},
             {"URL_IMAGE", "imageserver/img/"},
             {"URL_ORBIFYN_PROFILE", "orbifyn/profile/?nickname="},
             {"WEB_HOST", ""},
         })
        Settings::set(name, https + path);
}
}

LocalServer::LocalServer(const QStringList& arguments)
{
    m_process.setProcessChannelMode(QProcess::MergedChannels);
    m_process.start(SERVER_PROGRAM, QStringList {"--port", "0", "--code", code, "--data", m_data.path()} + arguments);
    static const QRegularExpression ready("^ready (\\d+)", QRegularExpression::MultilineOption);
    QElapsedTimer timer;
    timer.start();
    while (m_port == 0 && m_process.state() != QProcess::NotRunning && timer.elapsed() < startTime) {
        m_process.waitForReadyRead(100);
        m_port = ready.match(log()).captured(1).toInt();
    }
    EXPECT_NE(m_port, 0) << "the local server did not start: " << m_log.toStdString();
    pointSettingsAt(QStringLiteral("localhost:%1").arg(m_port), m_data.filePath("ca.pem"));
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

QString LocalServer::log()
{
    m_log += QString::fromUtf8(m_process.readAll());
    return m_log;
}
